#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace platform {

// Walks over JSON text, value by value, without building anything. What is wrong in the text raises, with its
// line and column.
//
//   reader.EnterObject();
//   while (reader.NextMember(name)) ... read or skip one value ...
class JsonReader {
 public:
  enum class Ahead { Null, Bool, Number, Text, Array, Object };

  struct Number {
    bool whole;  // written without fraction and exponent, and fitting 64 bits
    std::int64_t integer;
    double fraction;        // the value in any case
    std::string_view text;  // as it is written
  };

  // `file` only names the text in errors. A byte-order mark is skipped.
  explicit JsonReader(std::string_view text, std::string_view file = {});

  Ahead Next();  // what the value ahead is

  void EnterObject();
  bool NextMember(std::string_view& name);  // the name is good until the next text is read
  // The quick way for who can guess the next member: enters it only when it is written just so, `"name":`.
  bool NextMemberIs(std::string_view written);
  void EnterArray();
  bool NextItem() { return !Leave(']'); }

  void ReadNull();
  bool ReadBool();
  Number ReadNumber();
  std::string_view ReadText();  // good until the next text is read
  void Skip();                  // the value ahead, whatever it is
  void End();                   // after the last value there must be nothing

  // Where the value ahead begins; reading may go back there.
  std::size_t Position();
  void MoveTo(std::size_t position);

  std::string_view File() const { return file_; }
  // "file:line:column", or "line:column" without a file.
  std::string Place(std::size_t position) const;
  [[noreturn]] void Fail(std::size_t position, std::string_view what) const;

 private:
  char Peek();  // the next sign that is no space; 0 at the end
  void Expect(std::string_view word);
  void Enter();
  bool Leave(char end);
  std::string_view ReadEscapedText(std::size_t start);
  void ReadEscape();
  unsigned ReadCodeUnit();

  std::string_view text_;
  std::string_view file_;
  std::size_t at_ = 0;
  int depth_ = 0;
  bool first_ = true;  // of the object or array just entered
  std::string unescaped_;
};

// What follows is asked at every value.

inline char JsonReader::Peek() {
  for (; at_ < text_.size(); ++at_) {
    const char sign = text_[at_];
    if (sign > ' ') [[likely]]
      return sign;
    if (sign != ' ' && sign != '\n' && sign != '\t' && sign != '\r') return sign;
  }
  return 0;
}

inline std::size_t JsonReader::Position() {
  Peek();
  return at_;
}

inline JsonReader::Ahead JsonReader::Next() {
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
      if (sign == '-' || (sign >= '0' && sign <= '9')) return Ahead::Number;
      Fail(at_,
           at_ == text_.size() ? "the text ends where a value should stand" : "no value begins like this");
  }
}

// At the end of an object or array, or before its next member.
inline bool JsonReader::Leave(char end) {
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

inline bool JsonReader::NextMemberIs(std::string_view written) {
  const auto back = at_;
  if (!first_) {
    if (Peek() != ',') return false;
    ++at_;
  }
  if (!text_.substr(Position()).starts_with(written)) {
    at_ = back;
    return false;
  }
  at_ += written.size();
  first_ = false;
  return true;
}

}  // namespace platform
