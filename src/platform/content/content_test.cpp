/*
 * Checks how content is found by path and how the packing program lays it out. The first two cases
 * look at what ships with the program. The last fills an empty data folder, runs the packer on it
 * as a separate process and opens the archives it leaves in the cache folder. It packs three times
 * between the same two folders, so each step builds on what the one before left there.
 */
#include "platform/content/content.h"

#include <doctest/doctest.h>

#include <cstdlib>

#include "platform/data/encoding.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/zip.h"
#include "platform/text/format.h"

using namespace platform;

namespace {

// Packs the folder as the build does.
int Pack(const std::string& content, const std::string& target) {
  return std::system(Format(R"("{}/../pack_content" "{}" "{}")", ShippedFolder(), content, target).c_str());
}

// The test can't know the hashed name, so it takes whatever file is there. With none or several,
// REQUIRE ends the case before the first name is used.
std::string OnlyFileIn(const std::string& folder) {
  const std::vector<std::string> names = FilesIn(folder);
  REQUIRE(names.size() == 1);
  return ReadFile(InFolder(folder, names[0]));
}

// A mask shows in the first letter: every zip begins with "P".
ZipArchive Unmasked(const std::string& bytes) {
  // The mask is one byte: a first byte of 0x7A gives 0x7A ^ 0x50 = 0x2A, since "P" is 0x50.
  return ZipArchive(Masked(bytes, static_cast<unsigned char>(bytes[0] ^ 'P')));
}

}  // namespace

TEST_CASE("shipped files are found by their path, packed or loose") {
  const std::optional<std::string> layers = ReadContent("layers.json");
  REQUIRE(layers);
  CHECK(!ReadContent("layers"));
  CHECK(ContentNames("layers") == std::vector<std::string>{"layers.json"});

  ReadContentFrom("content");
  CHECK(ReadContent("layers.json") == layers);
  CHECK(!ReadContent("layers"));
  CHECK(ContentNames("layers") == std::vector<std::string>{"layers.json"});
  ReadContentFrom("");
}

TEST_CASE("a program that was copied without its content says what is missing") {
  CHECK_NOTHROW(CheckShipped(ShippedFolder()));
  StartWithEmptyFolders();
  CHECK_THROWS_WITH_AS(CheckShipped(Folders().home), doctest::Contains("resources.zip. Please install"),
                       Error);
}

TEST_CASE("the build packs resources, configurations and bundles") {
  StartWithEmptyFolders();
  const std::string content = Folders().data, target = Folders().cache;
  WriteFile(content + "/templates/Prefabs/Panel.json", "{}");
  WriteFile(content + "/configs/configs.db/items.xml", "<items/>");
  WriteFile(content + "/configs/configs.db/maps/def", "[]");
  REQUIRE(Pack(content, target) == 0);

  const ZipArchive resources = ZipArchive::FromFile(target + "/resources.zip");
  CHECK(resources.Read("templates/Prefabs/Panel.json") == "{}");
  CHECK(resources.Read("resources/ResourcesAssetsMap.json") == R"({"Names":["Prefabs/Panel.json"]})");

  const std::string configs = target + "/streaming/ConfigCache/hashed_files";
  // One folder below configs becomes one archive, and the names in it start behind that folder.
  CHECK(Unmasked(OnlyFileIn(configs)).Names() == std::vector<std::string>{"items.xml", "maps/def"});
  CHECK(Unmasked(OnlyFileIn(target + "/streaming/CityCache/hashed_files")).Read("BundlesAssetsMap.json") ==
        R"({"BundleDescrs":[]})");

  DeleteFolder(content + "/configs");
  WriteFile(content + "/bundles/boot/ui.asbd/Assets/Resources/Logo.json", "{}");
  REQUIRE(Pack(content, target) == 0);
  // The second run must also take away what the first one left for a folder that is gone.
  CHECK(FilesIn(configs).empty());
  CHECK(FilesIn(target + "/streaming/CityCache/hashed_files").size() == 2);

  WriteFile(content + "/configs/stray.xml", "");
  // A file right below configs belongs to no archive, so the packer must fail.
  CHECK(Pack(content, target) != 0);
}
