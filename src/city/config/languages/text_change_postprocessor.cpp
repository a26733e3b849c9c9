/*
 * Finds texts that are longer than their widget can show and reports them with their place in the
 * scene and the language. OnBeforeTextSet notes the frame, and Update does the check on its first
 * call in a different frame.
 */
#include "city/config/languages/text_change_postprocessor.h"

#include "city/config/languages/localization.h"
#include "core/helpers/scene_objects.h"
#include "devtools/debug_controller.h"
#include "devtools/debug_hud.h"
#include "platform/loop/frame.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

void CroppedTextReporter::Check(std::string_view tag, Language language) const {
  const TextLayout& layout = text->Layout();
  // A text of 30 characters with 10 shown counts as 20 cropped.
  const int cropped = layout.Characters() - layout.ShownCharacters();
  if (cropped < 1) return;
  Analytics::Instance->TrackCroppedText(tag.empty() ? GetShortenedText() : tag,
                                        Vestra::TransformExt::GetPath(text->Object(), MAX_REPORT_SCENE_DEPTH),
                                        cropped, ToText(language));
  if (DebugController::Instance && DebugController::Instance->IsTextTestActive())
    LocalizationTest::MarkCropped(text->Object(), cropped);
}

std::string CroppedTextReporter::GetShortenedText() const {
  const std::string& whole = text->GetText();
  std::size_t end = 0;
  // NextLetter moves the end past a whole letter, so the cut does not fall inside a UTF-8
  // sequence. A shorter text is returned whole.
  for (int count = 0; end < whole.size() && count < MAX_REPORT_TEXT_LENGTH; ++count) NextLetter(whole, end);
  return whole.substr(0, end);
}

void TextChangePostprocessor::OnBeforeTextSet() { lastFrameTextSet = FrameNumber(); }

void TextChangePostprocessor::Update(std::string_view tag) {
  // In the frame of the setting itself the note is kept, so the check is put off and not lost.
  if (!lastFrameTextSet || lastFrameTextSet == FrameNumber()) return;
  lastFrameTextSet.reset();
  croppedTextReporter.Check(tag, Localization::CurrentLanguage());
}

}  // namespace Ostrel
