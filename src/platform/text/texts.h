#pragma once

#include <string>
#include <string_view>
#include <utility>

// What the standard texts lack.
namespace platform {

// Without the white space at both ends.
inline std::string_view Trimmed(std::string_view text) {
  const auto isSpace = [](char sign) { return sign == ' ' || (sign >= '\t' && sign <= '\r'); };
  while (!text.empty() && isSpace(text.front())) text.remove_prefix(1);
  while (!text.empty() && isSpace(text.back())) text.remove_suffix(1);
  return text;
}

// For names and keys: only A to Z count as having two cases.
inline char Small(char sign) {
  return sign >= 'A' && sign <= 'Z' ? static_cast<char>(sign - 'A' + 'a') : sign;
}
std::string InSmallAscii(std::string_view text);
bool EqualInAnyCase(std::string_view a, std::string_view b);
bool ContainsInAnyCase(std::string_view text, std::string_view part);

// The text of each element, with the separator between them.
template <class Range, class TextOf>
std::string Joined(const Range& elements, std::string_view separator, TextOf textOf) {
  std::string joined;
  for (bool isFirst = true; const auto& element : elements) {
    if (!std::exchange(isFirst, false)) joined += separator;
    joined += textOf(element);
  }
  return joined;
}

// Of texts or of whole numbers.
template <class Range>
std::string Joined(const Range& elements, std::string_view separator) {
  return Joined(elements, separator, [](const auto& element) {
    if constexpr (requires { std::to_string(element); }) {
      return std::to_string(element);
    } else {
      return std::string_view(element);
    }
  });
}

}  // namespace platform
