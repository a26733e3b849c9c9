/*
 * Opens the city's windows, from shop and warehouse to daily bonus and level-up, and checks what
 * they show, take and pay. Begins starts from a city whose JSON a journey may edit through Add and
 * Give; taps go by label or by name, and the checks read the profile directly. Effects may come a
 * moment later, so Gets and SeesNoWindow wait for them instead of looking once. Restarts serves
 * where something must be shown at the next start, or not again.
 */
#include "city/config/database/data_base_controller.h"
#include "city/economy/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/economy/level.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/rewards/reward_window.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "core/results/request_result.h"
#include "journeys/kit/city.h"
#include "journeys/player.h"
#include "local/stored_object.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

constexpr int kAdded = 900;  // the scene id of what a journey puts into the city

struct Shopper : Player {
  static int Has(AwardType type) { return ProfileController::Instance->GetCurrencyCount(type); }
  static int Holds(int itemId) { return ProfileController::Instance->Inventory->GetItemCount(itemId); }
  static Entity& Added() { return *CityOf(false).Entities.TryGetEntityBySceneId(kAdded); }

  // Waits for exactly this count, so a purse that ends up higher does not do.
  void Gets(AwardType type, int count) {
    WaitsUntil(Format("he has {} {}", count, ToText(type)), [=] { return Has(type) == count; });
  }
  void SeesNoWindow() {
    WaitsUntil("all windows are closed", [] { return !WindowManager::Instance->IsAnyWindowOpen(); });
  }
  // The footprint is worked out after the view has had time to settle, since moving the view moves
  // the place to be tapped.
  void TapsAdded() {
    LookAt(kCell);
    Waits(0.5f);
    Taps(Footprint(Added()));
  }

