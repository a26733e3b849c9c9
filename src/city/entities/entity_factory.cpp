/*
 * Makes entities from an origin, from the server's object or in the place of another entity; the
 * last two fill an EntityOrigin and go through the first. That one finds the config row, refuses
 * what can't work, picks the class from the row's building or decoration data and then calls Init.
 * An unknown row or a refused price gives an empty pointer and a report, while a bad direction
 * raises.
 */
#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/economy/client_vars.h"
#include "city/economy/entities/entities_dictionary.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/buildings/window_buildings.h"
#include "city/entities/decor_entity.h"
#include "city/entities/obstacle_entity.h"
#include "city/entities/placing/isometric_data_kinds.h"
#include "city/entities/surroundings.h"
#include "core/time/time_manager.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

// Some types share a class, such as Business, Yacht and BoatStation. A type without a case of its
// own becomes a plain BuildingEntity, so a new type works without a change here unless it needs
// its own class.
Ptr<Entity> NewBuilding(BuildingType type) {
  using enum BuildingType;
  switch (type) {
    case Club:
      return New<ClubEntity>();
    case Simple:
    case NewResidence:
      return New<SimpleEntity>();
    case Factory:
      return New<ProductionEntity>();
    case Business:
    case Yacht:
    case BoatStation:
      return New<BusinessEntity>();
    case Craft:
      return New<CraftEntity>();
    case FortuneWheel:
      return New<FortuneWheelEntity>();
    case Orderboard:
      return New<OrderboardEntity>();
    case SeaOrderBoard:
      return New<SeaOrderBoardEntity>();
    default:
      return New<BuildingEntity>();
  }
}

bool IsDecorOf(const EntityData& data, DecorType type) {
  return data.DecorData && data.DecorData->Type == type;
}

// Building data goes before decoration data. A row with neither becomes a DecorEntity, because
// IsDecorOf is false without DecorData. An obstacle that IsStatic is a plain Entity and so has
// none of the removal methods of ObstacleEntity.
Ptr<Entity> NewOfItsKind(const EntityData& data) {
  if (data.BuildingData) return NewBuilding(data.BuildingData->Type);
  if (!IsDecorOf(data, DecorType::Obstacle)) return New<DecorEntity>();
  if (data.DecorData->IsStatic) return New<Entity>();
  return New<ObstacleEntity>();
}

// Also true for a missing or empty price, as there is no part that could differ.
bool CostsOnlyEnergy(const EntityDecorData& obstacle) {
  return std::ranges::all_of(obstacle.DestroyPrice.value_or(Resources()),
                             [](const auto& part) { return part->Type == AwardType::expedition_energy; });
}

// The time is saved under the scene id, as a server timestamp, and is turned into the client's
// time here.
DateTime SavedDieTime(int sceneId) {
  const auto timestamp = TheClientVars().GetVar<std::int64_t>(DecorEntity::DieTimeVar(sceneId));
  return Vestra::TheTime().ServerTimestampToClientTime(timestamp);
}

// Takes a name or a number. A missing direction is none, but an unknown name or a number outside 0
// to nw raises. The check relies on nw being the greatest value of the enum.
Direction ReadDirection(const JsonObject& json) {
  const JsonValue* const value = json.Find("dir");
  if (!value) return Direction::none;
  Direction direction{};
  if (value->Kind() == JsonKind::Text) {
    if (!FromName(value->AsText(), direction)) Raise("\"{}\" is no direction", value->AsText());
    return direction;
  }
  const int number = json.GetNonNullInt("dir");
  if (number < 0 || number > static_cast<int>(Direction::nw)) Raise("{} is no direction", number);
  return static_cast<Direction>(number);
}

}  // namespace

Ptr<Entity> Entity::CreateEntity(const EntityOrigin& wanted) {
  // A copy, since Data may be filled in and Stored may be cleared below.
  EntityOrigin origin = wanted;
  if (!origin.Data) origin.Data = TheDataBase().GetEntityData(origin.EntityId);
  if (!origin.Data) {
    Vestra::Report::Error(Format("can't find entity in DB by id {}", origin.EntityId));
    return {};
  }
  const EntityData& data = *origin.Data;
  // An obstacle with energy health is paid for in portions, and PriceWithEnergy keeps the other
  // parts of the price in each portion. With 10 energy and 2 items, two portions would take the
  // items twice.
  if (origin.EnergyHealth && IsDecorOf(data, DecorType::Obstacle) && !CostsOnlyEnergy(*data.DecorData)) {
    Vestra::Report::Error(
        Format("Entity: CreateEntity: DestroyPrice for more than just expedition_energy does not currently "
               "work with energyHealth entityId: {}",
               data.Id));
    return {};
  }
  // Stored survives only for what can be moved or is special; for the rest it becomes false,
  // whatever the origin says.
  origin.Stored &= data.MapData.IsMovable || SpecZoneIsometricData::IsSpecial(data.Id);

  const Ptr<Entity> entity = NewOfItsKind(data);
  // When a friend's decoration withers is known only to that friend.
  if (IsDecorOf(data, DecorType::Hogvard) && !origin.OfFriend)
    entity->As<DecorEntity>()->SetDieTime(SavedDieTime(origin.SceneId));
  entity->Init(origin);
  return entity;
}

Ptr<Entity> Entity::CreateEntity(const JsonObject& json, bool ofFriend) {
  EntityOrigin origin;
  origin.OfFriend = ofFriend;
  origin.SceneId = json.GetNonNullInt("sceneId");
  TheProfile().SceneIDGenerator->Check(origin.SceneId);  // first: nobody takes its place when the rest is bad
  origin.EntityId = json.GetNonNullInt("entityId");
  origin.Direction = ReadDirection(json);
  origin.Position = {json.GetNonNullInt("x"), json.GetNonNullInt("y")};
  // An empty text leaves the default location in place.
  if (std::string location = json.GetText("location"); !location.empty()) origin.Location = location;
  origin.Stored = json.GetBool("stored", false);
  if (const auto adInfo = json.GetObject("adInfo")) {
    origin.EditorId = adInfo->GetInt("editorId");
    origin.EnergyHealth = adInfo->GetInt("energyHealth");
    if (const JsonValue* bonus = adInfo->Find("destroyBonus")) origin.DestroyBonus = bonus->AsArray();
  }

  const Ptr<Entity> entity = CreateEntity(origin);
  // Empty when no entity was made or it has no production queue; a slot count in the object is
  // then ignored.
  auto* const queue = entity ? entity->As<ProductionQueueEntity>() : nullptr;
  if (const auto slots = json.GetInt("productionSlotsCount"); slots && queue)
    queue->SetProductionSlotsCount(*slots);
  return entity;
}

// Keeps the place, direction, scene id and stored flag of e, while the row is looked up anew by
// entityId. Whatever else an origin holds starts from its defaults, such as EditorId and
// DestroyBonus. The scene id is already in use, so it does not go through the generator's check.
Ptr<Entity> Entity::CreateEntity(int entityId, const Entity& e) {
  return CreateEntity({.Location = e.Location,
                       .Position = e.IsometricData->Position(),
                       .Direction = e.Direction(),
                       .SceneId = e.SceneId,
                       .EntityId = entityId,
                       .Stored = e.Stored()});
}

}  // namespace Ostrel
