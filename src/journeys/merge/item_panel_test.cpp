#include <doctest/doctest.h>

#include "journeys/kit/board.h"
#include "merge/board/board_cells.h"
#include "merge/board/item_merge_hint_controller.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/bag/bag_buttons.h"
#include "merge/board_views/items/item_facade.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"

namespace Journeys {
namespace {

using namespace Vestra;
using enum ItemType;

MergeItemContentController& Items() { return *TheBoard().ItemContentManager; }
MergeItemLocal& ItemAt(Coord cell) { return *TheBoard().BoardItems->Get(cell); }
MergeItemLocal& Laid(UserData& save, int place) {
  return *(*save.DictBoardLocals.Find(MergeBoardIdent::Main))->BoardItems[place][0];
}

TEST_CASE_FIXTURE(Player, "item panel: diamonds unlock an item, free one from its bubble, and end a wait") {
  Begins({.ordersUpTo = 1060, .diamonds = 1000, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongju_04, huayuan_gongju_03, huayuan_gongjuxiang_04, xian_01});
            Laid(save, 0).InsideBubble = true;
            Laid(save, 1).Lock = true;
          }});
  GoesToBoard(*this);
  ItemAt({2, 0}).ReachingItemProduct->ProductAmount.Set(0);
  struct Offer {
    Coord cell;
    const char* button;
    bool hasClock;
  };
  for (const auto& [cell, button, hasClock] : {Offer{{0, 0}, "Buttons/Free", true},
                                               {{1, 0}, "Buttons/Unlock", false},
                                               {{2, 0}, "Buttons/SpeedUp", true}}) {
    CAPTURE(button);
    Taps(At(cell));
    Sees(Named(button));
    Looks(std::string_view(button).substr(8));
    const std::string before = Reads(Named(button));
    Waits(2);
    CHECK((Reads(Named(button)) != before) == hasClock);
    const int diamonds = TheSave().GetJewel();
    Taps(Named(button));
    Waits(1);
    CHECK(TheSave().GetJewel() < diamonds);
    CHECK_FALSE(CanSee(Named(button)));
  }
  CHECK_FALSE(ItemAt({0, 0}).InsideBubble);
  CHECK_FALSE(ItemAt({1, 0}).Lock);
  CHECK(ItemAt({2, 0}).ReachingItemProduct->ProductAmount.Get() > 0);

  Taps(At({3, 0}));
  Looks("needs");
  Taps(Named("Mixer/A"));
  Sees("All sources");
}

TEST_CASE_FIXTURE(Player, "item panel: who unlocks an item with a double click does not sell it") {
  Begins({.ordersUpTo = 1060, .diamonds = 1000, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongju_03});
            Laid(save, 0).Lock = true;
          }});
  GoesToBoard(*this);
  Taps(At({0, 0}));
  TapsTwice(Named("Buttons/Unlock"), 0.15f);
  Waits(1);
  REQUIRE(TheBoard().BoardItems->Get({0, 0}));
  CHECK_FALSE(ItemAt({0, 0}).Lock);
  Taps("Sell");
  Waits(1);
  CHECK_FALSE(TheBoard().BoardItems->Get({0, 0}));
}

TEST_CASE_FIXTURE(Player,
                  "item panel: what still merges, if only into another kind, is not called the last") {
  Begins({.ordersUpTo = 1060,
          .save = [](UserData& save) { LayOut(save, {Lemon_01, ningmeng_hua_03, hua_06}); }});
  GoesToBoard(*this);
  for (const auto& [x, level] : {std::pair(0, "(Level 1)"), {1, "(Level 3)"}, {2, "(Highest level)"}}) {
    Taps(At({x, 0}));
    Sees(level);
  }
}

TEST_CASE_FIXTURE(Player, "item panel: selling something valuable asks once for each kind, for good") {
  Begins({.ordersUpTo = 1040, .coins = 100, .save = [](UserData& save) {
            LayOut(save, {zongsede_xiongbu_01, zongsede_xiongbu_01});
          }});
  GoesToBoard(*this);
  Taps(At({0, 0}));
  Taps("Sell");
  Sees("Keep");
  Waits(1);
  Looks("question");
  Taps("Keep");
  SeesNo("Keep");
  CHECK(TheSave().GetGold() == 100);

  Taps("Sell");
  Taps(Named("Panel/Yes"));
  SeesNo("Keep");
  CHECK(TheSave().GetGold() == 120);
  Taps("Undo");
  CHECK(TheSave().GetGold() == 100);
  Restarts();
  GoesToBoard(*this);
  Taps(At({1, 0}));
  Taps("Sell");
  Waits(1);
  CHECK_FALSE(CanSee("Keep"));
  CHECK(TypeAt({1, 0}) == None);
}

