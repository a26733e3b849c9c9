/*
 * Looks up one term so that a language's texts get read, then shows localized texts anew if asked;
 * LoadAsync does so a frame later.
 */
#include "core/resources/i2_loader.h"

#include "platform/content/terms.h"
#include "platform/ui/graphics/localize.h"

namespace Vestra {

using namespace platform;

void I2Loader::Load(std::string_view language, bool localizeAfterLoad) {
  Terms::Find("Font_Normal", language);  // reads the file
  if (localizeAfterLoad) Localize::ShowAllAnew();
}

Task<> I2Loader::LoadAsync(std::string language, bool localizeAfterLoad) {
  co_await NextFrame();
  Load(language, localizeAfterLoad);
}

}  // namespace Vestra
