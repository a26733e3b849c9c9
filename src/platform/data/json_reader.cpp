/*
 * Reads JSON from front to back without building a tree. Each call takes one piece at at_ and
 * leaves at_ behind it, so the caller must follow the order of the text: enter an array or object,
 * then ask for an item or member and read its value until there are no more. Whatever doesn't fit
 * raises through Fail, with its place in the text.
 */
#include "platform/data/json_reader.h"

#include <charconv>
#include <cmath>
#include <cstdlib>

#include "platform/data/faults.h"
#include "platform/data/json_text.h"
#include "platform/data/text_encoding.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

constexpr double powersOfTen[] = {1,   1e1, 1e2,  1e3,  1e4,  1e5,  1e6, 1e7,
                                  1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14};

bool IsDigit(char sign) { return sign >= '0' && sign <= '9'; }

}  // namespace

JsonReader::JsonReader(std::string_view text, std::string_view file) : text_(text), file_(file) {
  if (text_.starts_with("\xEF\xBB\xBF")) at_ = 3;
}

std::string JsonReader::Place(std::size_t position) const { return PlaceInText(text_, position, file_); }

void JsonReader::Fail(std::size_t position, std::string_view what) const {
  Raise("{} {}", Place(position), what);
}

void JsonReader::MoveTo(std::size_t position) {
  at_ = position;
  first_ = false;
}

// The depth is checked before at_ moves, so the fault points at the bracket. This limit also
// bounds the recursion of Skip.
void JsonReader::Enter() {
  if (++depth_ > deepestNesting) Fail(at_, "the values are nested too deeply");
  ++at_;
  first_ = true;
}

void JsonReader::EnterObject() {
  if (Peek() != '{') Fail(at_, "an object should stand here");
  Enter();
}

// Stops behind the colon; the value must be read or skipped before the next call. A name with
// escapes lies in unescaped_ and is lost when the next such text is read.
bool JsonReader::NextMember(std::string_view& name) {
  if (Leave('}')) return false;
  if (Peek() != '"') Fail(at_, "a name in quotes should stand here");
  name = ReadText();
  if (Peek() != ':') Fail(at_, "a colon is missing");
  ++at_;
  return true;
}

void JsonReader::EnterArray() {
  if (Peek() != '[') Fail(at_, "a list should stand here");
  Enter();
}

void JsonReader::Expect(std::string_view word) {
  if (!text_.substr(at_).starts_with(word)) Fail(at_, "no value begins like this");
  at_ += word.size();
}

void JsonReader::ReadNull() {
  Peek();
  Expect("null");
}

bool JsonReader::ReadBool() {
  const bool value = Peek() == 't';
  Expect(value ? "true" : "false");
  return value;
}

JsonReader::Number JsonReader::ReadNumber() {
  Peek();
  const auto start = at_;
  auto at = start;
  std::uint64_t gathered = 0;  // all digits as one number, as long as they are few
  const auto digits = [&] {
    const auto first = at;
    for (; at < text_.size() && IsDigit(text_[at]); ++at) gathered = gathered * 10 + (text_[at] - '0');
    if (at == first) Fail(at, "a digit is missing");
    return at - first;
  };
  const auto take = [&](char sign) {
    if (at == text_.size() || text_[at] != sign) return false;
    ++at;
    return true;
  };

  const bool negative = take('-');
  const auto count = digits();
  if (count > 1 && text_[at - count] == '0') Fail(at - count, "a number can't begin with 0");
  const auto decimals = take('.') ? digits() : 0;
  const bool exponent = take('e') || take('E');
  if (exponent) {
    if (!take('+')) take('-');
    // These digits run into gathered as well, so neither short way below may take a number with an
    // exponent.
    digits();
  }
  at_ = at;

  const bool whole = decimals == 0 && !exponent;
  Number number{whole, 0, 0, {text_.data() + start, at - start}};
  // 18 digits fit into 64 bits. The minus is applied to the unsigned number, where it wraps: 5
  // becomes 2^64 - 5, which the cast turns into -5.
  if (whole && count <= 18) {
    number.integer = static_cast<std::int64_t>(negative ? -gathered : gathered);
    number.fraction = static_cast<double>(number.integer);
    return number;
  }
  // 15 digits stay below 2^53. At least one stands before the point, so decimals is at most 14 and
  // inside the table. 12.50 is 1250 divided by 100.
  if (!exponent && count + decimals <= std::size(powersOfTen)) {
    // A double holds both exactly, so the division is all that rounds.
    const double size = static_cast<double>(gathered) / powersOfTen[decimals];
    number.fraction = negative ? -size : size;
    return number;
  }
  const auto* end = text_.data() + at_;
  // From 19 digits on it may not fit: 9223372036854775807 is still whole, 9223372036854775808 is
  // kept only as a fraction.
  if (whole) number.whole = std::from_chars(text_.data() + start, end, number.integer).ec == std::errc();
  // Out of range can mean either end, and from_chars then leaves fraction untouched. strtod gives
  // 0 for 1e-400, which is accepted, and infinity for 1e400, which raises.
  if (std::from_chars(text_.data() + start, end, number.fraction).ec == std::errc::result_out_of_range) {
    number.fraction =
        std::strtod(std::string(number.text).c_str(), nullptr);  // tells the too small from the too large
    if (std::isinf(number.fraction)) Fail(start, "the number is too large");
  }
  return number;
}

