#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "city/quests/sea_order_board/sea_order_board_controller.h"
#include "journeys/kit/mayor.h"
#include "savedata/document/user_data.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

void WithHarbour(const JsonObject& city) {
  city["entities"].AsArray().Add(JsonObject::Parse(
      R"({"entityId": 58, "sceneId": 950, "x": 146, "y": 97, "dir": "se", "location": "def", "stored": false})"));
  city["readyBuildings"].AsObject().Set("950", JsonObject{{"sceneId", 950}});
}

// Asks for so many of one item, and pays 100 coins and so many of another.
JsonObject Order(int slot, int asked, int need, int paid, int count) {
  return JsonObject::Parse(Format(
      R"({{"id": {}, "slot_id": {}, "state": {{"name": "Created", "time": 0}},
        "exercises": [{{"type": "CollectItems", "need": {}, "collected": 0, "parameters": {{"item_id": {}}}, "state": {{"name": "Started"}}}}],
        "awards": [{{"type": "money", "count": 100}}, {{"type": "item", "itemId": {}, "count": {}}}],
        "timeouts": {{"common": {{"timeout": 600, "skip_cost": 3}}}}}})",
      slot + 1, slot, need, asked, paid, count));
}

std::string Purse() {
  const ProfileController& player = TheProfile();
  std::string all =
      Format("{} {}", player.GetCurrencyCount(AwardType::money), player.GetCurrencyCount(AwardType::cash));
  for (const int item : {101, 102, 103, 113, 121, 151, 152, 153, 10686})
    all += Format(" {}", player.Inventory->GetItemCount(item));
  return all;
}

}  // namespace

TEST_CASE_FIXTURE(Player,
                  "sea orders: one is delivered, one dropped, a wait paid off, and a level adds a slot") {
  Begins({.level = 7, .coins = 0, .diamonds = 200, .city = [](const JsonObject& city) {
            WithHarbour(city);
            for (const char* item : {"101", "103", "121", "122", "151", "152", "153"})
              city["inventory"].AsObject().Set(item, 6);
          }});
  Sees(Named("ShipButton/Mark"));  // the captain has room for orders
  Waits(0.5f);
  Looks("ship");
  Taps(Named("ShipButton"));
  Sees("Ahoy!");
  Taps(Named("Order0/Order/Send"));
  Waits(0.4f);
  Looks("delivered");
  Taps(Named("Order1/Order/Drop"));
  Sees("30:00");
  Waits(0.5f);
  Looks("question");
  Taps("Send off");
  Sees("New orders come with the next tide.");
  Waits(8);  // the awards fly one after the other
  CHECK(Vestra::TheSave().GetGold() >= 450);
  const std::string before = Purse();
  Restarts();
  CHECK(Purse() == before);

  Taps(Named("ShipButton"));
  Taps(Named("Order1/Rest/SpeedUp"));
  Sees(Named("Order1/Order"));
  CHECK(Vestra::TheSave().GetJewel() == 194);
  LetsPass(TimeSpan::Minutes(10));
  Sees(Named("Order0/Order"));
  TheProfile().Level->OnLevelChanged(8, 7);
  Sees(Named("Order2/Order"));
  Sees(Named("Ships/Ship2"));
  Restarts();  // the level was only announced
}

TEST_CASE_FIXTURE(Player, "sea orders: diamonds buy what is missing") {
  Begins({.level = 10, .diamonds = 500, .city = [](const JsonObject& city) {
            WithHarbour(city);
            city["inventory"].AsObject().Clear();
          }});
  Taps(Named("ShipButton"));
  Taps(Named("Order0/Order/Needs/Need"));
  Waits(0.5f);
  Looks("missing");
  CHECK_FALSE(CanSee(Named("Order3/Order/Buy")));
  Taps(Named("Ships/Ship3"));
  Sees(Named("Order3/Order/Buy"));
  Waits(0.5f);
  Looks("last ship");
  Taps(Named("Ships/Ship0"));
  const int price = std::stoi(Reads(Named("Order1/Order/Buy/Text")));
  Taps(Named("Order1/Order/Buy"));
  Sees(Named("Order1/Rest"));
  Waits(8);  // the awards fly one after the other
  const std::string before = Purse();
  Restarts();
  CHECK(Purse() == before);
  CHECK(Vestra::TheSave().GetJewel() == 500 - price);
}

TEST_CASE_FIXTURE(Player, "sea orders: what one ship pays, another needs no diamonds for") {
  constexpr int timber = 101, nails = 102;
  Begins({.level = 12, .diamonds = 200, .city = [](const JsonObject& city) {
            WithHarbour(city);
            city["inventory"].AsObject().Clear();
            city["inventory"].AsObject().Set(std::to_string(timber), 3);
            const JsonArray orders;
            orders.Add(Order(0, timber, 3, nails, 6));
            orders.Add(Order(1, nails, 8, timber, 1));
            city.Set("seaOrders", orders);
          }});
  Taps(Named("ShipButton"));
  const auto price = [&] { return std::stoi(Reads(Named("Order1/Order/Buy/Text"))); };
  const int priceOfAll = price();
  Taps(Named("Order0/Order/Send"));
  WaitsUntil("the nails have arrived", [] { return TheInventory().GetItemCount(nails) == 6; });
  CHECK(price() < priceOfAll);
  CHECK_FALSE(CanSee(Named("Ships/Ship1/Tick")));
  TheInventory().Receive(nails, 2);  // a friend's gift
  Sees(Named("Ships/Ship1/Tick"));
  Waits(0.5f);
  Looks("needs nothing more");
  Taps(Named("Order1/Order/Send"));
  Sees(Named("Order1/Rest"));
  CHECK(Vestra::TheSave().GetJewel() == 200);
}

TEST_CASE_FIXTURE(Mayor, "sea orders: the captain comes with the sixth level") {
  constexpr int cinema = 62;
  Begins({.level = 5, .city = [](const JsonObject& city) {
            WithHarbour(city);
            Add(city, cinema);
            city["player"].AsObject().Set("experienceOnLevel", 159);
          }});
  CHECK(TheSeaOrders().SlotsCount() == 0);
  TapsAdded();
  Sees("New in the shop");
  Waits(2);
  Taps("Collect");
  Gets(AwardType::cash, 55);
  SeesNoWindow();
  Taps(Named("ShipButton"));
  Sees(Named("Order1/Order"));
  Waits(0.5f);
  Looks("first orders");
}
