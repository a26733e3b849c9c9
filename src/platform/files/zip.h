#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/files/file_stream.h"

struct zip;

namespace platform {

// Reads a zip of stored and deflated entries. What is no zip, or damaged, raises.
class ZipArchive {
 public:
  explicit ZipArchive(std::string bytes);
  // These read from the file whenever an entry is asked for.
  static ZipArchive FromFile(const std::string& path);
  static ZipArchive FromFile(Ptr<FileStream> file);
  ~ZipArchive();
  ZipArchive(const ZipArchive&) = delete;
  ZipArchive& operator=(const ZipArchive&) = delete;

  // In the order of the archive. Folders are no entries.
  const std::vector<std::string>& Names() const { return names_; }
  bool Has(std::string_view name) const;
  // The content of the entry of exactly this name. A missing one raises, and so does one of more than `most`
  // bytes: a small download must not fill the memory.
  std::string Read(std::string_view name, std::size_t most = std::size_t{256} << 20) const;

 private:
  ZipArchive(zip* archive, std::string bytes, Ptr<FileStream> file = {});
  std::int64_t Find(std::string_view name) const;

  zip* archive_;
  std::string bytes_;  // what an archive in memory reads from
  Ptr<FileStream> file_;
  std::vector<std::string> names_;
};

struct ZipEntry {
  std::string name;
  std::string content;
};

// The same entries always give the same bytes: no entry has a time.
std::string Zip(const std::vector<ZipEntry>& entries);

}  // namespace platform
