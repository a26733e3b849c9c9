#include "platform/data/text_encoding.h"

#include <cstdint>

namespace platform {

void AddLetter(std::string& text, char32_t letter) {
  const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (letter < 0x80) return add(letter);
  if (letter < 0x800) return add(0xC0 | letter >> 6), add(0x80 | (letter & 0x3F));
  if (letter < 0x10000) {
    return add(0xE0 | letter >> 12), add(0x80 | (letter >> 6 & 0x3F)), add(0x80 | (letter & 0x3F));
  }
  add(0xF0 | letter >> 18), add(0x80 | (letter >> 12 & 0x3F)), add(0x80 | (letter >> 6 & 0x3F));
  add(0x80 | (letter & 0x3F));
}

char32_t NextLetter(std::string_view text, std::size_t& at) {
  constexpr char32_t damaged = 0xFFFD;
  const auto byte = [&](std::size_t i) { return i < text.size() ? std::uint8_t(text[i]) : 0u; };
  const unsigned first = byte(at++);
  if (first < 0x80) return first;
  const int more = first >= 0xF0 && first < 0xF5   ? 3
                   : first >= 0xE0 && first < 0xF0 ? 2
                   : first >= 0xC2 && first < 0xE0 ? 1
                                                   : 0;
  if (more == 0) return damaged;
  char32_t letter = first & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    if ((byte(at) & 0xC0) != 0x80) return damaged;
    letter = letter << 6 | (byte(at++) & 0x3F);
  }
  return letter;
}

int LettersIn(std::string_view text) {
  int letters = 0;
  for (std::size_t at = 0; at < text.size(); ++letters) NextLetter(text, at);
  return letters;
}

namespace {

struct WideForm {
  std::string_view mark;
  std::size_t unit;  // bytes
  bool bigFirst;
};
// The mark of UTF-32 begins like that of UTF-16.
constexpr WideForm wideForms[] = {{{"\xFF\xFE\0\0", 4}, 4, false},
                                  {{"\0\0\xFE\xFF", 4}, 4, true},
                                  {"\xFF\xFE", 2, false},
                                  {"\xFE\xFF", 2, true}};

std::string DecodeWide(std::string_view bytes, const WideForm& form) {
  const auto unitAt = [&](std::size_t start) {
    char32_t unit = 0;
    for (std::size_t i = 0; i < form.unit; ++i) {
      const std::size_t place = form.bigFirst ? i : form.unit - 1 - i;
      unit = unit << 8 | static_cast<unsigned char>(bytes[start + place]);
    }
    return unit;
  };
  const auto isFirstHalf = [](char32_t unit) { return unit >> 10 == 0xD800 >> 10; };
  const auto isSecondHalf = [](char32_t unit) { return unit >> 10 == 0xDC00 >> 10; };
  std::string text;
  for (std::size_t at = 0; at + form.unit <= bytes.size(); at += form.unit) {
    char32_t letter = unitAt(at);
    if (form.unit == 2 && isFirstHalf(letter) && at + 4 <= bytes.size() && isSecondHalf(unitAt(at + 2))) {
      at += 2;
      letter = 0x10000 + ((letter & 0x3FF) << 10) + (unitAt(at) & 0x3FF);
    }
    const bool isLetter = letter <= 0x10FFFF && !isFirstHalf(letter) && !isSecondHalf(letter);
    AddLetter(text, isLetter ? letter : 0xFFFD);
  }
  return text;
}

}  // namespace

std::string DecodeText(std::string_view bytes) {
  constexpr std::string_view mark = "\xEF\xBB\xBF";
  for (const WideForm& form : wideForms) {
    if (bytes.starts_with(form.mark)) return DecodeWide(bytes.substr(form.mark.size()), form);
  }
  return std::string(bytes.substr(bytes.starts_with(mark) ? mark.size() : 0));
}

}  // namespace platform
