/*
 * Cuts a text with tags after a number of letters, as typing needs it. Walk is the common ground:
 * it steps over tags without counting them and remembers which are open, so FirstLetters can close
 * them and CountLetters can simply ask for more than there are. Text that begins at its end is
 * revealed from the back instead.
 */
#include "platform/motion/tweens/look_tweens.h"

#include <limits>

#include "platform/data/text_encoding.h"
#include "platform/draw/text/arabic.h"
#include "platform/draw/text/tags.h"

namespace platform {

namespace {

// "</color>" for "<color=red>".
std::string ClosingTag(std::string_view tag) {
  return "</" + std::string(tag.substr(1, tag.find_first_of("=>") - 1)) + ">";
}

// Walks over as many letters as asked for and gives what it went over; open tags are noted.
std::string_view Walk(std::string_view text, int& letters, std::vector<std::string>& open) {
  std::size_t at = 0;
  int walked = 0;
  while (at < text.size()) {
    const std::string_view rest = text.substr(at);
    if (const std::size_t length = TagLength(rest); length > 0) {
      if (!rest.starts_with("</")) {
        open.push_back(ClosingTag(rest.substr(0, length)));
      } else if (!open.empty()) {
        open.pop_back();
      }
      at += length;
      continue;
    }
    // Checked after the tags, so those right behind the last letter still come along: three
    // letters of "Hé <color=red>du" give "Hé <color=red></color>".
    if (walked == letters) break;
    ++walked;
    NextLetter(text, at);
  }
  letters = walked;
  return text.substr(0, at);
}

// Its tags and lines stay.
std::string LastLetters(std::string_view text, int letters) {
  std::string last;
  int hidden = CountLetters(text) - letters;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at, tag = TagLength(text.substr(at));
    at += tag;
    // NextLetter has to run for every letter, hidden or not, because it moves the position on; so
    // it stands before the last condition.
    const bool stays = tag > 0 || NextLetter(text, at) == '\n' || hidden <= 0;
    if (tag == 0) --hidden;
    if (stays) last += text.substr(start, at - start);
  }
  return last;
}

}  // namespace

std::string FirstLetters(std::string_view text, int letters) {
  if (BeginsAtItsEnd(text)) return LastLetters(text, letters);
  std::vector<std::string> open;
  std::string first(Walk(text, letters, open));
  // The innermost tag closes first.
  for (; !open.empty(); open.pop_back()) first += open.back();
  return first;
}

int CountLetters(std::string_view text) {
  std::vector<std::string> open;
  int letters = std::numeric_limits<int>::max();
  Walk(text, letters, open);
  return letters;
}

}  // namespace platform