TEST_CASE_FIXTURE(Player,
                  "items: the first touch selects, and what a toolbox gives can be touched once it lies") {
  Begins({.ordersUpTo = 1060, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongjuxiang_04, bolirongqi_01, huayuan_gongju_04});
            Laid(save, 2).Lock = true;
          }});
  GoesToBoard(*this);
  const int energy = TheSave().GetEnergy();
  Taps(At({0, 0}));
  CHECK(TheSave().GetEnergy() == energy);
  Taps(At({0, 0}));
  CHECK(TheSave().GetEnergy() == energy - 1);
  const Coord landing = *Items().ItemContents().back()->Cell();
  const std::string toolbox = Reads(Named("Item/Name"));
  TapsAtOnce(At(landing));
  CHECK(Reads(Named("Item/Name")) == toolbox);
  Waits(1.3f);
  Taps(At(landing));
  CHECK(Reads(Named("Item/Name")) != toolbox);

  // Beside a locked item there is room. Who lies there already stays.
  Drags(At({1, 0}), At({5, 6}));
  Waits(0.6f);
  for (int drops = 0; drops < 2; ++drops) {
    const Coord from = CellOf(bolirongqi_01);
    Drags(At(from), At({2, 0}));
    Waits(0.6f);
    CHECK((CellOf(bolirongqi_01) == from) == (drops > 0));
    CHECK(Coord::SqrMagnitude(CellOf(bolirongqi_01), {2, 0}) <= 2);
  }
  Resizes(800, 720);  // items go where the cells are now
  Drags(At(CellOf(bolirongqi_01)), At({6, 7}));
  Waits(0.6f);
  Looks("wide");
  CHECK(TypeAt({6, 7}) == bolirongqi_01);
}

TEST_CASE_FIXTURE(Player, "items: the shelf of the bag takes, gives and trades, and keeps its order") {
  Begins({.ordersUpTo = 1130,
          .save =
              [](UserData& save) {
                LayOut(save, {huayuan_gongju_01, bolirongqi_01, Tools_02, Paint_01, xian_01});
              },
          .unseenTutorials = {"STICKERBOOK_CITY_INFO"}});
  GoesToBoard(*this);
  const auto shelf = [] {
    std::vector<ItemType> types;
    for (const auto& item : BoardInventoryPopup::Instance->Content().FindAllBelow<ItemFacade>())
      types.push_back(item->Item()->ItemType());
    return types;
  };
  const auto onShelf = [](int place) -> Target {
    return BoardInventoryPopup::Instance->Content().Child(place);
  };
  const auto drags = [this](const Target& from, const Target& to) {
    Drags(from, to);
    Waits(0.8f);
  };
  Taps("Bag");
  Sees("Drag an item from the board onto the bag to keep it here.");
  Waits(1);
  Looks("empty");
  Taps(Named("Panel/Close"));
  Waits(1);
  Presses(At({0, 0}));
  MovesTo(Named("Buttons/InventoryButton"));
  Waits(0.3f);
  Looks("over_the_bag");
  LetsGo();
  Waits(0.8f);
  for (const int column : {1, 2}) drags(At({column, 0}), Named("Buttons/InventoryButton"));
  Looks("shelf");
  REQUIRE(shelf() == std::vector{huayuan_gongju_01, bolirongqi_01, Tools_02});
  drags(onShelf(1), platform::Vector2(270, 940));  // nobody takes it there
  CHECK(shelf() == std::vector{huayuan_gongju_01, bolirongqi_01, Tools_02});
  drags(onShelf(0), At({3, 0}));
  CHECK(TypeAt({3, 0}) == huayuan_gongju_01);
  CHECK(shelf() == std::vector{bolirongqi_01, Tools_02, Paint_01});
  drags(At({3, 0}), onShelf(1));
  CHECK(shelf() == std::vector{bolirongqi_01, huayuan_gongju_01, Tools_02, Paint_01});
  Taps(onShelf(0));
  Waits(1.3f);
  CHECK(shelf() == std::vector{huayuan_gongju_01, Tools_02, Paint_01});
  CHECK(TypeAt(CellOf(bolirongqi_01)) == bolirongqi_01);

  Restarts();  // else the item's panel covers the shelf
  GoesToBoard(*this);
  REQUIRE(shelf() == std::vector{Tools_02, Paint_01, huayuan_gongju_01});
  drags(onShelf(1), At({4, 0}));  // who needs it for a mixture takes it
  CHECK(TypeAt({4, 0}) == gongju_he_01);
  CHECK(shelf() == std::vector{Tools_02, huayuan_gongju_01});
}

