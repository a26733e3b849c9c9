#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/states/production_queue_state.h"
#include "city/windows/base_window.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "platform/ui/graphics/text.h"
#include "savedata/document/user_data.h"

// Who double-clicks a button means its deed once, and at the price that he has read.
namespace Journeys {
namespace {

using namespace Ostrel;
using platform::JsonObject;
using platform::SceneObject;
using platform::TimeSpan;

constexpr int kJoinery = 51, kBallroom = 54;

struct DoubleClicker : Mayor {
  int PaysFor(const Target& button, AwardType currency) {
    const int had = Has(currency);
    TapsTwice(button, 0.15f);
    Waits(1.5f);
    return had - Has(currency);
  }
};

TEST_CASE_FIXTURE(DoubleClicker, "double click: a workshop is paid once, and never for what moves up") {
  Begins({.level = 12, .diamonds = 500, .city = [](const JsonObject& city) {
            Add(city, kJoinery), Give(city, 101, 20), Give(city, 102, 20);
          }});
  const auto slot = [](int index) -> SceneObject& {
    return TheWindows().CurrentWindow()->Object().FindChild("Content/Queue/Slots")->Child(index);
  };
  const auto queue = [] { return Added().StateAs<ProductionQueueState>(); };
  TapsAdded();
  Taps("Make");
  Taps("Make");
  LetsPass(TimeSpan::Seconds(125));
  REQUIRE(queue()->IsAnyComplete());
  REQUIRE(queue()->InProgress());
  CHECK(PaysFor(slot(0), AwardType::cash) == 0);
  CHECK(queue()->InProgress());
  CHECK(PaysFor(slot(3), AwardType::cash) == 5);
  CHECK(PaysFor(Named("Open/Buy"), AwardType::cash) == 8);
}

TEST_CASE_FIXTURE(DoubleClicker, "double click: one guest is hired for a party") {
  Begins({.level = 20, .diamonds = 200, .city = [](const JsonObject& city) { Add(city, kBallroom); }});
  TapsAdded();
  Taps(Named("Ready/Start"));
  Waits(1);
  CHECK(PaysFor(Named("Invite/Hire"), AwardType::cash) == 1);
}

TEST_CASE_FIXTURE(DoubleClicker, "double click: the last drink leaves the magnet that moves up") {
  constexpr int drink = 111, magnet = 100031;
  Begins({.energy = 50, .city = [](const JsonObject& city) { Give(city, drink, 1), Give(city, magnet, 1); }});
  Taps(Named("InventoryButton"));
  Taps("Energy and helpers");
  Sees("Energy drink");
  Waits(1);
  TapsTwice("Use", 0.15f);
  Waits(1);
  CHECK(HasItem(drink) == 0);
  CHECK(HasItem(magnet) == 1);
}

TEST_CASE_FIXTURE(DoubleClicker, "double click: the bag gives one item, and its price rises once") {
  using enum Vestra::ItemType;
  Begins({.ordersUpTo = 1300, .coins = 5000, .diamonds = 500, .save = [](Vestra::UserData& save) {
            LayOut(save, {huayuan_gongju_01, bolirongqi_01});
          }});
  GoesToBoard(*this);
  for (const int x : {0, 1}) {
    Drags(At({x, 0}), Named("Buttons/InventoryButton"));
    Waits(0.8f);
  }
  const auto& save = Vestra::TheSave();
  REQUIRE(save.Inventory.Size() == 2);
  Taps("Bag");
  Waits(1);
  TapsTwice(Named("Item/Icon"), 0.15f);
  CHECK(save.Inventory.Size() == 1);
  const std::string price = Reads(Named("Content/Buy"));
  CHECK(std::to_string(PaysFor(Named("Content/Buy"), AwardType::money)) == price);
  CHECK(Reads(Named("Content/Buy")) != price);
  Taps(Named("Panel/Close"));

  Taps(Named("MergeShopButton"));
  Waits(1);
  CHECK(PaysFor(Named("Box/Refresh"), AwardType::cash) == 5);
}

}  // namespace
}  // namespace Journeys
