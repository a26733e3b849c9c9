#include "savedata/tables/shop/lobby_event_shop.h"

#include "platform/loop/world.h"
#include "savedata/tables/testing.h"

namespace Vestra {

using namespace platform;

TEST_CASE_FIXTURE(World, "an entry for event points is named by what it brings") {
  const GivenTables tables(R"({
    "Item": {"31": {"Type": 30, "Level": 1, "Name": "Gold_01"}},
    "LobbyObject": {"Swing": {"NameKey": "NameKey_Swing"}},
    "LobbyEventShop": {
      "Money": {"ItemKey": ["Diamond", "Gold_01"], "ItemCount": [5, 1]}, "Item": {"ItemKey": ["Gold_01"]},
      "Swing": {"ItemKey": ["Gold_01"], "LobbyObject": "Swing"}, "Nothing": {}
    }
  })");
  struct {
    const char *row, *name;
    ItemRewardViewType type;
  } const entries[] = {{"Money", "CurrencyName_Jewel", ItemRewardViewType::Currency},
                       {"Item", "ItemName_Gold_01", ItemRewardViewType::Item},
                       {"Swing", "NameKey_Swing", ItemRewardViewType::LobbyObject},
                       {"Nothing", "", ItemRewardViewType::Item}};
  for (const auto& [row, name, type] : entries) {
    const DataLobbyEventShop entry(*GDEDataManager::Get<GDELobbyEventShopData>(row));
    CHECK(entry.GetNameKey() == name);
    CHECK(entry.GetItemRewardViewType() == type);
  }
}

}  // namespace Vestra
