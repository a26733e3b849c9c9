/*
 * Plays deeds on the merge board, in the shop and in the town, and kills the game in the midst of
 * most of them. A deed is a lambda that taps its way through and returns the changes it should
 * bring; DoesWholly books these in a Ledger and, after a kill, accepts the belongings from before
 * the deed or those in the ledger, and nothing between. Diamonds spent on a web or a bubble are
 * checked against the save instead. The last two tests kill nothing: one resumes a leftover change
 * of the purse, the other delivers twelve orders picked at random and books what their data
 * promises.
 */
#include "city/economy/entities/entity_controller.h"
#include "city/map/map.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/garden.h"
#include "journeys/kit/ledger.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/mirror.h"
#include "journeys/kit/strikes.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "local/city/city_tables.h"
#include "merge/board/calculators.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "platform/files/files.h"
#include "platform/object/random.h"
#include "platform/ui/input/button.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/board/merge_item_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/shop/shop_offers.h"

// A deed that was cut short has happened with all that it brings and costs, or not at all.
namespace Journeys {
namespace {

using namespace Vestra;
using enum ItemType;
using platform::JsonObject;

// The button stands for its whole window: seeing it means that a level has come, and tapping it
// closes the window.
const Named levelGifts{"LevelUpWindow(Clone)/Foot/Ok"};

struct Unlucky : Mayor {
  // Two taps make one use: the toolbox deed below books a single energy for a call of this.
  void Uses(Coord cell) {
    Taps(At(cell));
    Taps(At(cell));
    Waits(1);
  }
  // What a new level brings counts when its window has been closed, or at the next start.
  void TakesGifts() {
    // The window needs a moment to open. If none comes this returns quietly, so it can be called
    // after a kill whether or not the deed had brought a level.
    Waits(2);
    if (!CanSee(levelGifts)) return;
    Taps(levelGifts);
    Waits(2);
  }

