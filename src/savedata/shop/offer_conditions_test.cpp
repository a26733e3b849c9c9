/*
 * Runs the conditions of shop offers against a loaded save. A case changes the save or moves the
 * clock, then hands a small JSON row and one kind of condition to CheckCondition. The checks build
 * on each other: purchases, shown popups and clock moves stay in force for the rest of their case,
 * so their order matters. The last case covers how goods are named and counted.
 */
#include "savedata/shop/offer_conditions.h"

#include "platform/data/json.h"
#include "savedata/board/merge_item_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/goods.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/testing.h"
#include "scene/game_time.h"

namespace Vestra {
namespace {

using namespace platform;
using Kind = ShopAdvancedCondition;

// The base class is set up before the save is loaded, since bases are constructed ahead of
// members. A row names just the fields that its check needs.
struct Offers : SaveWorld {
  bool Holds(Kind kind, std::string_view row) {
    return ShopDataUtils::CheckCondition(*FromJson<Ptr<GDEShop_AdvancedConditionData>>(row), kind);
  }
  Ptr<UserData> save = UserProfileSaveController::Load(true);
};

TEST_CASE_FIXTURE(Offers, "offers open by quests, items and days") {
  save->Quest->Opened.Add(1000);
  save->Quest->Completed.Add(1010);
  CHECK(Holds(Kind::QuestOpen, R"({"QuestOpen": [1000]})"));
  // Each listed quest has to be open: 1000 is, but 1010 was only completed, and that one spoils
  // the row.
  CHECK_FALSE(Holds(Kind::QuestOpen, R"({"QuestOpen": [1000, 1010]})"));
  // A completed quest is past its opening, even though it is not in Opened here.
  CHECK_FALSE(Holds(Kind::BeforeQuestOpen, R"({"QuestOpen": [1010]})"));
  CHECK(Holds(Kind::BeforeQuestOpen, "{}"));
  // The same kind held with an empty row just above; here only the dates, long gone, make it fail.
  CHECK_FALSE(Holds(Kind::BeforeQuestOpen, R"({"StartDate": 20200101, "EndDate": 20200102})"));

  save->Inventory.Add(MergeItemLocalFactory::CreateDefault(ItemType::Gold_01));
  CHECK(Holds(Kind::HeldItemList, R"({"HeldItemList": ["Gold_01"]})"));
  CHECK(Holds(Kind::UnheldItemList, R"({"UnheldItemList": ["Gold_06"]})"));
  // Not being in the inventory is not enough: this case adds neither Gold_06 nor Nothing_01, yet
  // only the first passes.
  CHECK_FALSE(Holds(Kind::UnheldItemList, R"({"UnheldItemList": ["Nothing_01"]})"));

  CHECK(Holds(Kind::ConnectedDaysLess, R"({"ConnectedDaysLess": 0})"));
  // Midnight of the next day, so the date changes whatever hour the test started at.
  clock.Set(DateTime::Now().Date().AddDays(1));
  CHECK(Holds(Kind::ConnectedDaysOver, R"({"ConnectedDaysOver": 1})"));
  // A number outside the enum counts as a condition that does not hold.
  CHECK_FALSE(Holds(static_cast<Kind>(99), "{}"));
}

TEST_CASE_FIXTURE(Offers, "offers open by what was bought and shown before") {
  // The three lists run in parallel, one place for each key. Doubled braces come out of Format as
  // single ones.
  const auto bought = [&](int times, int hours) {
    return Holds(Kind::PurchaseKeyList,
                 Format(R"({{"PurchaseKeyList": ["StarterPack_0"], "PurchaseCountList": [{}],
                                                   "PurchaseDelayedList": [{}]}})",
                        times, hours));
  };
  CHECK(bought(0, 24));
  save->Shop->AddPurchaseCount("StarterPack_0");
  // 23 hours fall short of the delay of 24; the further 2 make it 25. Asking for 2 or 3 purchases
  // still fails then, as only one was made.
  clock.Move(TimeSpan::Hours(23));
  CHECK_FALSE(bought(1, 24));
  clock.Move(TimeSpan::Hours(2));
  CHECK(bought(1, 24));
  CHECK_FALSE(bought(2, 24));
  CHECK_FALSE(bought(3, 24));

  // "A" was never shown: the row with a delay holds all the same, the row without one does not.
  CHECK(Holds(Kind::ShowAdvancedKeyList,
              R"({"ShowAdvancedKeyList": ["A"], "ShowAdvancedKeyDelayedList": [24]})"));
  CHECK_FALSE(Holds(Kind::ShowAdvancedKeyList, R"({"ShowAdvancedKeyList": ["A"]})"));
  save->Shop->SetAdvancedPopupViewDate("A");
  CHECK(Holds(Kind::ShowAdvancedKeyList, R"({"ShowAdvancedKeyList": ["A"]})"));
  CHECK_FALSE(Holds(Kind::NotShowAdvancedKeyList, R"({"NotShowAdvancedKeyList": ["A"]})"));
}

TEST_CASE_FIXTURE(Offers, "a step that has run out goes on, and waits from when the last one came") {
  constexpr std::string_view row =
      R"({"ShopKey": "StarterPack_0", "StepProgressList": [0, 2], "StepProgressDelayedList": [1]})";
  ShopLocal& shop = *save->Shop;
  CHECK(Holds(Kind::StepProgress, row));
  // Progress goes from 0 to 1, which is not in the list of 0 and 2.
  shop.AddStepProgress("StarterPack_0");
  CHECK_FALSE(Holds(Kind::StepProgress, row));
  clock.Move(TimeSpan::Hours(2));
  shop.SetStepProgressExpiredTime("StarterPack_0", AppUtils::GetGameTime() - TimeSpan::Hours(1));
  // This check changes the save: the step that ran out an hour ago gives way to the next, so
  // progress goes from 1 to 2 and is in the list. The line after it would read 1 without this
  // call.
  CHECK(Holds(Kind::StepProgress, row));
  CHECK(shop.GetStepProgress("StarterPack_0") == 2);
  CHECK_FALSE(Holds(Kind::StepProgress, row));  // it has just come
}

TEST_CASE_FIXTURE(Offers, "the amount of a good") {
  // The sign before the amount depends on the good.
  CHECK(ShopDataUtils::TryGetText("Energy", 5) == "+5");
  CHECK(ShopDataUtils::TryGetText("Coin", 5) == "x5");
  CHECK(ShopDataUtils::IsLobbyEventXP("xiatian_22_jingyanzhi_04"));
  CHECK_FALSE(ShopDataUtils::IsLobbyEventXP("Gold_01"));
}

}  // namespace
}  // namespace Vestra
