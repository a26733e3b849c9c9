/*
 * Removes listed words and phrases from a text on devices for China. Init fetches the list and
 * MakeStopList replaces the stored set, which must happen before GetClearString can remove
 * anything. WithoutListed does the removal in two passes, both over the words of the text as it
 * came in.
 */
#include "city/config/languages/china_stop_list.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <vector>

#include "city/config/download/haul_processor.h"
#include "city/config/languages/localization.h"
#include "platform/data/text_encoding.h"

namespace Ostrel {

using namespace platform;

namespace {

// Separators in a row give no empty pieces, so "\r\n" counts as one break. The pieces are views
// into the text, which must outlive them.
std::vector<std::string_view> Split(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> pieces;
  while (!text.empty()) {
    const std::size_t end = std::min(text.find_first_of(separators), text.size());
    if (end > 0) pieces.push_back(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return pieces;
}

void RemoveAll(std::string& text, std::string_view part) {
  // The search goes on from the same place, as erasing has moved the next text there. An empty
  // part would match forever; Split never gives one.
  for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at)) {
    text.erase(at, part.size());
  }
}

}  // namespace

Task<bool> ChinaStopList::Init() {
  if (!Localization::IsChinaDevice) co_return true;
  const auto text = co_await HaulProcessor::RequestZip("ChinaStopList.txt.zip");
  // Without a file the former list stays and the result is false.
  if (text) MakeStopList(*text);
  co_return text.has_value();
}

void ChinaStopList::MakeStopList(std::string_view str) {
  stopList.clear();
  for (const std::string_view entry : Split(str, "\r\n")) stopList.emplace(entry);
}

std::string ChinaStopList::GetClearString(std::string dirtyString) const {
  return Localization::IsChinaDevice ? WithoutListed(std::move(dirtyString)) : dirtyString;
}

// First whole words and phrases go, the earliest and shortest first, then what is hidden inside words, the
// longest first.
std::string ChinaStopList::WithoutListed(std::string text) const {
  // The words are views, so they need a copy that stays unchanged while text is being cut.
  const std::string original = text;
  const std::vector<std::string_view> words = Split(original, "\r\n ");
  for (std::size_t first = 0; first < words.size(); ++first) {
    std::string phrase;
    for (std::size_t last = first; last < words.size(); ++last) {
      // Words are joined by one space, so a listed phrase is not removed where the text has two
      // spaces or a line break.
      if (last > first) phrase += ' ';
      phrase += words[last];
      if (stopList.contains(phrase)) RemoveAll(text, phrase);
    }
  }

  std::multimap<std::ptrdiff_t, std::string_view> hidden;  // by their length
  for (const std::string_view word : words) {
    for (std::size_t start = 0; start < word.size(); ++start) {
      // Tries each run of bytes in the word: 4 bytes give 4 + 3 + 2 + 1 = 10 parts.
      for (std::size_t length = 1; start + length <= word.size(); ++length) {
        const std::string_view part = word.substr(start, length);
        if (stopList.contains(part)) hidden.emplace(platform::LettersIn(part), part);
      }
    }
  }
  // Were "x" removed before "xy", "axyb" would become "ayb"; the longer one first gives "ab".
  for (const auto& [length, part] : std::views::reverse(hidden)) RemoveAll(text, part);
  return text;
}

}  // namespace Ostrel