TEST_CASE_FIXTURE(Player, "items: whoever holds a bubble that bursts is left with an empty hand") {
  Begins({.ordersUpTo = 1060, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongju_04});
            Laid(save, 0).InsideBubble = true;
          }});
  GoesToBoard(*this);
  Presses(At({0, 0}));
  MovesTo(At({3, 4}));
  WaitsUntil("the bubble has burst", [] { return TypeAt({0, 0}) == XP_01; }, 90);
  MovesTo(At({5, 5}));
  Waits(1);
  LetsGo();
  Waits(0.6f);
  CHECK(TypeAt({0, 0}) == XP_01);
  CHECK(TypeAt({5, 5}) == None);
  const platform::Vector2 place = Items().Get(ItemAt({0, 0}))->Facade()->Object().Position().XY();
  CHECK((place - *At({0, 0}).Pixel()).Length() < 1);
}

TEST_CASE_FIXTURE(Player,
                  "items: two that could be merged swell after a quiet while, until one is taken up") {
  Begins({.ordersUpTo = 1060, .save = [](UserData& save) { LayOut(save, {Tools_02, Tools_02}); }});
  GoesToBoard(*this);
  const auto swells = [](Coord cell) {
    return Items().Get(ItemAt(cell))->Facade()->Visual().LocalScale().x > 1.05f;
  };
  WaitsUntil("both swell", [&] { return swells({0, 0}) && swells({1, 0}); });
  Looks("hint");
  Presses(At({0, 0}));
  MovesTo(At({4, 4}));
  CHECK_FALSE(swells({0, 0}));
  CHECK_FALSE(swells({1, 0}));
  MovesTo(At({1, 0}));
  Waits(0.3f);
  Looks("partner");
  LetsGo();
  CHECK(TypeAt({1, 0}) == Tools_03);
}

TEST_CASE_FIXTURE(Player, "items: two that a new order wants swell no more") {
  Begins({.level = 6, .ordersUpTo = 1170, .save = [](UserData& save) {
            LayOut(save, {Tree_03, hua_02, hua_04, hua_04});
          }});
  GoesToBoard(*this);
  const auto& hint = Items().Get(ItemAt({2, 0}))->TryResolve<ItemMergeHintController>()->ItemHint();
  WaitsUntil("they swell", [&] { return !hint.IsEmpty(); });
  Taps("Deliver");
  WaitsUntil("they are left alone", [&] { return hint.IsEmpty(); });
}

TEST_CASE_FIXTURE(Player, "items: a gift that was added to an order is also for who has done it already") {
  const platform::GivenContent gift("tables/gift.json", R"({"AdditionalItemReward": {"1":
      {"Id": 1, "ConditionQuestId": 1060, "RewardItems": ["huoli_03", "Gold_04"], "RewardCount": [2, 1]}}})");
  Begins({.ordersUpTo = 1060, .coins = 100});
  Sees("A gift for you");
  Taps(Named("Content/Take"));
  CHECK(TheSave().GetGold() == 120);
  Restarts();
  Waits(2);
  SeesNo("A gift for you");
}

TEST_CASE_FIXTURE(Player, "items: a find for which the book has nothing does not call the player to it") {
  constexpr ItemType paysNothing = ningmeng_shiwu_01, isOnNoPage = hua_shui_chanpin_01;
  Begins({.ordersUpTo = 1160, .save = [](UserData& save) { LayOut(save, {paysNothing, isOnNoPage}); }});
  GoesToBoard(*this);
  Sees(Named("BookButton"));
  CHECK_FALSE(CanSee(Named("BookButton/Dot")));
}

}  // namespace
}  // namespace Journeys