  // The deed returns what he was told. After each kill he has what he had before it, or what he has now.
  template <class Deed>
  void DoesWholly(Deed deed) {
    // Both are set up before the deed starts, so that "before" stays the state without it while
    // the ledger moves on to the state with it.
    Ledger ledger(*this);
    const Belongings before = ledger.Owned();
    // The ledger hears of the changes when the deed has returned, so until then it still holds the
    // old belongings.
    const auto doesIt = [&] { ledger.Books(deed()); };
    IsKilledThroughout(*this, doesIt, [&] {
      // Gifts still waiting in the window would look like half a deed, so they are taken before
      // the count.
      TakesGifts();
      const Belongings now = CountBelongings();
      const std::string change = ChangesBetween(before, now);
      // No change means that the deed hasn't happened, a match with the ledger that it has
      // happened whole. An item gone without its coins is neither, and fails.
      CHECK_MESSAGE((change.empty() || now == ledger.Owned()), "he has half a deed: ", change);
      CHECK(Disagreements(*servers) == "");
    });
  }
};

TEST_CASE_FIXTURE(Unlucky, "whole deeds: an order takes its item and pays") {
  Begins({.ordersUpTo = 1000, .save = [](UserData& save) { LayOut(save, {huayuan_gongju_03}); }});
  GoesToBoard(*this);
  DoesWholly([&]() -> Belongings {
    Sees("x15");
    Taps("Deliver");
    // Negative counts leave him. Order 1010 is booked twice, as one more done and one fewer open,
    // and order 1020 opens in its place.
    return {{"coins", 15},     {"experience", 1},       {"huayuan_gongju_03", -1},
            {"order 1010", 1}, {"open order 1010", -1}, {"open order 1020", 1}};
  });
}

TEST_CASE_FIXTURE(Unlucky, "whole deeds: small files find room on a nearly full disk, and don't run ahead") {
  Begins({.ordersUpTo = 1000, .save = [](UserData& save) { LayOut(save, {huayuan_gongju_03}); }});
  IsUsedToError("waits until the disk takes it");
  GoesToBoard(*this);
  DoesWholly([&]() -> Belongings {
    // The limit is set inside the deed, after the board has opened. It is lifted before the tap on
    // "Try again", since the new attempt needs room to write.
    platform::SetRoomForFiles(4000);
    Taps("Deliver");
    Sees("Your device is full");
    Waits(5);
    platform::SetRoomForFiles({});
    Taps("Try again");
    return {{"coins", 15},     {"experience", 1},       {"huayuan_gongju_03", -1},
            {"order 1010", 1}, {"open order 1010", -1}, {"open order 1020", 1}};
  });
}

TEST_CASE_FIXTURE(Unlucky, "whole deeds: a toolbox takes energy and gives an item") {
  Begins({.energy = 100, .save = [](UserData& save) { LayOut(save, {huayuan_gongjuxiang_04}); }});
  GoesToBoard(*this);
  DoesWholly([&]() -> Belongings {
    Uses({0, 0});
    std::string item;
    // The item is not known beforehand, and neither is its cell, so the deed looks at the three
    // neighbours of the toolbox and books what it finds there.
    for (const Coord cell : {Coord{1, 0}, Coord{0, 1}, Coord{1, 1}}) {
      if (TypeAt(cell) != None) item = platform::ToText(TypeAt(cell));
    }
    return {{"energy", -1}, {item, 1}};
  });
}

TEST_CASE_FIXTURE(Unlucky, "whole deeds: diamonds free an item from its web, and one from its bubble") {
  Begins({.ordersUpTo = 1060, .diamonds = 1000, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongju_04, huayuan_gongju_03});
            const auto& items = (*save.DictBoardLocals.Find(MergeBoardIdent::Main))->BoardItems;
            // The item at {0, 0} is put into a bubble and the one at {1, 0} is locked, which
            // matches the two buttons tapped below.
            items[0][0]->InsideBubble = items[1][0]->Lock = true;
          }});
  GoesToBoard(*this);
  const auto isFree = [](Coord cell) {
    // The save is looked up at each call, as a reference kept from before a kill could point to an
    // old one.
    const auto& items = (*TheSave().DictBoardLocals.Find(MergeBoardIdent::Main))->BoardItems;
    const MergeItemLocal& item = *items[cell.x][cell.y];
    return !item.InsideBubble && !item.Lock;
  };
  for (const auto& [cell, button] : {std::pair{Coord{0, 0}, "Buttons/Free"}, {{1, 0}, "Buttons/Unlock"}}) {
    CAPTURE(button);
    // Taken anew for each of the two items, as the first has already cost diamonds when the
    // second's turn comes.
    const int before = TheSave().GetJewel();
    const auto frees = [&] {
      Taps(At(cell));
      Taps(Named(button));
      Waits(1);
    };
    // Both sides must agree: paid and free, or unpaid and still bound. The price itself doesn't
    // matter here.
    IsKilledThroughout(*this, frees, [&] { CHECK((TheSave().GetJewel() < before) == isFree(cell)); });
    GoesToBoard(*this);
  }
}

TEST_CASE_FIXTURE(Unlucky,
                  "whole deeds: coins are tapped off the board, and experience up to the next level") {
  Begins({.energy = 100, .save = [](UserData& save) { LayOut(save, {Gold_03, XP_04}); }});
  GoesToBoard(*this);
  DoesWholly([&]() -> Belongings {
    Uses({0, 0});
    return {{"coins", 8}, {"Gold_03", -1}};
  });
  GoesToBoard(*this);
  DoesWholly([&]() -> Belongings {
    Uses({1, 0});
    // The gifts belong to this deed, so it takes them itself before it returns. Experience has no
    // entry, which books it as unchanged: what XP_04 gives goes into the new level.
    TakesGifts();
    return {{"XP_04", -1}, {"level", 1}, {"coins", 200}, {"diamonds", 2}, {"energy", 6}};
  });
}

