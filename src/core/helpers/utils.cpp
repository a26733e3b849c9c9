/*
 * Finds bundled texts by bare name, and passes on the platform's folder paths and its idea of
 * blank text.
 */
#include "core/helpers/utils.h"

#include "platform/content/content.h"
#include "platform/files/folders.h"
#include "platform/text/format.h"
#include "platform/text/texts.h"

namespace Ostrel {

std::optional<std::string> Utils::LoadTextResource(std::string_view name) {
  // The order decides: when both a.txt and a.json exist, the name "a" gives the .txt one.
  for (const std::string_view ending : {".txt", ".json"}) {
    if (auto text = platform::ReadContent(platform::Format("resources/{}{}", name, ending))) return text;
  }
  return {};
}

std::string Utils::GetAndroidFriendlyFilesPath() { return platform::Folders().ownFiles; }
std::string Utils::GetAndroidFriendlyCachePath() { return platform::Folders().cache; }

bool Utils::IsNullOrWhiteSpace(std::string_view value) { return platform::Trimmed(value).empty(); }

}  // namespace Ostrel
