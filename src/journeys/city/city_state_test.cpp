/*
 * Checks that a small town's figures follow what is done to it and, in all but the last test, that
 * they survive a restart. SmallTown writes the buildings into the starting profile; the test then
 * changes them through OwnCity, the place manager or the currencies, and reads people, land and
 * balances again. Checks after a restart ask the global accessors afresh instead of holding on to
 * objects from before it.
 */
#include "city/config/entities/entity_data.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/population.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/profile_controller.h"
#include "journeys/player.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

constexpr int kCottage = 11, kVilla = 15, kPlayground = 61;  // 5 people; 16, from level 5; room for 20

void SmallTown(const JsonObject& profile) {
  // One cottage stands, one is stored, the villa is unfinished and the playground is ready. The
  // stored cottage is also under readyBuildings, yet its 5 people must not count. The highest
  // sceneId is 40, so the next one given out has to be 41.
  const JsonObject town = JsonObject::Parse(R"({
    "entities": [
      {"entityId": 11, "sceneId": 1, "x": 122, "y": 110, "dir": "se", "location": "def", "stored": false},
      {"entityId": 11, "sceneId": 2, "x": 124, "y": 110, "dir": "se", "location": "def", "stored": true},
      {"entityId": 15, "sceneId": 3, "x": 126, "y": 110, "dir": "se", "location": "def", "stored": false},
      {"entityId": 61, "sceneId": 40, "x": 123, "y": 115, "dir": "se", "location": "def", "stored": false}],
    "readyBuildings": {"1": {"sceneId": 1}, "2": {"sceneId": 2}, "40": {"sceneId": 40}},
    "notReadyBuildings": {"3": {"sceneId": 3, "currentBuildStep": 99}},
    "productions": []})");
  for (const auto& [key, value] : town) profile.Set(key, value);
}

struct Mayor : Player {
  static int Balance(AwardType type) { return TheProfile().GetCurrencyCount(type); }
};

}  // namespace

TEST_CASE_FIXTURE(Mayor, "city: people and their room follow the buildings, also over a restart") {
  Begins({.city = SmallTown});
  const auto numbers = [] {
    const Population& people = *TheProfile().Population;
    return std::vector{people.Current(), people.CurrentAndUnfinished(), people.Max()};
  };
  const int room = TheProfile().Population->Max();
  // The standing cottage gives 5 people, and the unfinished villa adds 16 to make 21. The room is
  // only remembered here, for the checks below subtract the playground's 20 from it.
  CHECK(numbers() == std::vector{5, 21, room});
  CHECK(TheProfile().SceneIDGenerator->GetNew() == 41);
  CHECK(OwnCity().GetEntityCount(ShopPage::houses) == 3);
  CHECK(OwnCity().GetEntityCount(ShopPage::houses, true) == 2);
  CHECK(OwnCity().CountEntitiesAtWarehouse(kCottage) == 1);
  // The profile asks for build step 99 and the villa reports 2, so the saved number is not taken
  // as it stands.
  CHECK(OwnCity().GetEntityByEntityId(kVilla)->As<BuildingEntity>()->CurrentBuildStepNumber() == 2);

  for (const int id : {kCottage, kPlayground}) {
    TheMap().EntityPlaceManager->PutEntityToWarehouse(*OwnCity().GetEntityByEntityId(id), false, true);
  }
  CHECK(numbers() == std::vector{0, 16, room - 20});
  Waits(1);
  Restarts();
  CHECK(numbers() == std::vector{0, 16, room - 20});
}

