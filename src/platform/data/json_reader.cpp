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

constexpr int deepest = 200;

bool IsDigit(char sign) { return sign >= '0' && sign <= '9'; }

}  // namespace

JsonReader::JsonReader(std::string_view text, std::string_view file) : text_(text), file_(file) {
  if (text_.starts_with("\xEF\xBB\xBF")) at_ = 3;
}

std::string JsonReader::Place(std::size_t position) const { return PlaceInText(text_, position, file_); }

void JsonReader::Fail(std::size_t position, std::string_view what) const {
  Raise("{} {}", Place(position), what);
}

char JsonReader::Peek() {
  while (at_ < text_.size()) {
    const char sign = text_[at_];
    if (sign != ' ' && sign != '\n' && sign != '\t' && sign != '\r') return sign;
    ++at_;
  }
  return 0;
}

std::size_t JsonReader::Position() {
  Peek();
  return at_;
}

void JsonReader::MoveTo(std::size_t position) {
  at_ = position;
  first_ = false;
}

JsonReader::Ahead JsonReader::Next() {
  const char sign = Peek();
  switch (sign) {
    case '{':
      return Ahead::Object;
    case '[':
      return Ahead::Array;
    case '"':
      return Ahead::Text;
    case 't':
    case 'f':
      return Ahead::Bool;
    case 'n':
      return Ahead::Null;
    default:
      if (sign == '-' || IsDigit(sign)) return Ahead::Number;
      Fail(at_,
           at_ == text_.size() ? "the text ends where a value should stand" : "no value begins like this");
  }
}

void JsonReader::Enter() {
  if (++depth_ > deepest) Fail(at_, "the values are nested too deeply");
  ++at_;
  first_ = true;
}

// At the end of an object or array, or before its next member.
bool JsonReader::Leave(char end) {
  const char sign = Peek();
  if (sign == end) {
    ++at_;
    --depth_;
    first_ = false;
    return true;
  }
  if (!first_) {
    if (sign != ',') Fail(at_, at_ == text_.size() ? "the text ends too early" : "a comma is missing");
    ++at_;
  }
  first_ = false;
  return false;
}

void JsonReader::EnterObject() {
  if (Peek() != '{') Fail(at_, "an object should stand here");
  Enter();
}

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

bool JsonReader::NextItem() { return !Leave(']'); }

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
  const auto digits = [this] {
    const auto first = at_;
    while (at_ < text_.size() && IsDigit(text_[at_])) ++at_;
    if (at_ == first) Fail(at_, "a digit is missing");
    return at_ - first;
  };
  const auto take = [this](char a, char b) {
    const bool taken = at_ < text_.size() && (text_[at_] == a || text_[at_] == b);
    at_ += taken;
    return taken;
  };

  const bool negative = take('-', '-');
  const auto first = at_;
  const auto count = digits();
  if (count > 1 && text_[first] == '0') Fail(first, "a number can't begin with 0");
  bool whole = true;
  if (take('.', '.')) {
    digits();
    whole = false;
  }
  if (take('e', 'E')) {
    take('+', '-');
    digits();
    whole = false;
  }

  Number number{whole, 0, 0, text_.substr(start, at_ - start)};
  if (whole && count <= 18) {
    for (auto i = first; i < at_; ++i) number.integer = number.integer * 10 + (text_[i] - '0');
    if (negative) number.integer = -number.integer;
    number.fraction = static_cast<double>(number.integer);
    return number;
  }
  const auto* end = text_.data() + at_;
  if (whole) number.whole = std::from_chars(text_.data() + start, end, number.integer).ec == std::errc();
  if (std::from_chars(text_.data() + start, end, number.fraction).ec == std::errc::result_out_of_range) {
    number.fraction =
        std::strtod(std::string(number.text).c_str(), nullptr);  // tells the too small from the too large
    if (std::isinf(number.fraction)) Fail(start, "the number is too large");
  }
  return number;
}

std::string_view JsonReader::ReadText() {
  if (Peek() != '"') Fail(at_, "a text should stand here");
  const auto start = ++at_;
  at_ = EndOfPlainText(text_, at_);
  if (at_ < text_.size() && text_[at_] == '"') return text_.substr(start, at_++ - start);
  return ReadEscapedText(start);
}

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
  if (digits.size() < 4 || error != std::errc() || end != digits.data() + 4)
    Fail(at_, "four hexadecimal digits are missing");
  at_ += 4;
  return code;
}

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
  if (Peek() || at_ < text_.size()) Fail(at_, "something stands after the end");
}

}  // namespace platform
