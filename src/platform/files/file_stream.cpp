/*
 * Reads and writes an open file through the calls of the system, without a buffer of its own.
 * Reading and writing share one position, which the system keeps. Failures go through Fail, which
 * raises with the path and the reason.
 */
#include "platform/files/file_stream.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "platform/data/encoding.h"
#include "platform/object/errors.h"

namespace platform {

FileStream::FileStream(std::string path, FileMode mode) : path_(std::move(path)) {
  // In the order of FileMode, whose value is the index.
  constexpr int flags[] = {O_RDONLY, O_RDWR, O_RDWR | O_CREAT | O_TRUNC};
  handle_ = open(path_.c_str(), flags[static_cast<int>(mode)] | O_CLOEXEC, 0644);
  if (handle_ < 0) Fail("open");
}

FileStream::~FileStream() { Close(); }

void FileStream::Close() {
  if (handle_ >= 0) close(handle_);
  // With -1 a second Close does nothing, and later calls fail in the system and so raise.
  handle_ = -1;
}

std::size_t FileStream::Read(char* target, std::size_t count) {
  ssize_t got;
  // A signal can interrupt the call before anything is read; that is no failure.
  do got = read(handle_, target, count);
  while (got < 0 && errno == EINTR);
  if (got < 0) Fail("read");
  return static_cast<std::size_t>(got);
}

void FileStream::Write(std::string_view bytes) {
  // The system may take only a part: of 10,000 bytes perhaps 4,096, and the next round writes the
  // other 5,904.
  while (!bytes.empty()) {
    const ssize_t written = write(handle_, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) Fail("write");
    bytes.remove_prefix(static_cast<std::size_t>(written));
  }
}

std::string FileStream::ReadToEnd() {
  std::string bytes;
  // Starts at the current position. Read is virtual, so a masked stream gives plain bytes here
  // too.
  char piece[1 << 14];
  while (const std::size_t count = Read(piece, sizeof piece)) bytes.append(piece, count);
  return bytes;
}

std::size_t FileStream::Position() const {
  const off_t position = lseek(handle_, 0, SEEK_CUR);
  if (position < 0) Fail("read");
  return static_cast<std::size_t>(position);
}

void FileStream::MoveTo(std::size_t position) {
  if (lseek(handle_, static_cast<off_t>(position), SEEK_SET) < 0) Fail("read");
}

std::size_t FileStream::Length() const {
  struct stat facts;
  if (fstat(handle_, &facts) < 0) Fail("read");
  return static_cast<std::size_t>(facts.st_size);
}

void FileStream::Fail(std::string_view deed) const {
  // Reads errno, so it has to be called right after the call that failed.
  Raise("cannot {} {}: {}", deed, path_, std::strerror(errno));
}

std::size_t MaskedFileStream::Read(char* target, std::size_t count) {
  const std::size_t got = FileStream::Read(target, count);
  // Only the bytes that were read are changed. The mask doesn't depend on the position, so pieces
  // may start anywhere.
  ApplyMask(target, got, mask_);
  return got;
}

// Masks a copy, as the bytes belong to the caller.
void MaskedFileStream::Write(std::string_view bytes) { FileStream::Write(Masked(std::string(bytes), mask_)); }

}  // namespace platform
