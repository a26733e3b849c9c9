/*
 * Three kinds of entities replace parts of the common placing: one rounds the cell it is given,
 * one accepts cells near a fixed spot of one location, and one takes its cell from a view that
 * walks. The common code still drives them and calls these overrides.
 */
#include "city/entities/placing/isometric_data_kinds.h"

#include <algorithm>
#include <cstdlib>

#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/surroundings.h"
#include "city/entities/views/entity_view.h"
#include "city/map/grid/grid.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;
using Vestra::Vector2i;

void RoadIsometricData::SetPosition(Vector2i value) {
  // Setting the lowest bit raises an even coordinate by one and leaves an odd one: {4, 7} becomes
  // {5, 7}.
  if (value != m_position) EntityIsometricData::SetPosition({value.x | 1, value.y | 1});
}

namespace {

struct SpecialZone {
  int entityId;
  std::string_view loc;
  Vector2i bPos;  // its middle
  // How far the middle may be off in x and in y: 0 allows the exact cell, 1 a square of nine
  // cells.
  int rad;
};

constexpr SpecialZone specialList[] = {{EntityID::HAWAIIN_RESTAURANT, "def", {60, 122}, 1},
                                       {EntityID::SURF_STATION, "def", {78, 122}, 1},
                                       {EntityID::OLYMPIC_VILLAGE, "winter", {64, 5}, 0},
                                       {EntityID::OSTREL_WORD, "def", {-12, 67}, 2}};

const SpecialZone* SpecialZoneOf(int entityId) {
  // Gives the end of the list, not null, for an unknown id. CanBePlaced and MoveToTarget read the
  // result unchecked, so they need an entity for which IsSpecial is true.
  return std::ranges::find(specialList, entityId, &SpecialZone::entityId);
}

}  // namespace

bool SpecZoneIsometricData::IsSpecial(int id) { return SpecialZoneOf(id) != std::end(specialList); }

bool SpecZoneIsometricData::CanBePlaced() const {
  const SpecialZone& zone = *SpecialZoneOf(entity->Id());
  // With bPos {60, 122} and rad 1, {61, 121} is near enough and {62, 122} is not.
  const Vector2i offset = m_position - zone.bPos;
  if (entity->Location != zone.loc || std::max(std::abs(offset.x), std::abs(offset.y)) > zone.rad)
    return false;
  return TheMap().Grid->GetIntersectedEntities(*entity).empty();
}

void SpecZoneIsometricData::MoveToTarget() { MoveWithCam(SpecialZoneOf(entity->Id())->bPos, true); }

// When all is done for it, the monster leaves.
void GodzillaIsometricData::OnMade() {
  EntityIsometricData::OnMade();
  auto* const building = entity->As<BuildingEntity>();
  if (!building) return;
  building->OnBuildStepFinished.Add(this, [building] {
    if (building->IsBuildingFinished()) building->DestroyView();
  });
}

Vector2i GodzillaIsometricData::Position() const {
  constexpr Vector2i lair{55, 6};
  const auto* const walker = entity->EntityBehaviour
                                 ? dynamic_cast<IMovingView*>(entity->EntityBehaviour->EntityView.Get())
                                 : nullptr;
  if (!walker) return lair;
  // Stored as well, since the common code also reads m_position directly.
  return m_position = walker->Position();
}

void GodzillaIsometricData::SetPixelsPosition() {
  if (entity->EntityBehaviour) entity->EntityBehaviour->Object().SetLocalPosition({});
}

}  // namespace Ostrel
