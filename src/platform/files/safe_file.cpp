/*
 * Ends a text with a line that holds the CRC-32 of everything before it, and stores the result
 * under the path and again under the path with .copy. ReadSafely in the header goes the other way
 * through WithoutChecksum. It calls PutAside inside its catch block, because the log line there
 * takes its reason from the error being handled.
 */
#include "platform/files/safe_file.h"

#include <zlib.h>

#include "platform/files/free_name.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

constexpr std::string_view mark = "\n# checksum ";
// 12 characters of mark and 8 hex digits make 20, so the line is found by its length from the end.
constexpr std::size_t digits = 8, lineLength = mark.size() + digits;
constexpr const char* damaged = ".broken";

std::string ChecksumLine(std::string_view text) {
  const auto* const bytes = reinterpret_cast<const Bytef*>(text.data());
  return Format("{}{:08x}", mark, crc32_z(0, bytes, text.size()));
}

}  // namespace

std::string CopyOf(const std::string& path) { return path + ".copy"; }

std::string WithChecksum(std::string text) {
  text += ChecksumLine(text);
  return text;
}

std::string WithoutChecksum(std::string text) {
  // The size is compared first, as the subtraction would wrap around for a text of fewer than 20
  // bytes.
  if (text.size() < lineLength || !std::string_view(text).substr(text.size() - lineLength).starts_with(mark))
    return text;
  const std::string line = text.substr(text.size() - lineLength);
  text.resize(text.size() - lineLength);
  if (line != ChecksumLine(text)) Raise("its checksum is another one");
  return text;
}

bool KeepSafely(const std::string& path, std::string text) {
  const std::string whole = WithChecksum(std::move(text));
  return KeepFile(path, whole) && KeepFile(CopyOf(path), whole);
}

// The copy first: it would take the place of a file that is gone.
bool DeleteWithCopy(const std::string& path) {
  DeleteFile(CopyOf(path));
  return DeleteFile(path);
}

void PutAside(const std::string& file) {
  const std::string aside = FreeFileName(file + damaged);
  LogWarning("{} is damaged and was moved to {}: {}", file, aside, CurrentErrorText());
  RenameFile(file, aside);
}

bool WasEverKept(const std::string& path) {
  return FileExists(path) || FileExists(CopyOf(path)) || FileExists(path + damaged);
}

}  // namespace platform
