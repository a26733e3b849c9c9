/*
 * Checks that containers of objects are judged by their elements, that byte counts turn into
 * readable text, and that emptying a directory differs from deleting it.
 */
#include "core/helpers/validation.h"

#include <vector>

#include "core/helpers/file_helpers.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"

using namespace Vestra;
using namespace platform;

TEST_CASE_FIXTURE(World, "collections with missing or ended objects are not valid") {
  struct Thing final : Counted {};
  const auto thing = New<Thing>(), ended = New<Thing>();
  End(*ended);
  using Things = std::vector<Ptr<Thing>>;
  // An empty collection is valid, as no element in it fails.
  CHECK(GameValidor::Valid(Things{}));
  CHECK(GameValidor::ValidCount(Things{thing, thing}, 2));
  CHECK(!GameValidor::ValidCount(Things{thing, thing}, 1));
  CHECK(!GameValidor::ValidCount(Things{thing, ended}, 2));
  // A map is judged by its values alone; the null under key 2 is enough to fail it.
  CHECK(!GameValidor::Valid(std::map<int, Ref<Thing>>{{1, thing}, {2, nullptr}}));
}

TEST_CASE("sizes of files read well") {
  CHECK(FileSizeHelper::HumanReadableSize(-5) == "-5 b");
  CHECK(FileSizeHelper::HumanReadableSize(1023) == "1023 b");
  CHECK(FileSizeHelper::HumanReadableSize(1024) == "1.00 Kb");
  CHECK(FileSizeHelper::HumanReadableSize(1024 * 1024) == "1.00 Mb");
  // 1024 * 1536 bytes divided by 1024 * 1024 is 1.5, written with two decimals.
  CHECK(FileSizeHelper::GetMegabytes(1024 * 1536) == "1.50");
}

TEST_CASE_FIXTURE(World, "a directory is emptied, or deleted whole") {
  const std::string dir = InFolder(Folders().cache, "packs");
  WriteFile(dir + "/old.txt", "x");
  WriteFile(dir + "/more/older.txt", "x");
  FileSystemHelper::ClearDirectory(dir);
  CHECK(FolderExists(dir));
  CHECK((FilesIn(dir).empty() && FoldersIn(dir).empty()));
  FileSystemHelper::SafeDeleteDirectory(dir);
  CHECK(!FolderExists(dir));
  // With the directory gone, clearing it throws, while deleting it again returns normally and one
  // error is left to take.
  CHECK_THROWS(FileSystemHelper::ClearDirectory(dir));
  FileSystemHelper::SafeDeleteDirectory(dir);
  CHECK(TakeErrors().size() == 1);
}
