/*
 * Writes a masked file, compares what lies on the disk, and reads it back in pieces through the
 * stream. Then it writes into the middle and tries what has to raise.
 */
#include "platform/files/file_stream.h"

#include <doctest/doctest.h>

#include "platform/data/encoding.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"
#include "platform/object/errors.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "a masked file is read piece by piece as it was") {
  std::string plain;
  // 31 is odd, so all 256 values of a byte occur.
  for (int i = 0; i < 10'000; ++i) plain += static_cast<char>(i * 31);
  const std::string path = Folders().home + "/bundle";
  {
    const auto file = New<MaskedFileStream>(path, FileMode::Create, 0xA7);
    file->Write(plain);
    CHECK(file->Length() == plain.size());
  }
  // ReadFile knows no mask and sees the bytes as they are stored.
  CHECK(ReadFile(path) == Masked(plain, 0xA7));

  const auto file = New<MaskedFileStream>(path, FileMode::Change, 0xA7);
  // Two spare bytes on each side of the 4,096 show whether Read touches anything outside its
  // range.
  std::string buffer(4100, '-'), found;
  // 4,096 + 4,096 + 1,808 = 10,000, and then the end.
  for (const std::size_t expected : {4096, 4096, 1808, 0}) {
    buffer.assign(4100, '-');
    REQUIRE(file->Read(buffer.data() + 2, 4096) == expected);
    CHECK(buffer.starts_with("--"));
    CHECK(buffer.substr(2 + expected) == std::string(4098 - expected, '-'));
    found += buffer.substr(2, expected);
  }
  CHECK(found == plain);
  file->MoveTo(9'000);
  file->Write("new");
  CHECK(file->Position() == 9'003);
  file->MoveTo(9'000);
  // Three bytes were replaced and the rest still follows, so writing neither inserts nor cuts.
  CHECK(file->ReadToEnd() == "new" + plain.substr(9'003));

  file->Close();
  CHECK_THROWS_AS(file->ReadToEnd(), Error);
  CHECK_THROWS_AS(New<FileStream>(path + "x"), Error);
  CHECK_THROWS_AS(New<FileStream>(path)->Write("to a file opened for reading"), Error);
}
