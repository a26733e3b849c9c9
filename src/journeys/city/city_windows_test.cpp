/*
 * Plays the town's windows as a person would, from the shop and the warehouse to crafting, the
 * daily bonus and rewards. A test writes the city it needs in Begins, taps by text or by object
 * name, and compares balances, items or a building's state with what the taps should have cost or
 * brought. Since a CHECK looks only once, a wait such as WaitsUntil stands before it where the
 * change takes time.
 */
#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/economy/level.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/timer_states.h"
#include "city/feature_windows/locations/location_elements.h"
#include "city/feature_windows/rewards/reward_window.h"
#include "city/feature_windows/shop/shop_rules.h"
#include "city/map/map.h"
#include "city/profile/event_manager.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "core/results/request_result.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/screen.h"
#include "journeys/kit/strikes.h"
#include "local/city/city.h"
#include "local/stored_object.h"
#include "platform/ui/graphics/image.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

struct Shopper : Mayor {
  // Marks the last element as stored, so it depends on Add appending its building at the end of
  // the list.
  static void Store(const JsonObject& city, int entityId) {
    Add(city, entityId);
    const JsonArray entities = Vestra::ListOf(city, "entities");
    entities[entities.Size() - 1].AsObject().Set("stored", true);
  }
  // Searches below the current window and dereferences it, so call it only while a window is open.
  static bool IsAnyPlaceAnimating() {
    return std::ranges::any_of(TheWindows().CurrentWindow()->Object().FindAllBelow<LocationElement>(),
                               [](const Ref<LocationElement>& place) { return place->IsAnimating(); });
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
  // Decor comes last because the shop has to open on it again further down.
  for (const char* page : {"Fun", "Works", "Shops", "Town", "Wonders", "Decor"}) {
    Taps(page);
    Waits(0.5f);
    Looks(page);
  }
  Taps(Named("Tags/trees"));
  Sees("Maple");
  SeesNo("Tulip bed");
  PressesBack();
  SeesNoWindow();

  Taps(Named("ShopButton"));
  // Both the page and the trees filter have outlived the closing: Maple is there without a tap,
  // and the tulips are still left out.
  Sees("Maple");
  SeesNo("Tulip bed");
  Taps("All decorations");
  Sees("Flower pot");
  SeesNo("All decorations");
  Taps("Homes");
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

TEST_CASE_FIXTURE(Shopper, "shop: what came with this version is marked until it has been seen") {
  Begins({.level = 9});
  Taps(Named("ShopButton"));
  Sees(Named("Pages/Decor/New"));
  Taps("Decor");
  Taps(Named("Tags/misc"));
  Sees(Named("EntityItem(Clone)/New"));
  Waits(0.5f);
  Looks("new");
  PressesBack();
  SeesNoWindow();
  Taps(Named("ShopButton"));
  // Seeing the page's name first, and then waiting, gives the tabs time to be drawn before the
  // mark is looked for and found missing.
  Sees("Decor");
  Waits(1);
  CHECK_FALSE(CanSee(Named("Pages/Decor/New")));
}

TEST_CASE_FIXTURE(Shopper, "shop: says what keeps him from buying") {
  using enum ShopRules::Hindrance;
  Begins({.level = 30, .city = [](const JsonObject& city) {
            city["player"].AsObject().Set("maxPopulation", 180);
            Add(city, 85);
            // Stored copies need no place on the map, and their ids start after addedId, which the
            // building from Add has taken. Three of them reach the limit for 61.
            for (int copy = 1; copy <= 3; ++copy) PutEntity(city, 61, addedId + copy, {}, true);
          }});
  // A row pairs a building with the hindrance it must meet in this city: 85 is already owned, 61
  // has its copies in the warehouse, and nothing stands in the way of 11.
  const std::pair<int, ShopRules::Hindrance> table[] = {{11, None},        {85, Unique},
                                                        {103, Population}, {61, CountLimitButStored},
                                                        {65, NotUnlocked}, {71, NoBlueprints}};
  for (const auto& [id, hindrance] : table) {
    CAPTURE(id);
    CHECK(ShopRules::HindranceOf(*TheDataBase().GetEntityData(id)) == hindrance);
  }
  Taps(Named("ShopButton"));
  for (const char* page : {"Homes", "Fun"}) {
    Taps(page);
    Waits(0.5f);
    TurnsWheel(Vector2(270, 480), -80);
    Waits(1);
    Looks(page);
  }
}

TEST_CASE_FIXTURE(Shopper, "shop: a house is unlocked and bought though goods and diamonds are short") {
  Begins({.level = 4, .coins = 900, .diamonds = 9, .city = [](const JsonObject& city) {
            city["player"].AsObject().Set("material", 13);
          }});
  Taps(Named("ShopButton"));
  Taps("Homes");
  Taps(Named("EntityItem(Clone)/Unlock"));
  // The unlock takes all 9 diamonds, so the missing goods cannot be paid for later without the
  // bank.
  Gets(AwardType::cash, 0);
  Waits(0.5f);
  Looks("unlocked");
  Taps("Town house");
  Waits(1.5f);
  Taps(Named("Buttons/Ok"));
  Sees("13/25");
  Waits(1);
  Looks("goods are short");
  CHECK(Reads(Named("Row(Clone)/Buy")) == "2");
  Taps(Named("Row(Clone)/Buy"));
  Waits(1);
  Looks("diamonds are short");
  Taps("To the bank");
  Taps(Named("cash_pack_1/Buy"));
  Taps("Collect");
  // 12 goods are missing, but 20 are bought for 2 diamonds; the house then takes 25 and leaves 8.
  // The 48 diamonds are the pack's 50 less those 2, since he had none before it.
  Gets(AwardType::material, 13 + 20 - 25);
  CHECK(Has(AwardType::cash) == 48);
  CHECK(Has(AwardType::money) == 0);
}

TEST_CASE_FIXTURE(Shopper, "warehouse: lists what is stored or came as an item, by page, and places it") {
  Begins({.city = [](const JsonObject& city) { Store(city, 13), Give(city, 131, 2); }});
  Taps(Named("WarehouseButton"));
  Sees("Honey cottage");
  Looks("warehouse");
  Taps("Works");
  Sees("You don't have any of these.");
  Taps("All");
  Taps("Place");
  SeesNoWindow();
  CHECK(InHand().SceneId == addedId);
  Taps(Named("Buttons/Cancel"));

  constexpr Vestra::Vector2i cottage{126, 112};
  LookAt(cottage);
  Holds(Footprint(*StandingOn(cottage)), 0.7f);
  Taps(Named("Buttons/Store"));
  Taps(Named("WarehouseButton"));
  Waits(1);
  Looks("stored last");
  Taps("Place");
  SeesNoWindow();
  // The same tap now gives the cottage that was stored a moment ago, so the newest comes first in
  // the list.
  CHECK(InHand().Id() == 11);
  Taps(Named("Buttons/Cancel"));
}

TEST_CASE_FIXTURE(Shopper, "map: a place that has been opened is shown so once") {
  Begins({.level = 5, .diamonds = 60});
  Taps(Named("MapWindowButton"));
  Waits(1);
  Looks("locked");
  Taps(Named("Valley/Island"));
  Sees("Level 8");
  Waits(0.5f);
  Looks("price");
  Taps(Named("UnlockTooltip(Clone)/Go"));
  // At level 5 he is below the level 8 that the place names, so it opens for diamonds instead: 60
  // - 40 = 20.
  Gets(AwardType::cash, 20);
  WaitsUntil("the mist lifts", IsAnyPlaceAnimating);
  Waits(0.5f);
  Looks("opening");
  WaitsUntil("it is open", [] { return !IsAnyPlaceAnimating(); });
  Waits(3);
  Looks("open");
  PressesBack();
  Taps(Named("MapWindowButton"));
  WaitsUntil("the map is back", [] { return TheWindows().IsAnyWindowOpen(); });
  CHECK_FALSE(IsAnyPlaceAnimating());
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

TEST_CASE_FIXTURE(Shopper, "production: the button of what is too dear is green while he has the coins") {
  Begins({.level = 4, .coins = 50, .city = [](const JsonObject& city) { Add(city, 21); }});
  TapsAdded();
  Sees("60");
  using Faces = std::vector<std::string>;
  const auto faces = [] {
    Faces each;
    for (const auto& button : ShownWithName("Buy")) each.push_back(button->Find<Image>()->GetLook());
    return each;
  };
  CHECK(faces() == Faces{"leaf", "cream", "leaf"});
  // 10 more make exactly the 60 that the middle one costs, and that is enough. The window stays
  // open, so the buttons have to follow the balance by themselves, up and down.
  TheCurrencies().AddValue(AwardType::money, 10);
  CHECK(faces() == Faces{"leaf", "leaf", "leaf"});
  TheCurrencies().AddValue(AwardType::money, -10);
  CHECK(faces() == Faces{"leaf", "cream", "leaf"});
}

TEST_CASE_FIXTURE(Shopper, "craft: a missing ingredient is bought, and a full queue costs nothing") {
  Begins({.level = 6, .diamonds = 10, .city = [](const JsonObject& city) {
            Add(city, 51), Give(city, 101, 20), Give(city, 102, 1);
          }});
  TapsAdded();
  Sees("Needed: Level 7");
  Looks("craft");
  Taps(Named("Ingredient(Clone)/Buy"));
  Gets(AwardType::cash, 9);
  Taps("Make");
  // Make takes 2 of each ingredient: 20 - 2 = 18, and the 1 he had together with the 1 just bought
  // leaves 0.
  CHECK(HasItem(101) == 18);
  CHECK(HasItem(102) == 0);

  // Six are bought, and Make is tapped after every second one. Two of the three taps find a place:
  // 18 - 4 = 14 and 6 - 4 = 2. The third meets a full queue, so its ingredients stay.
  for (int bought = 0; bought < 6; ++bought) {
    Taps(Named("Ingredient(Clone)/Buy"));
    if (bought % 2 == 1) Taps("Make");
  }
  Sees("All places are taken.");
  Looks("full queue");
  CHECK(HasItem(101) == 14);
  CHECK(HasItem(102) == 2);
  PressesBack();
}

TEST_CASE_FIXTURE(Shopper, "craft: a full store says why nothing more can be made") {
  Begins({.level = 6, .city = [](const JsonObject& city) {
            // Both ingredients are plentiful, which leaves the 200 of item 121 as the thing that
            // stops the craft.
            Add(city, 51), Give(city, 101, 20), Give(city, 102, 20), Give(city, 121, 200);
          }});
  TapsAdded();
  Sees("Got enough");
  Looks("full store");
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
  WaitsUntil("the pack has arrived", [] { return HasItem(100031) == 2; });
  CHECK(Has(AwardType::cash) == 20);

  // Noted before the time passes, so the 5 goods must come from using the item once the production
  // is over.
  const int goods = Has(AwardType::material);
  LetsPass(TimeSpan::Minutes(2));
  Taps(Named("CollectButton"));
  Taps("Use");
  Gets(AwardType::material, goods + 5);
  Waits(5);
}

TEST_CASE_FIXTURE(Shopper, "collect: a magnet also empties a factory that the game still shows at work") {
  Begins(
      {.city = [](const JsonObject& city) { Add(city, 21), Give(city, 100031, 1), Give(city, 100036, 1); }});
  int ended = 0;
  TheEvents().OnProductionEnd.Add(ProfileController::Instance, [&] { ++ended; });
  Taps(Named("CollectButton"));
  Taps(Named("Delivery/Use"));
  SeesNoWindow();
  WaitsUntil("it works", [] { return Added().IsIn(EntityStateType::Timer); });
  Taps(Named("CollectButton"));
  Waits(1);
  // Leaves four seconds on the timer, so the factory is still at work when the magnet is used. The
  // window was opened beforehand, for opening it now could use up those seconds.
  LetsPass(Added().StateAs<TimerState>()->TimeLeft() - TimeSpan::Seconds(4));
  const int goods = Has(AwardType::material);
  Taps(Named("Magnet/Use"));
  Gets(AwardType::material, goods + 5);
  CHECK(Added().IsIn(EntityStateType::Waiting));
  CHECK(ended == 1);
  Waits(5);
}

TEST_CASE_FIXTURE(Shopper, "inventory: the last drink is used, and its tile goes") {
  Begins({.energy = 200, .city = [](const JsonObject& city) {
            Give(city, 111, 1), Give(city, 112, 1), Give(city, 102, 3);
          }});
  Taps(Named("InventoryButton"));
  Sees("Rewards");
  Looks("categories");
  Taps("Energy and helpers");
  Sees("Energy drink");
  Looks("inventory");
  Taps("Use");
  SeesNo("Energy drink");
  CHECK(Reads(Named("Count")) == "1");  // of the quest passes, which have no limit
  // The drink adds its 10 even above 100, the amount to which a refill brings the pool in the
  // energy test.
  CHECK(Has(AwardType::energy) == 210);
  PressesBack();
  Sees("Specialists");
}

TEST_CASE_FIXTURE(Shopper, "energy: its counter leads to the drinks, and to a full pool for diamonds") {
  Begins({.diamonds = 20, .energy = 40, .city = [](const JsonObject& city) { Give(city, 111, 1); }});
  Taps(Named("TopPanel/Energy"));
  Waits(1);
  Looks("energy");
  Taps("Use a drink");
  Sees("Energy drink");
  PressesBack();
  Sees("Specialists");
  PressesBack();
  SeesNoWindow();
  Taps(Named("TopPanel/Energy"));
  Taps(Named("Refill/Buy"));
  Gets(AwardType::energy, 100);
  SeesNoWindow();
  CHECK(Has(AwardType::cash) < 20);
  Taps(Named("TopPanel/Energy"));
  Sees(Named("Refill/Buy/Full"));
  Waits(1);
  Looks("full");
}

TEST_CASE_FIXTURE(Shopper, "daily bonus: comes from the second start on, once a day") {
  Begins({.coins = 0, .getsDailyBonus = true});
  CHECK_FALSE(TheProfile().DailyRoll);
  Restarts();
  Sees("Daily bonus");
  Looks("daily");
  Taps("Collect");
  Gets(AwardType::money, 100);
  Restarts();
  CHECK_FALSE(TheProfile().DailyRoll);
}

TEST_CASE_FIXTURE(Shopper, "daily bonus: no day counts as received that he has missed") {
  Begins({.getsDailyBonus = true});
  // Moves on by so many days and names the day of the bonus then offered. Three days away give day
  // 1, and merely looking keeps it at 1; two collections on following days lead to 2 and 3; a gap
  // of two days starts again at 1.
  const auto comes = [this](int days, int day) {
    Restarts(TimeSpan::Days(days));
    Sees("Daily bonus");
    CHECK(TheProfile().DailyRoll->DaySessionStarted == day);
  };
  comes(3, 1);
  comes(1, 1);  // he has only looked at it
  for (const int day : {1, 2}) {
    Taps("Collect");
    Waits(3);
    comes(1, day + 1);
  }
  comes(2, 1);
}

TEST_CASE_FIXTURE(Shopper, "daily bonus: a film doubles it, and one that is broken off leaves it plain") {
  Begins({.level = 3, .coins = 0, .getsDailyBonus = true});
  Restarts();
  int bonus = 200;
  SUBCASE("watched") {}
  SUBCASE("broken off") {
    // Has to be planned before the tap that asks for the film. The plain bonus of 100 is then all
    // he gets.
    services->script->Plan("ads.show", {.reason = "ClosedEarly"});
    bonus = 100;
  }
  Taps(Named("Buttons/Double"));
  Gets(AwardType::money, bonus);
  Waits(2);
}

TEST_CASE_FIXTURE(Shopper,
                  "daily bonus: the fourth chip wins the casino, or is still to be had after a kill") {
  Begins({.city =
              [](const JsonObject& city) {
                Give(city, 10179, 1), Give(city, 10180, 1), Give(city, 10181, 1);
                const std::int64_t today = Vestra::ServerSeconds() / 86400;  // he has taken four bonuses
                // Days are whole numbers here, server seconds divided by 86400. A first day four
                // back and the last bonus taken yesterday make four, so today's is the fifth.
                city.Set("dailyBonus", JsonObject{{"firstDay", today - 4}, {"takenOn", today - 1}});
              },
          .getsDailyBonus = true});
  const auto chips = [] { return HasItem(10179) + HasItem(10180) + HasItem(10181) + HasItem(10182); };
  const auto wins = [&] {
    Taps("A chip");
    Sees("4/4");
    SeesNo("Back");
    Looks("casino");
    Taps(Named("Casino/Buttons/Receive"));
    WaitsUntil("the chips are gone", [&] { return chips() == 0; });
    Waits(3);
  };
  IsKilledThroughout(*this, wins, [&] {
    const bool hasWon = OwnCity().HaveEntityIncludingItems(502);
    // Either all has happened or nothing: building 502 is owned and no chip is left, or the three
    // chips from the start remain and the fourth is offered again. A mixture would mean a prize
    // lost or still to be won twice.
    CHECK(chips() == (hasWon ? 0 : 3));
    if (!hasWon) Sees("A chip");
  });
}

TEST_CASE_FIXTURE(Shopper, "cash conversion: is shown once") {
  Begins({.diamonds = 50,
          .city = [](const JsonObject& city) { city.Set("cash_denomination", JsonArray::Of(5, 50)); }});
  Sees("New diamonds");
  Waits(1);  // it has no backdrop that would hold a tap back while it opens
  Looks("conversion");
  Taps("OK");
  SeesNoWindow();
  // The window only informs: closing it leaves the 50 diamonds he started with.
  CHECK(Has(AwardType::cash) == 50);
  Waits(2);
  Restarts();
  CHECK_FALSE(TheWindows().IsAnyWindowInQueueOrOpen());
}

TEST_CASE_FIXTURE(Shopper, "level-up: its awards count when its window closes") {
  Begins({.coins = 0, .city = [](const JsonObject& city) {
            Add(city, 62), city["player"].AsObject().Set("experienceOnLevel", 19);
          }});
  TapsAdded();
  Sees("New in the shop");
  Waits(2);
  Looks("level");
  // Read once the level window is up, so that what the tapped building itself paid is not taken
  // for part of the 200.
  const int coins = Has(AwardType::money);
  Taps("Collect");
  Gets(AwardType::money, coins + 200);
  Waits(3);
}

TEST_CASE_FIXTURE(Shopper, "reward: pays however it is closed") {
  Begins();
  const auto paid = New<Vestra::RequestResult<Resources>>();
  const Resources awards{New<Resource>(AwardType::money, 260), New<ItemResource>(101, 3)};
  TheWindows().OpenWindowOnTop(RewardWindow::PromotionData(
      awards, {.Callback = {*paid, &Vestra::RequestResult<Resources>::OnResult}}));
  Sees("Collect");
  Waits(1);
  Looks("reward");
  // Back, not Collect, closes the window, and the callback must still arrive.
  PressesBack();
  WaitsUntil("it has paid", [&] { return paid->Done; });
}
