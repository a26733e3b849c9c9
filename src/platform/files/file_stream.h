#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "platform/object/counted.h"

namespace platform {

enum class FileMode {
  Read,    // an existing file
  Change,  // an existing file, to be written too
  Create,  // a new file, or an existing one made empty
};

// An open file that is read and written piece by piece. What goes wrong raises.
class FileStream : public Counted {
 public:
  explicit FileStream(std::string path, FileMode mode = FileMode::Read);
  ~FileStream() override;

  // The number of bytes that were there; 0 only at the end.
  virtual std::size_t Read(char* target, std::size_t count);
  virtual void Write(std::string_view bytes);
  std::string ReadToEnd();

  std::size_t Position() const;
  void MoveTo(std::size_t position);
  std::size_t Length() const;
  void Close();  // at once; reading and writing raise from then on

 private:
  [[noreturn]] void Fail(std::string_view deed) const;

  std::string path_;
  int handle_;
};

// Every byte of the file is combined with the mask; who reads and writes here sees the plain ones.
class MaskedFileStream : public FileStream {
 public:
  MaskedFileStream(std::string path, FileMode mode, unsigned char mask)
      : FileStream(std::move(path), mode), mask_(mask) {}

  std::size_t Read(char* target, std::size_t count) override;
  void Write(std::string_view bytes) override;

 private:
  unsigned char mask_;
};

}  // namespace platform