TEST_CASE_FIXTURE(Unlucky, "whole deeds: the shop takes its price and gives a good for the board") {
  Begins({.level = 3, .ordersUpTo = 1060, .coins = 1000, .diamonds = 100});
  GoesToBoard(*this);
  Taps(Named("Parts/Shop/MergeShopButton"));
  Waits(1);
  DoesWholly([&]() -> Belongings {
    const auto bank = Ostrel::TheWindows().CurrentWindow();
    const std::string key = "FlashSale_0";
    // The button is found through the open window, at each run of the deed. The cast to a
    // reference throws if another window is on top.
    Taps(*dynamic_cast<Ostrel::BankWindow&>(*bank).GetItem(key)->GetPurchaseButton());
    // Price and good come from the shop's data rather than from fixed numbers. A price that isn't
    // in coins is booked as diamonds.
    const BaseShopData good = DataShop::GetConvertedData(key).value();
    const char* const currency = good.PurchaseType == PurchaseType::Coin ? "coins" : "diamonds";
    return {{currency, -static_cast<int>(good.Cost)}, {good.ItemKey[0], 1}};
  });
}

TEST_CASE_FIXTURE(Unlucky, "whole deeds: a look at the other game pays once") {
  const platform::GivenContent links(
      "local/links.json",
      R"({"default": {"icon": "https://promo.localhost/bakery.png", "url": "https://town.example", "name": "News"}})");
  Begins({.diamonds = 10});
  DoesWholly([&]() -> Belongings {
    Taps(Named("QuestButton"));
    Taps("+10");
    // Starting from 10 diamonds he may have 10 or 20 after a kill. A second payment would make it
    // 30, which matches neither state.
    return {{"diamonds", 10}};
  });
}

TEST_CASE_FIXTURE(Unlucky, "whole deeds: rent brings a level, and its gifts for the board") {
  Begins({.level = 2, .coins = 0, .energy = 100, .city = [](const JsonObject& city) {
            // One point short of the next level, so that a single rent is enough to reach it.
            city["player"].AsObject().Set("experienceOnLevel",
                                          CityTables::LevelRow(2).TotalExpToNextLevel - 1);
          }});
  DoesWholly([&]() -> Belongings {
    TapsOn(*Ostrel::OwnCity().Entities.TryGetEntityBySceneId(1));
    // The rent and its level may take longer than the two seconds TakesGifts waits, so the window
    // is awaited here first.
    Sees(levelGifts, 20);
    TakesGifts();
    // Experience counts within the level and starts over with the new one, hence the negative
    // number.
    return {{"level", 1},    {"experience", -39}, {"coins", 322},
            {"diamonds", 1}, {"energy", 15},      {"yuanyi_he_01", 1}};
  });
}

TEST_CASE_FIXTURE(Unlucky, "whole deeds: what a server may have booked without a number is not sent again") {
  Begins({.coins = 100});
  PurseLocal& purse = *TheSave().RewardHistory->Purse;
  // The leftover change is number 7 of the run "yesterday", worth 50 coins. If nothing is known of
  // the server's numbers, or it knows 7 already, the change is dropped and 100 coins stay. If it
  // knows 6, number 7 is still due and makes 150.
  const struct {
    std::optional<JsonObject> known;
    int coins;
  } servers[] = {
      {std::nullopt, 100}, {JsonObject{{"yesterday", 7}}, 100}, {JsonObject{{"yesterday", 6}}, 150}};
  // The coins carry over from case to case, so the one that pays has to come last.
  for (const auto& [known, coins] : servers) {
    const auto left = platform::New<PurseChangeLocal>();
    left->Run = "yesterday";
    left->Number = 7;
    left->Count = 50;
    purse.Unbooked.Add(left);
    // Resume decides by what is known, so this must be set before it runs.
    PurseLocal::Known = known;
    purse.Resume();
    Waits(1);
    CHECK(TheSave().GetGold() == coins);
    CHECK(purse.Unbooked.Size() == 0);
  }
}

// Books a gift by its worth if it has any, and may add to several currencies at once. A gift worth
// nothing in the four is counted as an item under its own name.
void AddGift(Belongings& told, ItemType gift) {
  const std::pair<const char*, int> worths[] = {{"experience", CalcItem::GetExp(gift)},
                                                {"energy", CalcItem::GetEnergy(gift)},
                                                {"diamonds", CalcItem::GetJewel(gift)},
                                                {"coins", CalcItem::GetGold(gift)}};
  bool isCurrency = false;
  for (const auto& [name, worth] : worths) {
    told[name] += worth;
    isCurrency |= worth > 0;
  }
  if (!isCurrency) ++told[platform::ToText(gift)];
}

// What the card of an order shows, and the window that opens with the last one of an area.
Belongings ToldBy(const GDEQuestData& order) {
  // Must be called after the delivery, since the gifts of the area are added if the area counts as
  // completed at that moment.
  Belongings told{{"coins", QuestData::GetRewardCoin(order.Id)}, {platform::Format("order {}", order.Id), 1}};
  for (const auto& [type, count] : DataItem::Parser(order.NeedItem, order.NeedItemCount))
    told[platform::ToText(type)] -= count;
  for (const ItemType gift : QuestData::GetReward(order.Id)) AddGift(told, gift);
  if (!TheOrders().IsAreaCompleted(order.AreaGroupKey)) return told;
  const auto area = GDEDataManager::Get<GDEMapAreaData>(order.AreaGroupKey);
  // The two lists run in parallel: the count at i belongs to the key at i. AddGift books one piece
  // at a time.
  for (std::size_t i = 0; i < area->CompleteRewardKey.size(); ++i) {
    const ItemType gift = DataItem::GetDataByName(area->CompleteRewardKey[i])->ItemType();
    for (int count = 0; count < area->CompleteRewardCount[i]; ++count) AddGift(told, gift);
  }
  return told;
}

TEST_CASE_FIXTURE(Unlucky,
                  "whole deeds: orders pay what they say in any sequence, whoever speaks meanwhile") {
  Begins({.level = 10, .energy = 500, .save = [](UserData& save) { save.DialogueData = {}; }});
  GoesToBoard(*this);
  const auto& orders = *TheSave().Quest;
  const auto hears = [&] {
    Waits(3);
    while (DialogueController::IsProgress()) ListensToTheEnd(*this);
    Waits(1);
    if (CanSee("Later")) Taps("Later");  // he is asked for a rating
  };
  for (int deliveries = 0; deliveries < 12; ++deliveries) {
    hears();
    // A copy, because orders that need no item are struck from it and the save must keep them.
    std::vector<int> open(orders.Opened.begin(), orders.Opened.end());
    std::erase_if(open, [](int id) { return QuestData::GetData(id)->NeedItem.empty(); });
    // The size serves as an upper end that is not reached itself, and the list must not be empty.
    const int chosen = open[static_cast<std::size_t>(platform::RandomInt(0, static_cast<int>(open.size())))];
    INFO("order ", chosen);
    FetchesNeedsOf(*this, *QuestData::GetData(chosen));
    // Copied before the tap, because the delivery changes the list of open orders.
    const std::set<int> openBefore(orders.Opened.begin(), orders.Opened.end());
    const std::size_t done = orders.Completed.Size();
    // Opened after the needs have been fetched, so that fetching them isn't booked as part of the
    // delivery.
    Ledger ledger(*this);
    Taps("Deliver");
    hears();
    REQUIRE(orders.Completed.Size() == done + 1);
    // Read from the list of completed orders rather than from the chosen id, as "Deliver" may
    // belong to another order that can be filled as well.
    const auto delivered = QuestData::GetData(orders.Completed[done]);
    Belongings told = ToldBy(*delivered);
    // An order open before and after gets -1 and +1, which cancel out. One that has closed keeps
    // -1, and one that has opened keeps +1.
    for (const int id : openBefore) told[platform::Format("open order {}", id)] -= 1;
    for (const int id : orders.Opened) told[platform::Format("open order {}", id)] += 1;
    ledger.Books(told);
    if (TheOrders().IsAreaCompleted(delivered->AreaGroupKey)) PressesBack();
  }
}

}  // namespace
}  // namespace Journeys
