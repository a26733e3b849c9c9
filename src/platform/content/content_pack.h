#pragma once

#include "platform/files/zip.h"
#include "platform/object/counted.h"

namespace platform {

// The files of a further archive, found by ReadContent like those that ship with the program, as long as this
// lives. Shipped files go first.
class ContentPack final : public Counted {
 public:
  explicit ContentPack(std::string path);
  explicit ContentPack(Ptr<FileStream> file);  // which may be a masked one
  ~ContentPack() override;

  const std::string& Path() const { return path_; }  // empty when it was given an open file
  const ZipArchive& Archive() const { return archive_; }

 private:
  std::string path_;
  ZipArchive archive_;
};

}  // namespace platform
