#pragma once

#include "city/config/languages/language.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

// Tells analytics about texts that do not fit into their place, so that somebody shortens them.
class CroppedTextReporter {
 public:
  explicit CroppedTextReporter(platform::Ref<platform::Text> text) : text(std::move(text)) {}

  // A text without a key is named by its beginning.
  void Check(std::string_view tag, Language language) const;
  std::string GetShortenedText() const;

 private:
  static constexpr int MAX_REPORT_TEXT_LENGTH = 10, MAX_REPORT_SCENE_DEPTH = 10;

  platform::Ref<platform::Text> text;
};

// Looks at each new text of a widget once, in the frame after it was set: then it has its final place.
// Languages without spaces need no help here, since the widget itself wraps between any two of their letters.
class TextChangePostprocessor {
 public:
  explicit TextChangePostprocessor(platform::Ref<platform::Text> text)
      : croppedTextReporter(std::move(text)) {}

  void OnBeforeTextSet();
  void Update(std::string_view tag);

 private:
  CroppedTextReporter croppedTextReporter;
  std::optional<long> lastFrameTextSet;  // until it has been looked at
};

}  // namespace Ostrel
