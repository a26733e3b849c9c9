#pragma once

#include "platform/files/zip.h"
#include "platform/object/counted.h"

namespace platform {

// The files of a further archive, found by ReadContent like those that ship with the program, as long as this
// lives.
class ContentPack final : public Counted {
 public:
  // Which file is read where the program ships one of the same path.
  enum class Rank { BehindShipped, BeforeShipped };

  explicit ContentPack(std::string path);        // behind the shipped files
  ContentPack(Ptr<FileStream> file, Rank rank);  // the file may be a masked one
  ~ContentPack() override;

  // How often a pack has come or gone: for those who remember what content there is.
  static int Changes();

  const std::string& Path() const { return path_; }  // empty when it was given an open file
  const ZipArchive& Archive() const { return archive_; }
  Rank GetRank() const { return rank_; }

 private:
  std::string path_;
  ZipArchive archive_;
  Rank rank_ = Rank::BehindShipped;
};

}  // namespace platform