  static constexpr Vestra::Vector2i kCell{134, 112};
  // Finished, where a building of three by three touches the street.
  static void Add(const JsonObject& city, int entityId, bool stored = false) {
    // The scene id and the cell are the same at each call, so a journey can add one thing only.
    // That id also ties this entry to the one in readyBuildings.
    Vestra::ListOf(city, "entities")
        .Add(JsonObject{{"entityId", entityId},
                        {"sceneId", kAdded},
                        {"x", kCell.x},
                        {"y", kCell.y},
                        {"dir", "se"},
                        {"location", "def"},
                        {"stored", stored}});
    Vestra::SectionOf(city, "readyBuildings").Set(std::to_string(kAdded), JsonObject{{"sceneId", kAdded}});
  }
  // Set replaces, so a second Give of the same item overrides the first and does not add to it.
  static void Give(const JsonObject& city, int itemId, int count) {
    Vestra::SectionOf(city, "inventory").Set(std::to_string(itemId), count);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Shopper, "shop: opens on its last page, filters, and hands over what was bought") {
  Begins();
  Taps(Named("ShopButton"));
  Taps("Homes");
  Sees("Cottage");
  Sees("From level 2");
  Looks("shop");
  for (const char* page : {"Fun", "Works", "Shops", "Town", "Wonders", "Decor"}) {
    Taps(page);
    Waits(0.5f);
    Looks(page);
  }
  // The loop above ended on Decor, and the tag filters that page. Both page and filter have to be
  // there when the shop opens again.
  Taps(Named("Tags/trees"));
  Sees("Maple");
  SeesNo("Tulip bed");
  PressesBack();
  SeesNoWindow();

  Taps(Named("ShopButton"));
  Sees("Maple");
  SeesNo("Tulip bed");
  Taps("Homes");
  // The wheel moves the cottage out of sight, and a tap on the page's own tab must bring the list
  // back to its start.
  TurnsWheel("Cottage", -40);
  SeesNo("Cottage");
  Taps("Homes");
  Taps(Named("Buildings/Hint"));
  Sees("People live here and pay rent.");
  Waits(0.5f);
  Looks("hint");
  TapsAtOnce("What shall we build?");
  Taps("Cottage");
  SeesNoWindow();
  CHECK(InHand().Id() == 11);
  Taps(Named("Buttons/Cancel"));
}

TEST_CASE_FIXTURE(Shopper, "warehouse: lists what is stored or came as an item, by page, and places it") {
  Begins({.city = [](const JsonObject& city) { Add(city, 13, true), Give(city, 131, 2); }});
  Taps(Named("WarehouseButton"));
  Sees("Honey cottage");
  Looks("warehouse");
  Taps("Works");
  Sees("You don't have any of these.");
  Taps("Homes");
  Taps("Place");
  SeesNoWindow();
  // The stored building itself comes into his hand, under the scene id it had, not a new one of
  // its kind.
  CHECK(InHand().SceneId == kAdded);
  Taps(Named("Buttons/Cancel"));
}

TEST_CASE_FIXTURE(Shopper, "production: an idle factory is paid and starts") {
  Begins({.coins = 100, .city = [](const JsonObject& city) { Add(city, 21); }});
  TapsAdded();
  Sees("Level 2");
  Looks("production");
  Taps("20");
  SeesNoWindow();
  WaitsUntil("it works", [] { return Added().IsIn(EntityStateType::Timer); });
  CHECK(Has(AwardType::money) == 80);
}

TEST_CASE_FIXTURE(Shopper, "craft: a missing ingredient is bought, and a full queue costs nothing") {
  Begins({.level = 6, .diamonds = 10, .city = [](const JsonObject& city) {
            Add(city, 51), Give(city, 101, 20), Give(city, 102, 1);
          }});
  TapsAdded();
  Sees("Needed Level 7");
  Looks("craft");
  Taps(Named("Ingredient(Clone)/Buy"));
  Gets(AwardType::cash, 9);
  Taps("Make");
  // One craft takes 2 of each ingredient: 20 become 18, and the 1 he had with the 1 he bought
  // become 0.
  CHECK(Holds(101) == 18);
  CHECK(Holds(102) == 0);

  // Six purchases make three pairs, each followed by Make. The first two crafts fill the queue and
  // take item 101 from 18 to 14; the third is refused, so its 2 pieces of item 102 stay.
  for (int bought = 0; bought < 6; ++bought) {
    Taps(Named("Ingredient(Clone)/Buy"));
    if (bought % 2 == 1) Taps("Make");
  }
  Sees("All places are taken.");
  Looks("full queue");
  CHECK(Holds(101) == 14);
  CHECK(Holds(102) == 2);
  PressesBack();
}

TEST_CASE_FIXTURE(Shopper, "collect: a pack is bought, and its item starts and empties buildings") {
  Begins({.diamonds = 30, .city = [](const JsonObject& city) { Add(city, 21), Give(city, 100036, 1); }});
  Taps(Named("CollectButton"));
  Sees("Big delivery");
  Looks("collect");
  Taps("Use");
  SeesNoWindow();
  WaitsUntil("it works", [] { return Added().IsIn(EntityStateType::Timer); });

  Taps(Named("CollectButton"));
  Taps("See all packs");
  Sees("A crate");
  Looks("packs");
  Taps(Named("Packs/Small/Buy"));
  WaitsUntil("the pack has arrived", [] { return Holds(100031) == 2; });
  // The small pack brought two of the item for 10 of the 30 diamonds.
  CHECK(Has(AwardType::cash) == 20);

  const int goods = Has(AwardType::material);
  LetsPass(TimeSpan::Minutes(2));
  Taps(Named("CollectButton"));
  Taps("Use");
  Gets(AwardType::material, goods + 5);
  Waits(5);
}

TEST_CASE_FIXTURE(Shopper, "inventory: the last drink is used, and its tile goes") {
  Begins({.energy = 200, .city = [](const JsonObject& city) { Give(city, 111, 1), Give(city, 102, 3); }});
  Taps(Named("InventoryButton"));
  Sees("Rewards");
  Looks("categories");
  Taps("Energy and helpers");
  Sees("Energy drink");
  Looks("inventory");
  Taps("Use");
  SeesNo("Energy drink");
  CHECK(Has(AwardType::energy) == 210);
  PressesBack();
  Sees("Specialists");
}

TEST_CASE_FIXTURE(Shopper, "daily bonus: comes from the second start on, once a day") {
  Begins({.coins = 0, .getsDailyBonus = true});
  CHECK_FALSE(ProfileController::Instance->DailyRoll);
  Restarts();
  Sees("Daily bonus");
  Looks("daily");
  Taps("Take");
  Gets(AwardType::money, 100);
  Restarts();
  CHECK_FALSE(ProfileController::Instance->DailyRoll);
}

TEST_CASE_FIXTURE(Shopper, "daily bonus: a film doubles it, and one that is broken off leaves it plain") {
  Begins({.level = 3, .coins = 0, .getsDailyBonus = true});
  Restarts();
  int bonus = 200;
  SUBCASE("watched") {}
  SUBCASE("broken off") {
    // Has to be planned before the tap that starts the film. The empty subcase above gives the
    // same body a run with nothing planned.
    services->script->Plan("ads.show", {.reason = "ClosedEarly"});
    bonus = 100;
  }
  Taps(Named("Buttons/Double"));
  Gets(AwardType::money, bonus);
  Waits(2);
}

TEST_CASE_FIXTURE(Shopper, "daily bonus: the fourth chip wins the casino") {
  Begins(
      {.city =
           [](const JsonObject& city) { Give(city, 10179, 1), Give(city, 10180, 1), Give(city, 10181, 1); },
       .getsDailyBonus = true});
  Restarts(TimeSpan::Days(4));
  Taps("A chip");
  Sees("4/4");
  SeesNo("Back");
  Looks("casino");
  Taps(Named("Casino/Buttons/Receive"));
  // He had chip 10179 from the start and 10182 is the fourth, so the sum reaches 0 when both are
  // gone.
  WaitsUntil("the chips are gone", [] { return Holds(10179) + Holds(10182) == 0; });
  Waits(3);
  CHECK(CityOf(false).HaveEntityIncludingItems(502));
}

TEST_CASE_FIXTURE(Shopper, "cash conversion: is shown once") {
  Begins({.diamonds = 50,
          .city = [](const JsonObject& city) { city.Set("cash_denomination", JsonArray::Of(5, 50)); }});
  Sees("New diamonds");
  Waits(1);  // it has no backdrop that would hold a tap back while it opens
  Looks("conversion");
  Taps("OK");
  SeesNoWindow();
  CHECK(Has(AwardType::cash) == 50);
  Waits(2);
  Restarts();
  // Asks about the queue as well, since a window still waiting its turn would also be a second
  // showing.
  CHECK_FALSE(WindowManager::Instance->IsAnyWindowInQueueOrOpen());
}

TEST_CASE_FIXTURE(Shopper, "level-up: its awards count when its window closes") {
  Begins({.coins = 0, .city = [](const JsonObject& city) {
            Add(city, 62), city["player"].AsObject().Set("experienceOnLevel", 19);
          }});
  TapsAdded();
  Sees("New in the shop");
  Waits(2);
  Looks("level");
  // Read while the window is open, so that the 200 are counted apart from whatever came before. 19
  // points and the cinema's 6 make 25, enough for one level, whose coins come with Collect.
  const int coins = Has(AwardType::money);
  Taps("Collect");
  Gets(AwardType::money, coins + 200);
  Waits(3);
}

TEST_CASE_FIXTURE(Shopper, "reward: pays however it is closed") {
  Begins();
  const auto paid = New<Vestra::RequestResult<Resources>>();
  const Resources awards{New<Resource>(AwardType::money, 260), New<ItemResource>(101, 3)};
  WindowManager::Instance->OpenWindowOnTop(RewardWindow::PromotionData(
      awards, {.Callback = {*paid, &Vestra::RequestResult<Resources>::OnResult}}));
  Sees("Collect");
  Waits(1);
  Looks("reward");
  // Closed with back instead of Collect, the window must still report: its callback goes to paid,
  // and Done shows that the call came.
  PressesBack();
  WaitsUntil("it has paid", [&] { return paid->Done; });
}