TEST_CASE_FIXTURE(Mayor, "city: a house that is upgraded counts as its new form at once") {
  Begins({.level = 10, .coins = 100'000, .city = SmallTown});
  const auto numbers = [] {
    return std::pair(TheProfile().Population->Current(), TheProfile().Population->CurrentAndUnfinished());
  };
  const auto before = numbers();
  OwnCity().UpgradeEntity(OwnCity().GetEntityByEntityId(kCottage)->SceneId);
  const auto after = numbers();
  CHECK(after != before);
  Waits(1);
  Restarts();
  CHECK(numbers() == after);
}

TEST_CASE_FIXTURE(Mayor, "city: a house that is upgraded in the warehouse stays there") {
  Begins({.level = 10, .city = SmallTown});
  const auto isShown = [](int entityId) {
    return static_cast<bool>(OwnCity().GetEntityByEntityId(entityId)->EntityBehaviour);
  };
  const Ptr<Entity> stored = OwnCity().GetEntityByEntityId(kCottage);
  TheMap().EntityPlaceManager->PutEntityToWarehouse(*stored, false, true);
  OwnCity().UpgradeEntity(stored->SceneId);
  // The upgrade keeps the scene id but changes the entity id, so the house is found by the first
  // to learn the second. The town's other stored cottage keeps its old entity id, which is why the
  // count below is exactly 1.
  const int upgraded = OwnCity().Entities.TryGetEntityBySceneId(stored->SceneId)->Id();
  CHECK(OwnCity().CountEntitiesAtWarehouse(upgraded) == 1);
  CHECK_FALSE(isShown(upgraded));
  Waits(1);
  Restarts();
  CHECK_FALSE(isShown(upgraded));
}

TEST_CASE_FIXTURE(Mayor, "city: a house is unlocked by its level, or before that for diamonds") {
  Begins({.diamonds = 50, .city = SmallTown});
  std::vector<int> unlocked;
  const Ptr<Tie> watch = OwnCity().OnEntityUnlocked.Add(OwnCity(), [&](int id) { unlocked.push_back(id); });
  const auto buyUnlock = [] {
    OwnCity().TryToUnlockEntityByCash(kVilla, {}, PaymentPurpose::Shop, PayConfirmType::IgnoreConfirm);
  };
  CHECK_FALSE(OwnCity().IsEntityUnlocked(kVilla));
  buyUnlock();
  Waits(1);
  // The second purchase must neither raise the event nor take diamonds again: one unlock costs 9,
  // and 50 - 9 leaves the 41 checked at the end.
  buyUnlock();
  Waits(1);
  CHECK(unlocked == std::vector{kVilla});
  watch->Cut();

  Restarts();
  CHECK(OwnCity().IsEntityUnlocked(kVilla));
  // A playground stands in the town, but owning one does not unlock its kind.
  CHECK_FALSE(OwnCity().IsEntityUnlocked(kPlayground));
  CHECK(Balance(AwardType::cash) == 41);
}

TEST_CASE_FIXTURE(Mayor, "city: each piece of land costs more, and stays paid for") {
  Begins({.coins = 1000, .city = SmallTown});
  const auto land = [] { return TheProfile().ExpansionsManager; };
  std::vector<int> bought;
  for (const ExpansionData& piece : land()->GetExpansions("def")) {
    if (!land()->CanUnlock(piece.Id)) continue;
    // The price is asked for inside the loop because it rises with each piece bought; the two
    // pieces cost 1000 - 700 = 300 together.
    const auto price = New<Resource>(AwardType::money, land()->GetExpansionCostData(piece.Id)->Money);
    TheCurrencies().TryToBuyExpansion(piece.Id, price, PayConfirmType::IgnoreConfirm);
    Waits(1);
    bought.push_back(piece.Id);
  }
  CHECK(bought.size() == 2);  // the third needs level 2
  Restarts();
  CHECK(land()->UnlockedExpansions == bought);
  CHECK(Balance(AwardType::money) == 700);
}

TEST_CASE_FIXTURE(Mayor, "city: rent that is ripe when its house is upgraded is not lost") {
  Begins({.level = 10, .coins = 100, .city = SmallTown});
  const Ptr<Entity> cottage = OwnCity().GetEntityByEntityId(kCottage);
  // REQUIRE ends the test here if no rent is waiting, since the upgrade would then prove nothing.
  REQUIRE(cottage->IsIn(EntityStateType::Loot));
  OwnCity().UpgradeEntity(cottage->SceneId);
  WaitsUntil("the rent has come", [] { return Balance(AwardType::money) > 100; });
}
