/*
 * Packs entries with Zip and reads them back with ZipArchive from memory, from a path and through
 * a stream, then checks that wrong input raises an Error.
 */
#include "platform/files/zip.h"

#include <doctest/doctest.h>

#include "platform/data/encoding.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/object/errors.h"

using namespace platform;

TEST_CASE("a zip keeps its entries in their order") {
  const std::string large(200'000, 'x');
  const std::string bytes = Zip({{"items.xml", "<items/>"}, {"maps/def", large}, {"empty", ""}});
  CHECK(Zip({{"items.xml", "<items/>"}, {"maps/def", large}, {"empty", ""}}) == bytes);

  const ZipArchive archive(bytes);
  CHECK(archive.Names() == std::vector<std::string>{"items.xml", "maps/def", "empty"});
  CHECK(archive.Read("maps/def") == large);
  CHECK(archive.Read("items.xml") == "<items/>");
  CHECK(archive.Read("empty") == "");
  CHECK(archive.Has("items.xml"));
  CHECK(!archive.Has("Items.xml"));
  CHECK_THROWS_AS(archive.Read("items"), Error);
  // The limit counts unpacked bytes: 200,000 of them are too many for 1000, however small they
  // were packed.
  CHECK_THROWS_AS(archive.Read("maps/def", 1000), Error);

  const std::string path = InFolder(Folders().data, "some.zip");
  WriteFile(path, bytes);
  CHECK(ZipArchive::FromFile(path).Read("items.xml") == "<items/>");
  CHECK_THROWS_AS(ZipArchive::FromFile(path + "x"), Error);
  // Only a stream with the same 7 turns these bytes back into a zip; the plain FileStream below
  // finds none.
  WriteFile(path, Masked(bytes, 7));
  const ZipArchive masked = ZipArchive::FromFile(New<MaskedFileStream>(path, FileMode::Read, 7));
  CHECK(masked.Read("maps/def") == large);
  CHECK(masked.Read("items.xml") == "<items/>");
  CHECK_THROWS_AS(ZipArchive::FromFile(New<FileStream>(path)), Error);
  WriteFile(path, "");
  CHECK_THROWS_AS(ZipArchive::FromFile(path), Error);
  CHECK(ZipArchive(Zip({})).Names().empty());
}

TEST_CASE("cut and damaged zips raise") {
  const std::string bytes = Zip({{"a", std::string(300, 'a') + "b"}, {"c", "d"}});
  // The end record comes last, so every cut, even by one byte, damages it.
  for (std::size_t length = 0; length < bytes.size(); ++length) {
    CAPTURE(length);
    CHECK_THROWS_AS(ZipArchive(bytes.substr(0, length)), Error);
  }
  std::string damaged = bytes;
  // A local header has 30 bytes before the name, so the search finds the name itself, and 3 bytes
  // further on is packed data.
  damaged[bytes.find('a', 30) + 3] ^= 4;
  CHECK_THROWS_AS(ZipArchive(damaged).Read("a"), Error);
}
