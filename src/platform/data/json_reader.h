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
  void EnterArray();
  bool NextItem();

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

}  // namespace platform
