/*
 * Turns a text with numbered places into a finished one in a single walk from left to right.
 * FillPlaces copies the plain stretches, reads number, width and form of each place, and lets
 * AppendValue or ByForm write the value. The numeric forms first make plain digits, mostly through
 * Fixed, and then insert zeros and commas into that string. Whatever cannot be read ends in
 * RaiseWrong, which quotes the whole text.
 */
#include "platform/object/places.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "platform/object/errors.h"

namespace platform {

namespace {

using ValueKind = PlaceValue::Kind;

// The extra arguments go straight to to_chars: none gives the shortest digits that read back as
// the same number, otherwise a base, or a format with its decimals. No locale takes part.
template <class T, class... How>
void AppendNumber(std::string& text, T number, How... how) {
  char digits[400];
  text.append(digits, std::to_chars(digits, std::end(digits), number, how...).ptr);
}

bool IsWhole(const PlaceValue& value) {
  return value.kind == ValueKind::Whole || value.kind == ValueKind::Positive;
}

double Number(const PlaceValue& value) {
  switch (value.kind) {
    case ValueKind::Whole:
      return static_cast<double>(value.whole);
    case ValueKind::Positive:
      return static_cast<double>(value.positive);
    case ValueKind::Single:
      return value.single;
    default:
      return value.fraction;
  }
}

// Halves are rounded away from zero.
std::string Fixed(const PlaceValue& value, int decimals) {
  std::string digits;
  // Whole numbers do not pass through double, which would lose digits above 2^53; their decimals
  // can only be zeros.
  if (IsWhole(value)) {
    AppendValue(digits, value);
    if (decimals > 0) digits.append(1, '.').append(decimals, '0');
    return digits;
  }
  double number = Number(value);
  const double scale = std::pow(10, decimals);
  // Rounded here because to_chars would take an exact half to the even neighbour: 2.5 without
  // decimals becomes 3, not 2. From 1e15 on the scaled number has hardly any fraction left to
  // round, so it is passed on as it is.
  if (std::abs(number) * scale < 1e15) number = std::round(number * scale) / scale;
  // Adding 0.0 makes a negative zero positive: -0.001 with two decimals rounds to -0.0 and is
  // written "0.00".
  AppendNumber(digits, number + 0.0, std::chars_format::fixed, decimals);
  return digits == "-0" ? "0" : digits;
}

// Works from the point to the left, so places not yet visited do not shift. 1234567 gets commas at
// 4 and then at 1; in -999 the sign is not counted, so it gets none.
void GroupThousands(std::string& digits) {
  const std::size_t first = digits.starts_with('-');
  std::size_t at = std::min(digits.find('.'), digits.size());
  while (at > first + 3) digits.insert(at -= 3, 1, ',');
}

// Counts only the digits before the point and inserts behind the sign: -5 with a count of 2
// becomes -05. Longer numbers are never cut.
void PadWithZeros(std::string& digits, std::size_t count) {
  const std::size_t first = digits.starts_with('-');
  const std::size_t whole = std::min(digits.find('.'), digits.size()) - first;
  if (whole < count) digits.insert(first, count - whole, '0');
}

// "00", "0.0#", "#,##0"
std::string ByPattern(const PlaceValue& value, std::string_view pattern) {
  const std::size_t point = std::min(pattern.find('.'), pattern.size());
  const std::string_view whole = pattern.substr(0, point), part = pattern.substr(point);
  const auto count = [](std::string_view text, char letter) { return std::ranges::count(text, letter); };
  // Behind the point a 0 is a decimal that is always shown, a # one that is dropped when it is a
  // trailing zero.
  const std::size_t least = count(part, '0');

  std::string digits = Fixed(value, static_cast<int>(least + count(part, '#')));
  // For "0.#" the number 2 is first "2.0"; the loop takes the zero, and then the bare point goes
  // as well.
  if (const std::size_t at = digits.find('.'); at != std::string::npos) {
    while (digits.size() > at + 1 + least && digits.back() == '0') digits.pop_back();
    if (digits.back() == '.') digits.pop_back();
  }
  // Padding comes before grouping, so that commas are not counted as digits and added zeros are
  // grouped too: 5 with "0,000" becomes 0005, then 0,005.
  PadWithZeros(digits, count(whole, '0'));
  if (whole.contains(',')) GroupThousands(digits);
  return digits;
}

[[noreturn]] void RaiseWrong(std::string_view text, std::string_view reason) {
  Raise("wrong text with places \"{}\": {}", text, reason);
}

std::string ByForm(const PlaceValue& value, std::string_view form, std::string_view text) {
  if (value.kind > ValueKind::Fraction) {  // a text has no other forms
    std::string plain;
    AppendValue(plain, value);
    return plain;
  }
  // A form made only of these characters is a pattern; all others are a letter with an optional
  // number. The form has at least one character, because FillPlaces refuses a colon with nothing
  // behind it.
  if (form.find_first_not_of("0#,.") == std::string_view::npos) return ByPattern(value, form);

  // Stays -1 when no number follows the letter, which keeps F (two decimals) apart from F0 (none).
  int size = -1;
  if (form.size() > 1) {
    const auto [end, error] = std::from_chars(form.data() + 1, form.data() + form.size(), size);
    if (error != std::errc() || end != form.data() + form.size() || size > 99)
      RaiseWrong(text, "unknown form");
  }
  std::string digits;
  // Setting this bit makes an ASCII capital small, so N and n are the same form.
  switch (form[0] | 0x20) {
    case 'n':
      digits = Fixed(value, size < 0 ? 2 : size);
      GroupThousands(digits);
      return digits;
    case 'f':
      return Fixed(value, size < 0 ? 2 : size);
    case 'g':
      AppendValue(digits, value);
      return digits;
    case 'd':
      // Leaving the switch raises: D and X take whole numbers only.
      if (!IsWhole(value)) break;
      AppendValue(digits, value);
      PadWithZeros(digits, std::max(size, 0));
      return digits;
    case 'x':
      if (!IsWhole(value)) break;
      AppendNumber(digits, value.positive, 16);
      // to_chars writes small letters. With X2 the number 10 goes from "a" to "A" and then to
      // "0A".
      if (form[0] == 'X') std::ranges::transform(digits, digits.begin(), toupper);
      PadWithZeros(digits, std::max(size, 0));
      return digits;
  }
  RaiseWrong(text, "unknown form");
}

}  // namespace

// Bool and Letter keep their value in whole, as the integers do; only the kind tells how it is to
// be written.
void AppendValue(std::string& text, const PlaceValue& value) {
  switch (value.kind) {
    case ValueKind::Whole:
      return AppendNumber(text, value.whole);
    case ValueKind::Positive:
      return AppendNumber(text, value.positive);
    case ValueKind::Single:
      return AppendNumber(text, value.single);
    case ValueKind::Fraction:
      return AppendNumber(text, value.fraction);
    case ValueKind::Bool:
      text += value.whole ? "True" : "False";
      return;
    case ValueKind::Letter:
      text += static_cast<char>(value.whole);
      return;
    case ValueKind::Text:
      text += value.text;
      return;
  }
}

std::string FillPlaces(std::string_view text, std::span<const PlaceValue> values) {
  std::string filled;
  filled.reserve(text.size() + 16 * values.size());
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t brace = std::min(text.find_first_of("{}", at), text.size());
    filled += text.substr(at, brace - at);
    if (brace == text.size()) break;
    // Doubled braces are looked for first, so a closing brace that gets past this point stands
    // alone.
    if (text.substr(brace + 1).starts_with(text[brace])) {
      filled += text[brace];
      at = brace + 2;
      continue;
    }
    const std::size_t end = text.find('}', brace);
    if (text[brace] == '}' || end == std::string_view::npos) RaiseWrong(text, "a brace stands alone");
    const char* const last = text.data() + end;
    std::size_t index = 0;
    // The index is unsigned, so from_chars refuses a minus and "{-1}" raises here.
    auto [place, error] = std::from_chars(text.data() + brace + 1, last, index);
    if (error != std::errc()) RaiseWrong(text, "a place has no number");
    if (index >= values.size()) RaiseWrong(text, "a place has no value");

    int width = 0;
    // At the latest, place points at the closing brace, so it can be read even when nothing
    // follows the number.
    if (*place == ',') {
      const auto read = std::from_chars(place + 1, last, width);
      if (read.ec != std::errc() || std::abs(width) > 1000) RaiseWrong(text, "a place has no width");
      place = read.ptr;
    }
    const std::size_t start = filled.size();
    if (place == last) {
      AppendValue(filled, values[index]);
    } else if (*place == ':' && place + 1 < last) {
      filled += ByForm(values[index], {place + 1, last}, text);
    } else {
      RaiseWrong(text, "a place holds more than its number and form");
    }
    // The value is already in filled, so its length is known. 12 with width 4 leaves room for 2
    // spaces: they go before it, or behind it when the width is negative. A value longer than its
    // width stays whole.
    const int room = std::abs(width) - static_cast<int>(filled.size() - start);
    if (room > 0) filled.insert(width < 0 ? filled.size() : start, room, ' ');
    at = end + 1;
  }
  return filled;
}

}  // namespace platform
