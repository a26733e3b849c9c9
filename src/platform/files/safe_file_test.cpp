/*
 * Runs ReadSafely on real files in the data folder, once with damaged contents and once with a
 * file whose reading fails.
 */
#include "platform/files/safe_file.h"

#include <doctest/doctest.h>
#include <unistd.h>

#include "platform/files/folders.h"
#include "platform/object/errors.h"

using namespace platform;

TEST_CASE("a file of which any bit has changed is put aside, and its copy is read") {
  StartWithEmptyFolders();
  const std::string path = InFolder(Folders().data, "save"), text = "{\"coins\": 77}";
  std::string read;
  const auto isRead = [&](const std::string& found) { read = found; };
  KeepSafely(path, text);
  const std::string whole = ReadFile(path);
  // Bit 13, for example, is in byte 1 under the mask 1 << 5. Each round writes the damaged file
  // anew, since the one before was moved away, while the copy stays whole.
  for (std::size_t bit = 0; bit < 8 * whole.size(); ++bit) {
    std::string damaged = whole;
    damaged[bit / 8] ^= static_cast<char>(1 << bit % 8);
    WriteFile(path, damaged);
    REQUIRE(ReadSafely(path, [&](const std::string& found) {
      isRead(found);
      if (found != text) Raise("a change in the line of the checksum makes it a part of the text");
    }));
    REQUIRE(read == text);
  }

  // Without the mark at its end the text is handed over unchecked.
  WriteFile(path, "{\"coins\": 78}");  // by hand, or by a version without checksums
  CHECK(ReadSafely(path, isRead));
  CHECK(read == "{\"coins\": 78}");
  CHECK(DeleteWithCopy(path));
  // The files put aside above still exist, but ReadSafely looks only at the path and its copy.
  CHECK_FALSE(ReadSafely(path, isRead));
}

TEST_CASE("a file that can't be read now is not put aside") {
  StartWithEmptyFolders();
  const std::string path = InFolder(Folders().data, "save");
  KeepSafely(path, "77");
  DeleteFile(path);
  REQUIRE(symlink("/proc/self/mem", path.c_str()) == 0);  // a file, and each reading of its start fails
  std::string read;
  const auto isRead = [&](const std::string& found) { read = found; };
  CHECK(ReadSafely(path, isRead));
  CHECK(read == "77");
  DeleteFile(CopyOf(path));
  CHECK_THROWS_WITH_AS(ReadSafely(path, isRead), doctest::Contains("cannot read"), Error);
  // The link is still under its own name, and no .broken file has appeared.
  CHECK(FilesIn(Folders().data) == std::vector<std::string>{"save"});
}
