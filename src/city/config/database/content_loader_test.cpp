/*
 * Packs small archives in memory and loads one table of items from them through ZipContentLoader.
 * The cases cover both ways of reading, from memory and from the cache, the preference for a
 * binary form, and the wording of failures. The World fixture stands in for the platform and
 * collects logged errors, which the last case counts.
 */
#include "city/config/database/content_loader.h"

#include <doctest/doctest.h>

#include "city/config/configs_lib/item_tables.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;
using ConfigsLib::DbItems;
using ConfigsLib::Producer;

namespace {

// Refuses an empty table, which gives the tests a failure that comes after a successful reading.
class ItemsTable final : public ConfigDbHandler<DbItems> {
 public:
  bool validated = false;

 protected:
  void DbInitialized(bool validate) override {
    validated = validate;
    if (Db.empty()) throw ValidateException("no items");
  }
};

const std::string xml = R"(<items><item id="1"/><item id="2"/></items>)";

// Gives "none" when nothing is raised; an exception of another type passes through and fails the
// test.
std::string FailureOf(const Loader& loader, IDbHandler& handler) {
  try {
    loader.Process(handler);
  } catch (const ValidateException& error) {
    return error.what();
  }
  return "none";
}

}  // namespace

TEST_CASE_FIXTURE(World, "tables come from the archive, in their binary form when there is one") {
  const auto table = New<ItemsTable>();
  for (const auto mode : {LoadExtractedMode::FromMemory, LoadExtractedMode::DeveloperSource}) {
    ZipContentLoader loader(mode);
    loader.ValidateEnabled = true;
    loader.ExtractArchive(Zip({{"items.xml", xml}}));
    loader.Process(*table);
    // The same handler is used twice and still has 2 rows, not 4, as each load starts from an
    // empty Db.
    CHECK(table->Db.size() == 2);
    CHECK(table->validated);
  }
  DbItems one;
  one.emplace_back().Id = 7;
  ZipContentLoader loader(LoadExtractedMode::FromMemory);
  loader.ExtractArchive(Zip({{"items.xml", xml}, {"items.xml.db", Producer::ToMemoryStream(one)}}));
  loader.Process(*table);
  // The XML has two rows and the binary one, so a single row with id 7 proves which was read.
  REQUIRE(table->Db.size() == 1);
  CHECK(table->Db[0].Id == 7);
}

TEST_CASE_FIXTURE(World, "the archive can be unpacked into the cache") {
  ZipContentLoader loader(LoadExtractedMode::TemporaryCache);
  loader.StoreAndExtractArchive(Zip({{"items.xml", xml}}));
  CHECK(FileExists(Folders().cache + "/configs/items.xml"));
  const auto table = New<ItemsTable>();
  loader.Process(*table);
  CHECK(table->Db.size() == 2);
  // An entry whose name leads out of the cache folder raises.
  CHECK_THROWS(loader.ExtractArchive(Zip({{"../stranger.xml", xml}})));
}

TEST_CASE_FIXTURE(World, "a table that cannot be used names itself") {
  const auto table = New<ItemsTable>();
  const auto failure = [&](std::string content) {
    ZipContentLoader loader(LoadExtractedMode::FromMemory);
    loader.ExtractArchive(Zip({{"items.xml", std::move(content)}}));
    return FailureOf(loader, *table);
  };
  const std::string start =
      "TextLoader.LoadViaLoader((anonymous namespace)::ItemsTable) failed: last path=items.xml: ";
  CHECK(failure("<items/>") == start + "no items");
  // Column 15 is the name of the limit element: "<items>" and "<item>" fill 13 columns, and its
  // bracket is the 14th.
  CHECK(failure("<items><item><limit>much</limit></item></items>") ==
        start + "items.xml:1:15 DbItem.limit: \"much\" does not fit here");
  ZipContentLoader empty(LoadExtractedMode::FromMemory);
  empty.ExtractArchive(Zip({{"other.xml", xml}}));
  CHECK(FailureOf(empty, *table).starts_with(start));
  // One logged error for each of the three failures.
  CHECK(TakeErrors().size() == 3);
}
