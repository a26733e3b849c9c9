/*
 * Turns the rows of the production table into Production objects and keeps them by the entity that
 * makes them. DbInitialized fills the map that GetProductions reads, and the constructors convert
 * raw resources and seconds. Loot is filtered by time in OfferedNow during construction, not when
 * it is read, so an offer that begins or ends later changes nothing in an existing Production.
 */
#include "city/config/goods/production.h"

#include <algorithm>
#include <cmath>

#include "core/behaviours/game_load.h"

namespace Ostrel {

using namespace platform;
using Vestra::GameLoad;
using Vestra::TheTime;

namespace {

// What has its time keeps to it as long as the tables last. Tools have no server's time, and see everything.
std::vector<Loot> OfferedNow(const std::vector<ConfigsLib::DbResource>& rows) {
  std::vector<Loot> drops = Loot::CreateAll(rows);
  if (!GameLoad::Instance || !GameLoad::Instance->TimeManager) return drops;
  const DateTime now = TheTime().ServerNowUtc();
  std::erase_if(drops, [&](const Loot& drop) { return !drop.IsOffered(now); });
  return drops;
}

}  // namespace

Production::Production(const ConfigsLib::DbProduction& row)
    : Id(row.Id),
      Incoming(Resource::CreateAll(Given(row.IncomingResources, "incoming"))),
      Outcoming(OfferedNow(Given(row.OutcomingResources, "outcoming"))),
      Time(TimeSpan::Seconds(row.Time)),
      Level(row.Level),
      ProgressFrames(row.ProgressFrames),
      GrowAnimation(row.GrowAnimation),
      Icon(row.Icon),
      LocKey(row.LocKey),
      Animation(row.Animation) {}

Production::Production(int id, const std::vector<ConfigsLib::DbResource>& outcoming, int seconds)
    : Id(id), Outcoming(OfferedNow(outcoming)), Time(TimeSpan::Seconds(seconds)) {}

int Production::GetBuildingIdFromProductionId(int id) {
  // 1203 / 100 is 12.03 as a float and floors to 12. For negative ids floor goes down: -1 gives
  // -1, where whole division would give 0.
  return static_cast<int>(std::floor(static_cast<float>(id) / 100));
}

Productions ProductionsDB::GetProductions(int entityId) const {
  return FindOrEmpty(productionsByEntityId, entityId);
}

void ProductionsDB::DbInitialized(bool) {
  productionsByEntityId.clear();
  for (const ConfigsLib::DbProductionItem& row : Db) {
    // This test must come before the [] below, which creates the entry it looks for.
    if (productionsByEntityId.contains(row.Id)) {
      Raise("Production with entityId = {} already exists.", row.Id);
    }
    Productions& productions = productionsByEntityId[row.Id];
    for (const auto& production : Given(row.Productions, "productions"))
      productions.Add(production.Id, New<Production>(production));
  }
}

}  // namespace Ostrel
