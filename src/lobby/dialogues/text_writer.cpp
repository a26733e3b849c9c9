/*
 * Types a text by setting a longer part of it after each wait. StartWriter stops the job before,
 * keeps the text and its label, and starts Type, which derives the number of letters due from the
 * game time and lets LettersOf cut them out. Skip stops that job and sets the stored text whole.
 */
#include "lobby/dialogues/text_writer.h"

#include <algorithm>

#include "platform/data/text_encoding.h"
#include "platform/draw/text/arabic.h"
#include "platform/draw/text/tags.h"
#include "platform/loop/frame.h"
#include "platform/motion/tweens/look_tweens.h"
#include "scene/game_log.h"
#include "scene/text_binding.h"

namespace Vestra {

using namespace platform;

namespace {

// Only the letters from `first` to before `end`, with all tags and line breaks.
std::string LettersOf(std::string_view text, int first, int end) {
  std::string shown;
  int letter = 0;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at, tag = TagLength(text.substr(at));
    at += tag;
    // NextLetter also moves `at` past the letter, so it must run before the range test; a tag has
    // been stepped over already. Keeping the tags leaves the markup closed: one letter of
    // "ä<b>ö</b>" gives "ä<b></b>".
    const bool stays = tag > 0 || NextLetter(text, at) == '\n' || (letter >= first && letter < end);
    if (stays) shown += text.substr(start, at - start);
    if (tag == 0) ++letter;
  }
  return shown;
}

void ReportStrayTags(std::string_view text) {
  std::vector<std::string_view> open;
  for (std::size_t at = text.find('<'); at != text.npos; at = text.find('<', at + 1)) {
    const std::string_view tag = text.substr(at, TagLength(text.substr(at)));
    if (tag.empty()) continue;
    if (!tag.starts_with("</")) {
      open.push_back(tag);
      continue;
    }
    // Cuts off "</" and the closing bracket: "</b>" has 4 characters, so 1 remains, "b".
    const std::string_view name = tag.substr(2, tag.size() - 3);
    const auto partner =
        std::ranges::find_if(open, [name](std::string_view opening) { return opening.contains(name); });
    if (partner == open.end()) {
      AppUtils::Error(Format("CSSContain error {}", name));
    } else {
      open.erase(partner);
    }
  }
}

}  // namespace

void TextWriter::StartWriter(Text& textUI, std::string str, float speed, Callback<> onComplete) {
  if (str.empty()) return;
  // The old job must stop before its label and text are replaced.
  Init();
  CanSkip = true;
  ReportStrayTags(str);
  lastString = std::move(str);
  text = textUI;
  text->SetText({});
  timer = Type(lastString, speed, std::move(onComplete)).OwnedBy(&textUI);
}

Task<> TextWriter::Type(std::string whole, float speed, Callback<> onComplete) {
  const int letters = CountLetters(whole);
  const bool isTurned = BeginsAtItsEnd(whole);
  // Counting from one start keeps slow frames from delaying the text: at speed 20, 0.2 seconds
  // make 4 letters due. The lower bound of shown + 1 makes every turn advance.
  const double start = GameTime();
  for (int shown = 0; shown < letters;) {
    co_await Seconds(1 / speed);
    // A frame may last longer than a letter.
    shown = std::clamp(static_cast<int>((GameTime() - start) * speed), shown + 1, letters);
    AppUtils::I2SetFont(text,
                        isTurned ? LettersOf(whole, letters - shown, letters) : LettersOf(whole, 0, shown));
  }
  CanSkip = false;
  onComplete();
}

void TextWriter::Skip() {
  Init();
  CanSkip = false;
  if (text) text->SetText(lastString);
}

void TextWriter::Init() {
  if (timer) std::exchange(timer, nullptr)->Stop();
}

}  // namespace Vestra
