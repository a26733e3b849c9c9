#include "city/economy/entities/entity_controller.h"
#include "city/map/map.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/ledger.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/strikes.h"
#include "local/city/city_tables.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/shop/shop_offers.h"

// A deed that was cut short has happened with all that it brings and costs, or not at all.
namespace Journeys {
namespace {

using namespace Vestra;
using enum ItemType;
using platform::JsonObject;

const Named levelGifts{"LevelUpWindow(Clone)/Foot/Ok"};

struct Unlucky : Mayor {
  void Uses(Coord cell) {
    Taps(At(cell));
    Taps(At(cell));
    Waits(1);
  }
  // What a new level brings counts when its window has been closed, or at the next start.
  void TakesGifts() {
    Waits(2);
    if (!CanSee(levelGifts)) return;
    Taps(levelGifts);
    Waits(2);
  }

  // The deed returns what he was told. After each kill he has what he had before it, or what he has now.
  template <class Deed>
  void DoesWholly(Deed deed) {
    Ledger ledger(*this);
    const Belongings before = ledger.Owned();
    const auto doesIt = [&] { ledger.Books(deed()); };
    IsKilledThroughout(*this, doesIt, [&] {
      TakesGifts();
      const Belongings now = CountBelongings();
      const std::string change = ChangesBetween(before, now);
      CHECK_MESSAGE((change.empty() || now == ledger.Owned()), "he has half a deed: ", change);
      CHECK(Disagreements(*this) == "");
    });
  }
};

TEST_CASE_FIXTURE(Unlucky, "whole deeds: an order takes its item and pays") {
  Begins({.ordersUpTo = 1000, .save = [](UserData& save) { LayOut(save, {huayuan_gongju_03}); }});
  GoesToBoard(*this);
  DoesWholly([&]() -> Belongings {
    Sees("x15");
    Taps("Deliver");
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
    for (const Coord cell : {Coord{1, 0}, Coord{0, 1}, Coord{1, 1}}) {
      if (TypeAt(cell) != None) item = platform::ToText(TypeAt(cell));
    }
    return {{"energy", -1}, {item, 1}};
  });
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
    const auto bank = Ostrel::WindowManager::Instance->CurrentWindow();
    const std::string key = "FlashSale_0";
    Taps(*dynamic_cast<Ostrel::BankWindow&>(*bank).GetItem(key)->GetPurchaseButton());
    const BaseShopData good = DataShop::GetConvertedData(key).value();
    const char* const currency = good.PurchaseType == PurchaseType::Coin ? "coins" : "diamonds";
    return {{currency, -static_cast<int>(good.Cost)}, {good.ItemKey[0], 1}};
  });
}

TEST_CASE_FIXTURE(Unlucky, "whole deeds: rent brings a level, and its gifts for the board") {
  Begins({.level = 2, .coins = 0, .energy = 100, .city = [](const JsonObject& city) {
            city["player"].AsObject().Set("experienceOnLevel",
                                          CityTables::LevelRow(2).TotalExpToNextLevel - 1);
          }});
  DoesWholly([&]() -> Belongings {
    TapsOn(*Ostrel::CityOf(false).Entities.TryGetEntityBySceneId(1));
    Sees(levelGifts, 20);
    TakesGifts();
    return {{"level", 1},    {"experience", -39}, {"coins", 322},
            {"diamonds", 1}, {"energy", 15},      {"yuanyi_he_01", 1}};
  });
}

}  // namespace
}  // namespace Journeys