// Without escapes the result is a view into the text itself; with them it is a view of unescaped_,
// good only until the next such text is read.
std::string_view JsonReader::ReadText() {
  if (Peek() != '"') Fail(at_, "a text should stand here");
  const auto start = ++at_;
  const auto end = EndOfPlainText(text_, start);
  if (end < text_.size() && text_[end] == '"') [[likely]] {
    at_ = end + 1;
    return {text_.data() + start, end - start};
  }
  at_ = end;
  return ReadEscapedText(start);
}

// Starts with at_ at the first sign that isn't plain. Each round adds one escape and the plain run
// behind it: ab\ncd becomes ab, a line break and cd.
std::string_view JsonReader::ReadEscapedText(std::size_t start) {
  unescaped_.assign(text_.substr(start, at_ - start));
  while (true) {
    if (at_ == text_.size()) Fail(start - 1, "the text in quotes has no end");
    if (text_[at_] == '"') break;
    if (text_[at_] != '\\') Fail(at_, "a line break or control sign stands in a text");
    ++at_;
    ReadEscape();
    const auto end = EndOfPlainText(text_, at_);
    unescaped_ += text_.substr(at_, end - at_);
    at_ = end;
  }
  ++at_;
  return unescaped_;
}

void JsonReader::ReadEscape() {
  constexpr std::string_view signs = "\"\\/bfnrt", meant = "\"\\/\b\f\n\r\t";
  const char sign = at_ < text_.size() ? text_[at_] : '\0';
  if (sign != 'u') {
    const auto which = sign ? signs.find(sign) : std::string_view::npos;
    if (which == std::string_view::npos) Fail(at_ - 1, "there is no such escape");
    unescaped_ += meant[which];
    ++at_;
    return;
  }
  ++at_;
  unsigned code = ReadCodeUnit();
  // D83D and DE00 give 10000 + (3D << 10) + 200 = 1F600, all in hexadecimal. If no second half
  // follows, at_ goes back and that escape is read again as a letter of its own.
  if (code >= 0xD800 && code < 0xDC00 && text_.substr(at_, 2) == "\\u") {
    const auto back = at_;
    at_ += 2;
    const auto low = ReadCodeUnit();
    if (low >= 0xDC00 && low < 0xE000) {
      code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
    } else {
      at_ = back;
    }
  }
  const bool half = code >= 0xD800 && code < 0xE000;  // half a letter is shown as a replacement sign
  AddLetter(unescaped_, half ? 0xFFFD : code);
}

unsigned JsonReader::ReadCodeUnit() {
  unsigned code = 0;
  const auto digits = text_.substr(at_, 4);
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
  // from_chars stops at the first sign that is no digit without an error, so 00g1 is caught only
  // by comparing end.
  if (digits.size() < 4 || error != std::errc() || end != digits.data() + 4)
    Fail(at_, "four hexadecimal digits are missing");
  at_ += 4;
  return code;
}

// Skipped values are read in full, so a fault inside them still raises, even a number that is too
// large.
void JsonReader::Skip() {
  std::string_view name;
  switch (Next()) {
    case Ahead::Null:
      return ReadNull();
    case Ahead::Bool:
      ReadBool();
      return;
    case Ahead::Number:
      ReadNumber();
      return;
    case Ahead::Text:
      ReadText();
      return;
    case Ahead::Array:
      EnterArray();
      while (NextItem()) Skip();
      return;
    case Ahead::Object:
      EnterObject();
      while (NextMember(name)) Skip();
      return;
  }
}

void JsonReader::End() {
  // A zero byte in the text counts as false too, so at_ tells it from the real end.
  if (Peek() || at_ < text_.size()) Fail(at_, "something stands after the end");
}

}  // namespace platform
