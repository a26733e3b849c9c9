#include "city/map/grid/grid_renderer.h"

#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "city/map/subscriptions.h"
#include "core/graphics/materials.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(GridRenderer) { BASE(Component); }

void GridRenderer::OnWake() {
  meshFilter = Object().Find<MeshFilter>();
  MeshRenderer& meshRenderer = *Object().Find<MeshRenderer>();
  meshRenderer.SetSortingLayer(NameOf(SortingLayers::Background));
  meshRenderer.SetSortingOrder(5);
}

void GridRenderer::Activate(Ref<Entity> leftOpen) {
  if (activated) return;
  activated = New<Subscriptions>();
  entity = leftOpen;
  UpdateMesh();
  const auto update = [self = Ref(*this)] { self->UpdateMesh(); };
  CameraBehaviour& camera = TheCamera();
  camera.OnZoomChanged.Add(activated, update);
  camera.OnPositionChanged.Add(activated, update);
  if (!entity) return;
  EntityIsometricData& place = *entity->IsometricData;
  place.OnPositionChanged.Add(activated, update);
  place.OnDirectionChanged.Add(activated, update);
  place.OnMoveActionFinish.Add(activated, [self = Ref(*this)](bool, MoveEntityAction finished) {
    if (finished != MoveEntityAction::ContinuousPlacingCore) self->Deactivate();
  });
}

void GridRenderer::Deactivate() {
  if (!activated || MapInput().InputMode() == InputMode::Building) return;
  std::exchange(activated, nullptr)->Untie();
  meshFilter->SetSharedMesh(nullptr);
}

void GridRenderer::UpdateMesh() {
  const Camera& camera = TheCamera().Camera();
  if (!entity) return meshFilter->SetSharedMesh(Utils::MakeFullScreenMesh(camera));
  const Rect view = camera.VisibleWorld();
  const Vestra::IntRect hole = entity->IsometricData->Footprint();
  const auto corner = [](int x, int y) { return MapUtils::MakePixelsFromIsometric({x, y}); };
  const auto mesh = New<Mesh>();
  mesh->vertices = {view.At({0, 0}),
                    view.At({0, 1}),
                    view.At({1, 0}),
                    view.At({1, 1}),
                    corner(hole.xmin, hole.ymin),
                    corner(hole.xmin, hole.ymax + 1),
                    corner(hole.xmax + 1, hole.ymin),
                    corner(hole.xmax + 1, hole.ymax + 1)};
  mesh->triangles = {1, 4, 3, 3, 4, 6, 3, 6, 2, 6, 7, 2, 2, 7, 0, 7, 5, 0, 0, 5, 1, 5, 4, 1};
  mesh->RecalculateBounds();
  meshFilter->SetSharedMesh(mesh);
}

}  // namespace Ostrel
