/*
 * Populates the shown location with walkers and cars. A census of its houses and roads sets
 * maxUnits; a change of location fills part of that at once, and a timer then adds units one by
 * one. AddUnit serves missing special units first and ordinary ones only below the limit. The list
 * of units is shared by all of this: CreateUnit appends to it, and a unit's OnDestroyed takes it
 * out again. The zombies and the monster's logic are started and stopped here too.
 */
#include "city/map/units/units_manager.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/streets/path_map.h"
#include "city/map/units/ai/car_ai.h"
#include "city/map/units/ai/pedestrian_ai.h"
#include "city/map/units/unit_behaviour_base.h"
#include "city/map/units/unit_factory.h"
#include "city/map/units/vodiraze_logic.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "core/collections/sequences.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;

namespace {

// The first three come twice as often.
constexpr std::string_view kUnitsPath[] = {"girl_001",     "boy_002",      "roller_003",   "cyclist_004",
                                           "girl_001",     "boy_002",      "roller_003",   "character_10",
                                           "character_11", "character_12", "character_13", "character_14",
                                           "character_15", "character_16", "character_17", "character_18",
                                           "character_19", "character_20", "character_21"};
constexpr std::string_view kCarsPath[] = {"car_1", "car_2", "car_3", "car_4"};

constexpr int kBaseUnits = 50, kBasePopulation = 50;  // of a place without houses
constexpr double kShareAtLoad = .7;

constexpr std::string_view kZombie = "boy_002";
constexpr TimeSpan kZombiePeriod = TimeSpan::Seconds(.1);

// A house still being built or put into storage doesn't count, nor do its inhabitants.
bool IsInhabitedHouse(const Entity& entity) {
  const auto* const building = entity.As<BuildingEntity>();
  const std::optional<EntityShopData>& shop = entity.Data->ShopData;
  return building && shop && shop->ShopPage == ShopPage::houses && building->IsBuildingFinished() &&
         !entity.Stored();
}

UnitsManager::Census TakeCensus() {
  UnitsManager::Census census;
  for (const Ptr<Entity>& entity : CityOf(TheMap().IsFriend).EntitiesOnCurLoc()) {
    const EntityData& data = *entity->Data;
    if (IsInhabitedHouse(*entity)) {
      ++census.houses;
      census.inhabitants += data.BuildingData->PopulationIncrease.value_or(0);
    } else if (data.DecorData && data.DecorData->Type == DecorType::Road) {
      // Roads count by area: a piece of 2 by 3 cells adds 6.
      census.roadCells += data.MapData.Size.x * data.MapData.Size.y;
    }
  }
  return census;
}

// Goes by the type of the AI, not by the template's name. A unit whose AI is gone counts for no
// kind, as the cast of a null pointer yields null.
template <class Kind>
float CountOfKind(const std::vector<Ref<UnitBehaviourBase>>& units) {
  return float(std::ranges::count_if(units, [](const Ref<UnitBehaviourBase>& unit) {
    return dynamic_cast<const Kind*>(unit->AI.Get()) != nullptr;
  }));
}

}  // namespace

// One for every ten cells of road, less in a small town; but every house has one, also beyond the most.
int UnitsManager::Census::MaxUnits() const {
  // With 10 houses, 150 inhabitants and 3000 road cells, the lower bound is 60, the population
  // 200, and the roads give 300 * 0.5 + 1 = 151, which is the result. With 1000 road cells they
  // give only 51, so it is 60.
  const int minUnits = kBaseUnits + houses;
  const float population = float(kBasePopulation + inhabitants);
  // Below a population of 100 the factor turns negative and the lower bound decides. Zero is
  // caught first because it would be divided by.
  const int byRoads = population == 0 ? 0 : int(float(roadCells) / 10 * (1 - 100 / population) + 1);
  return byRoads < minUnits ? minUnits : std::min(byRoads, MAX_UNITS);
}

UnitsManager::UnitsManager() {
  MapInput().OnInputModeChanged.Add(this, [this](InputMode mode) { ShowAll(mode != InputMode::Building); });
  SetActive(true);
  LocationChange();
}

void UnitsManager::LocationChange() {
  UpdateUnitsCount();
  StartLoad();
}

void UnitsManager::UpdateUnitsCount() { maxUnits = TakeCensus().MaxUnits(); }

void UnitsManager::StartLoad() {
  // The share is rounded up: a limit of 51 gives 35.7 and so 36 attempts. An attempt may add
  // nobody, for instance where there are no roads.
  for (int i = 0; i < kShareAtLoad * maxUnits; ++i) AddUnit(true);
}

void UnitsManager::Restart() {
  // Half the limit again, on top of the share at load; AddUnit still keeps ordinary units within
  // maxUnits.
  for (int i = 0; i < maxUnits / 2; ++i) AddUnit(true);
  ShowVodiraze();
}

void UnitsManager::ClearAllUnits() {
  while (!units.empty()) Despawn(*units.back());
  HideVodiraze();
}

void UnitsManager::SetAllEnabled(bool enabled) {
  for (const Ref<UnitBehaviourBase>& unit : units) unit->SetEnabled(enabled);
}

// Units are created below this one object, so switching it reaches them together.
void UnitsManager::ShowAll(bool val) { TheMap().Units->SetActive(val); }

// --- New ones

void UnitsManager::SetActive(bool enable) {
  // A null timer is what marks spawning as off. One that was cancelled but kept therefore blocks a
  // new start until SetActive(false) has cleared it.
  if (enable && !timer) ActivateTimer();
  if (!enable && timer) std::exchange(timer, nullptr)->Cancel();
}

