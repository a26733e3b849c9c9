#pragma once

#include <exception>
#include <string>
#include <utility>

#include "platform/files/files.h"

// Files with what a player would miss. A checksum ends each of them, so that a single bit that the disk has
// changed is noticed, and a copy beside it stands in then. One without a checksum counts as it is: whoever
// changes a file by hand takes its last line away.
namespace platform {

std::string CopyOf(const std::string& path);

std::string WithChecksum(std::string text);
std::string WithoutChecksum(std::string text);  // raises when they don't belong together

// The file and then its copy. False when they have to wait for room on the disk.
bool KeepSafely(const std::string& path, std::string text);
bool DeleteWithCopy(const std::string& path);  // false when there was no file

// The error in hand is what is wrong with this file.
void PutAside(const std::string& file);

// Hands over the text of the file or, when that is missing or damaged, of its copy. The reader raises for
// what makes no sense to him. Damaged ones are put aside; false when there is no other. One that can't be
// read at the moment may be whole: it stays, and without another one its error is raised.
template <class Reader>
bool ReadSafely(const std::string& path, Reader reader) {
  std::exception_ptr closed;
  for (const std::string& file : {path, CopyOf(path)}) {
    if (!FileExists(file)) continue;
    std::string text;
    try {
      text = ReadFile(file);
    } catch (const std::exception&) {
      closed = std::current_exception();
      continue;
    }
    try {
      reader(WithoutChecksum(std::move(text)));
      return true;
    } catch (const std::exception&) {
      PutAside(file);
    }
  }
  if (closed) std::rethrow_exception(closed);
  return false;
}

// There is a file, a copy, or one that was put aside.
bool WasEverKept(const std::string& path);

}  // namespace platform
