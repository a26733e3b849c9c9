/*
 * Gives houses near by their rent bonus and takes a withered decoration off the map.
 * affectedEntities mirrors the lists of the houses: UpdateBonus and ClearBonus change both sides,
 * while AddToAffectedList and RemoveFromAffectedList change this one only, for a house that is
 * updating itself.
 */
#include "city/entities/decor_entity.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/surroundings.h"
#include "city/map/grid/grid.h"
#include "city/map/input/handlers/entity_input_handler.h"
#include "city/net/requests/map_requests.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

void DecorEntity::Init(const EntityOrigin& origin) {
  Entity::Init(origin);
  if (!Data->DecorData->BonusData) return;
  IsometricData->OnMoveActionFinish.Add(this, [this](bool applied) {
    if (applied) UpdateBonus();
  });
}

void DecorEntity::SetStored(bool value) {
  Entity::SetStored(value);
  if (value) ClearBonus();
}

void DecorEntity::Destroy() {
  if (Timer) Timer->Cancel();
  Entity::Destroy();
  ClearBonus();
}

Ptr<BaseInputHandler> DecorEntity::CreateInputHandler() { return New<DecorInputHandler>(*this); }

// --- The bonus

bool DecorEntity::GivesBonusTo(const SimpleEntity& house) const {
  const auto& bonus = Data->DecorData->BonusData;
  // The distance is the widest gap along either axis. A decoration on x 3 to 4 and a house on x 6
  // to 7 in the same rows give 6 - 4 = 2, so radius 2 reaches and radius 1 does not. The 1 is the
  // least distance, so a radius of 0 reaches nothing.
  const Vestra::IntRect own = IsometricData->Footprint(), its = house.IsometricData->Footprint();
  return bonus && std::max({own.xmin - its.xmax, its.xmin - own.xmax, own.ymin - its.ymax,
                            its.ymin - own.ymax, 1}) <= bonus->Radius;
}

void DecorEntity::UpdateBonus() {
  if (!Data->DecorData->BonusData) return;
  std::vector<Ref<SimpleEntity>> near;
  if (Data->DecorData->BonusData->Radius > 0) {
    for (const auto& house : TheMap().Grid->GetClosestSimpleEntities(*this)) near.push_back(*house);
  }
  // The member gets a copy of near before any house is called, and the loop runs over the old
  // list, so houses that dropped out can be told.
  for (const Ref<SimpleEntity>& house : std::exchange(affectedEntities, near)) {
    if (house && std::ranges::find(near, house) == near.end()) house->OnDecorRemoved(*this);
  }
  for (const Ref<SimpleEntity>& house : near) house->OnDecorAdded(*this);
}

void DecorEntity::ClearBonus() {
  for (const Ref<SimpleEntity>& house : std::exchange(affectedEntities, {})) {
    if (house) house->OnDecorRemoved(*this);
  }
}

void DecorEntity::AddToAffectedList(SimpleEntity& house) {
  // Taken out first, so that adding a house twice leaves one entry.
  RemoveFromAffectedList(house);
  affectedEntities.push_back(house);
}

void DecorEntity::RemoveFromAffectedList(SimpleEntity& house) { std::erase(affectedEntities, &house); }

// --- Withering

std::string DecorEntity::DieTimeVar(int sceneId) { return Format("decor_time_left_{}", sceneId); }

void DecorEntity::SetDieTime(DateTime dieTime) {
  // Otherwise the old timer would still set off Activate at the old time.
  if (Timer) Timer->Cancel();
  Timer = TheProfile().TimerManager->MakeTimer(dieTime);
  Timer->OnTimer.Add(this, &DecorEntity::Activate);
}

void DecorEntity::Activate() {
  // One that the player still holds has no time yet: it gets that when it is put down.
  if (IsometricData->Action == MoveEntityAction::FromItem) return;
  const Answered remove(this, [this] {
    CityServer().ClearVar(DieTimeVar(SceneId));
    OwnCity().DestroyEntity(*this);
  });
  // Goes as a sale: the awards from the answer are given first, while the decoration is still
  // there, and remove runs after them.
  Send(NetworkRequests::SellEntityRequest(SceneId, GivingAwards(remove)));
}

}  // namespace Ostrel
