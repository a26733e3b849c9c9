/*
 * Checks lookups by number and name, the chains and the tags of the book on one small set of
 * tables. The log is part of what is tested: TakeErrors must be empty after the silent lookups,
 * and must hold one exact line after a lookup that reports. The last steps load new tables and
 * check that the indexes follow.
 */
#include "savedata/tables/items/data_item.h"

#include "platform/loop/world.h"
#include "savedata/tables/testing.h"

namespace Vestra {

using namespace platform;

namespace {

// The rows cover the edges: a chain of two items and one of five, a category without items, and
// one with the key "Nothing". Gold gives its tag as a number and XP as a name, yet both must land
// under Common.
struct WithItems : World {
  GivenTables tables{R"({
    "Item": {
      "31": {"Type": 30, "Level": 1, "Name": "Gold_01", "Merge": "Gold_02", "MergeSpawn2": "61"},
      "32": {"Type": 30, "Level": 2, "Name": "Gold_02", "EventKey": "lemon"},
      "61": {"Type": 60, "Level": 1, "Name": "XP_01", "EventKey": "Lemon", "ReachingProduct": "Tap"},
      "62": {"Type": 60, "Level": 2, "Name": "XP_02"}, "63": {"Type": 60, "Level": 3, "Name": "XP_03"},
      "64": {"Type": 60, "Level": 4, "Name": "XP_04"}, "65": {"Type": 60, "Level": 5, "Name": "XP_05"}
    },
    "ReachingProduct": {"Tap": {"ChargeTime": [5, 6], "Items": ["Gold_01", "XP_01"], "Probability": [3, 1]}},
    "ItemCategory": {
      "Gold": {"Key": "Gold", "BookTagType": 1}, "XP": {"Key": "XP", "BookTagType": "Common"},
      "Jewel": {"Key": "Jewel", "BookTagType": 0}, "Nothing": {"Key": "Nothing", "BookTagType": 2}
    }
  })"};
};

}  // namespace

TEST_CASE_FIXTURE(WithItems, "items are found by number and by name, and lead to each other") {
  using namespace DataItem;
  CHECK(GetFirstData(ItemCategory::Gold)->Name == "Gold_01");
  CHECK(GetDataByName("gold_02")->ItemType() == ItemType::Gold_02);
  CHECK(GetDataMergeItem(ItemType::Gold_01) == GetData(ItemType::Gold_02));
  // Gold_02 has no Merge, which is the normal end of a chain and must not be logged.
  CHECK_FALSE(GetDataMergeItem(ItemType::Gold_02));
  CHECK_FALSE(GetData(ItemType::Jewel_01));
  // Only MergeSpawn2 is filled in, so there is one entry.
  CHECK(GetData(ItemType::Gold_01)->GetAllMergeSpawnData().size() == 1);
  CHECK_FALSE(GetData(ItemType::Gold_01)->ReachingProduct);
  const auto products = GetData(ItemType::XP_01)->ReachingProduct->GetProducts();
  CHECK(products == NamesWithWeights{{"Gold_01", 3}, {"XP_01", 1}});
  // "Unknown" takes the 3 with it, and XP_01 has no count left.
  CHECK(Parser({"gold_01", "Unknown", "XP_01"}, {2, 3}) ==
        std::vector<std::pair<ItemType, int>>{{ItemType::Gold_01, 2}});
  CHECK(IsEventItem(ItemType::XP_01));
  CHECK_FALSE(IsEventItem(ItemType::Gold_02));  // "lemon" is no event

  // Covers all lookups above, including the unknown name given to Parser.
  CHECK(TakeErrors().empty());
  CHECK_FALSE(GetDataByName("Unknown"));
  CHECK(TakeErrors() == std::vector<std::string>{"not found ItemData by name : Unknown"});
}

TEST_CASE_FIXTURE(WithItems, "chains know their last item and who stands for them in the book") {
  using namespace DataItem;
  CHECK(IsMaxLevel(ItemType::Gold_02));
  CHECK_FALSE(IsMaxLevel(ItemType::XP_04));
  // Gold has two items, so the last one stands for it; XP is represented by its fifth.
  CHECK(GetBookTagMap(BookTagType::Common) == std::vector{ItemType::Gold_02, ItemType::XP_05});
  CHECK(GetBookTagMap(BookTagType::Activity).empty());
  CHECK(GetItemLevelTextPoint(ItemType::XP_05) == 16);
  CHECK(IsFlowerGardenItem(static_cast<ItemType>(33000)));
  CHECK_FALSE(IsFlowerGardenItem(static_cast<ItemType>(66000)));

  // Must stay empty after the book tags are built, although the category Jewel has no items.
  CHECK(TakeErrors().empty());
  CHECK(GetItemTypeCount(ItemCategory::Jewel) == 0);
  CHECK(TakeErrors() == std::vector<std::string>{"not found ItemCategory : Jewel"});

  // What was worked out from the old tables goes with them.
  const Ptr<GDEItemData> kept = GetData(ItemType::Gold_01);
  GDEDataManager::Load(R"({"Item": {"31": {"Type": 30, "Level": 1, "Name": "New"}}})");
  CHECK(GetItemTypes(ItemCategory::Gold).size() == 1);
  // The row still has number 31, so its new name leads to the type Gold_01.
  CHECK(GetItemType("New") == ItemType::Gold_01);
  CHECK(GetItemType("Gold_01") == ItemType::None);
  // The Ptr keeps the old row alive after its table was replaced.
  CHECK(kept->Name == "Gold_01");
}

}  // namespace Vestra
