/*
 * Builds the object that stands for an entity in the alpha mode: a mesh, its outline and a stamp
 * in the middle. Create loads the template, ties it to the entity and redraws it whenever the
 * neighbours change. From then on, enabling or disabling the object hides or shows the entity's
 * own picture.
 */
#include "city/map/edit_mode/placement_view_model.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/views/entity_view.h"
#include "city/map/edit_mode/entity_edit_mode_controller.h"
#include "city/map/map_utils.h"
#include "core/resources/resources_manager.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

DESCRIBE(StampViewModel) {
  BASE(Component);
  FIELDS(SpriteProtoHouse, SpriteProtoFence, SpriteProtoFlower);
}
DESCRIBE(PlacementViewModel) {
  BASE(Component);
  FIELDS(border, stamp);
}

void StampViewModel::Init(const Entity& entity) {
  const Vector2i size = entity.IsometricData->Size();
  Object().SetLocalScale({GetScale(entity), GetScale(entity), 1});
  // Moves the stamp to the middle of the footprint, which lies half a tile off for an odd size. A
  // size of 3 by 2 gives (.5, 0).
  Object().SetLocalPosition(
      MapUtils::MakePixelsFromFloatIsometric(Vector2i(size.x % 2, size.y % 2).ToVector2() / 2));
  Object().Find<SpriteRenderer>()->SetSprite(GetSpriteProto(entity));
}

float StampViewModel::GetScale(const Entity& entity) {
  const Vector2i size = entity.IsometricData->Size();
  const int shorterSide = std::min(size.x, size.y);
  // The shorter side decides, so that the stamp fits a long footprint: 2 by 4 gives .75, and from
  // 3 tiles on the stamp keeps its full size.
  return shorterSide == 1 ? .5f : shorterSide == 2 ? .75f : 1;
}

const Ptr<Sprite>& StampViewModel::GetSpriteProto(const Entity& entity) const {
  if (entity.Data->Type == EntityType::Building) return SpriteProtoHouse;
  const bool isFence = entity.Data->MapData.SmartConnectionId == EntityMapData::SmartConnectionType::Fence;
  // Whatever is neither a building nor a fence gets the flower.
  return isFence ? SpriteProtoFence : SpriteProtoFlower;
}

PlacementViewModel& PlacementViewModel::Create(Entity& entity, SceneObject& parent) {
  const auto original =
      ResourcesManager::Instance->LoadAsset<Template>("Prefabs/Map/Schematic/Placement", true);
  PlacementViewModel& placement = *Instantiate(*original, &parent).Find<PlacementViewModel>();
  // Must be set before Redraw, which reads the entity without a test.
  placement.entity = entity;
  placement.Object().SetLocalPosition(MapUtils::MakePixelsFromIsometric(entity.IsometricData->Position()));
  placement.stamp->Init(entity);
  placement.Redraw();
  // Under an active parent OnEnable may already have run inside Instantiate, when the entity was
  // still empty and nothing could be hidden. This call makes up for it.
  placement.Enable(placement.IsActive());
  entity.NeighbourChangedObservable().Subscribe(placement, &PlacementViewModel::Redraw);
  return placement;
}

// Its picture may have gone before it.
void PlacementViewModel::Enable(bool enable) {
  if (!entity || !entity->EntityBehaviour || !entity->EntityBehaviour->EntityView) return;
  entity->EntityBehaviour->EntityView->ApplyEditMode(EditMode::HIDE_ALL, enable);
}

// Replaces the mesh and all lines, as one new neighbour can change how many lines there are. The
// position is not touched.
void PlacementViewModel::Redraw() {
  const Vector2i size = entity->IsometricData->Size();
  const PlacementData neighbours = EntityEditModeController::GetPlacementData(*entity);
  Object().Find<MeshFilter>()->SetSharedMesh(EntityPlacementUtil::CreatePlacementMesh(size, neighbours));
  for (const Ref<SceneObject>& line : std::exchange(lines_, {})) line->Destroy();
  for (const auto& points : EntityPlacementUtil::CreateOutline(size, neighbours)) {
    // Separate lines need an object each, because a renderer joins all its points into one.
    SceneObject& line = *lines_.emplace_back(Instantiate(*border, &Object()));
    for (const Vector3& point : points) line.Find<LineRenderer>()->AddPoint(point);
  }
}

}  // namespace Ostrel