void UnitsManager::ActivateTimer() {
  timer = TheProfile().TimerManager->MakeTimer(UNITS_SPAWN_PERIOD);
  timer->OnTimer.Add(this, &UnitsManager::OnTimer);
}

// Once, however long the device was asleep or its clock has leapt: nobody walks through an unseen town.
void UnitsManager::OnTimer() {
  timer->Restart(UNITS_SPAWN_PERIOD);
  // Houses and roads may have changed since the last tick, so the limit is taken anew before a
  // unit is added.
  UpdateUnitsCount();
  AddUnit(true);
}

void UnitsManager::AddUnit(bool initial) {
  std::string_view name = MissingSpecialUnit();
  if (name.empty() && std::ssize(units) < maxUnits) name = PickOrdinaryUnit();
  if (!name.empty()) CreateUnit(name, initial);
}

// Goes through the templates in the order of the map, so an earlier shortage is filled before a
// later one. An empty name means that none is missing.
std::string_view UnitsManager::MissingSpecialUnit() const {
  for (const auto& [name, wanted] : specialUnits) {
    if (std::ssize(UnitsNamed(name)) < wanted) return name;
  }
  return {};
}

// Each kind has its share of the limit, and needs its kind of road.
std::string_view UnitsManager::PickOrdinaryUnit() const {
  const PathMap& paths = *TheMap().PathMap;
  const float limit = float(maxUnits);
  // With a limit of 50, a car is allowed while there are fewer than 12.5, so up to 13, and a
  // pedestrian while there are fewer than 37.5, so up to 38. AddUnit's own test keeps the sum at
  // 50.
  const bool carOk = !paths.carRoads().empty() && CountOfKind<PathMapAICar>(units) < limit * CARS_RATIO;
  const bool pedestrianOk =
      !paths.pedestrianRoads().empty() && CountOfKind<PathMapAIPedestrian>(units) < limit * (1 - CARS_RATIO);

  // When both kinds are allowed, a car is chosen one time in four; when only one is, it is taken
  // without a draw. When neither is, the empty name makes AddUnit do nothing.
  if (carOk && (!pedestrianOk || RandomShare() < CARS_RATIO)) return Vestra::RandomOf(kCarsPath);
  return pedestrianOk ? Vestra::RandomOf(kUnitsPath) : std::string_view();
}

void UnitsManager::CreateUnit(std::string_view name, bool initial) {
  const Ref<UnitBehaviourBase> unit = UnitFactory::CreateUnit(name, initial);
  if (!unit) return;
  units.push_back(unit);
  unit->OnDestroyed.Add(this, &UnitsManager::OnUnitDestroyed);
}

void UnitsManager::Despawn(UnitBehaviourBase& unit) {
  unit.Despawn();
  // Taken off the list at once, so the loop in ClearAllUnits ends however late OnDestroyed is
  // raised. A second removal finds nothing.
  OnUnitDestroyed(unit);
}

void UnitsManager::OnUnitDestroyed(UnitBehaviourBase& unit) { std::erase(units, &unit); }

std::vector<Ref<UnitBehaviourBase>> UnitsManager::UnitsNamed(std::string_view name) const {
  // Works on a copy, so SetSpecialUnit can despawn the units it gets while the real list shrinks.
  std::vector<Ref<UnitBehaviourBase>> named = units;
  std::erase_if(named, [&](const Ref<UnitBehaviourBase>& unit) { return unit->Object().Name() != name; });
  return named;
}

void UnitsManager::SetSpecialUnit(const std::string& id, int min) {
  // Stored before AddUnit is called, because MissingSpecialUnit reads the wanted number from here.
  specialUnits[id] = min;
  std::vector<Ref<UnitBehaviourBase>> living = UnitsNamed(id);
  for (auto count = std::ssize(living); count < min; ++count) AddUnit(true);
  // With 5 living and a min of 2, three go. A negative min is treated as 0, so the loop never
  // takes from an empty list.
  for (; std::ssize(living) > std::max(min, 0); living.pop_back()) Despawn(*living.back());
}

void UnitsManager::StartZombieApocalypse(int remainZombieCount, bool firstPass) {
  if (remainZombieCount <= 0) return;
  if (firstPass) {
    if (timer) timer->Cancel();  // but kept: nobody else comes until the map has been left once
    ClearAllUnits();
  }
  // Goes past AddUnit, so the limit doesn't apply. A count of 3 makes one now and one after each
  // of the next two periods; the third timer finds 0 and ends the chain.
  CreateUnit(kZombie, false);
  TheProfile().TimerManager->MakeTimer(kZombiePeriod)->OnTimer.Add(this, [this, remainZombieCount] {
    StartZombieApocalypse(remainZombieCount - 1, false);
  });
}

// --- The monster

void UnitsManager::ShowVodiraze() {
  // Clears an earlier logic and its subscription first, so a repeated Restart doesn't leave two of
  // them.
  HideVodiraze();
  QuestManager& quests = TheQuests();
  if (quests.IsQuestFinished(VodirazeLogic::kQuest)) return;
  quests.OnQuestFinished.Add(this, &UnitsManager::OnQuestFinished);
  vodirazeLogic = New<VodirazeLogic>();
}

void UnitsManager::HideVodiraze() {
  // The logic and the quest subscription come and go together, so a null logic means there is
  // nothing to remove.
  if (!vodirazeLogic) return;
  TheQuests().OnQuestFinished.Remove(this, &UnitsManager::OnQuestFinished);
  std::exchange(vodirazeLogic, nullptr)->Dispose();
}

void UnitsManager::OnQuestFinished(int questId) {
  if (questId == VodirazeLogic::kQuest) HideVodiraze();
}

}  // namespace Ostrel
