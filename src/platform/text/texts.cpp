/*
 * Lowers and compares texts sign by sign through Small.
 */
#include "platform/text/texts.h"

#include <algorithm>

namespace platform {

std::string InSmallAscii(std::string_view text) {
  std::string small(text);
  std::ranges::transform(small, small.begin(), Small);
  return small;
}

bool EqualInAnyCase(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, {}, Small, Small);
}

bool ContainsInAnyCase(std::string_view text, std::string_view part) {
  // The search returns an empty range for an empty part, which would read as not found.
  return part.empty() || !std::ranges::search(text, part, {}, Small, Small).empty();
}

}  // namespace platform
