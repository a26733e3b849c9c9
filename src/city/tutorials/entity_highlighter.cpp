/*
 * Draws coloured meshes on the map: a glow along the rear edges of an entity's footprint, and a
 * pulsing diamond on chosen cells. Both take their corners from CalcPos, build through AddMesh and
 * are brought to life by animations that rewrite the vertex colours. Each class keeps one holder
 * object, destroyed before the next is made, and the meshes hang under it. The highlighter also
 * records the canvas rectangle of its glow, which stays empty when nothing is highlighted.
 */
#include "city/tutorials/entity_highlighter.h"

#include <algorithm>
#include <cmath>

#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/views/entity_view.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "core/constants/city_game.h"
#include "platform/draw/world/mesh.h"
#include "platform/draw/world/renderer.h"
#include "platform/motion/tweens/tween.h"

namespace Ostrel {

using namespace platform;

namespace {

MeshRenderer& AddMesh(SceneObject& holder, const std::vector<Vector3>& corners,
                      const std::vector<int>& triangles, SortingLayers layer, int order) {
  const auto mesh = New<Mesh>();
  mesh->vertices = corners;
  mesh->texturePlaces.assign(corners.size(), {});
  // The mesh starts out transparent and shows nothing until an animation writes its colours.
  mesh->colors.assign(corners.size(), Color::Clear);
  mesh->triangles = triangles;
  mesh->RecalculateBounds();
  SceneObject& shown = SceneObject::Make("Mesh", &holder);
  shown.Add<MeshFilter>().SetSharedMesh(mesh);
  MeshRenderer& renderer = shown.Add<MeshRenderer>();
  renderer.SetSortingLayer(Consts::GetSortingLayerName(layer));
  renderer.SetSortingOrder(order);
  return renderer;
}

// Relies on the MeshFilter that AddMesh puts on the same object as the renderer.
Ptr<Mesh> MeshOf(const MeshRenderer& quad) { return quad.Object().Find<MeshFilter>()->SharedMesh(); }

// It glows at the corner behind the building, and fades out in a quarter of a circle: up, and along its wall.
Rect AddGlow(SceneObject& holder, const Vector3& corner, const Vector3& towards, float height,
             const EntityView& view) {
  constexpr float overhang = 1.25f, fadeSeconds = 1 / 0.6f;
  constexpr int steps = 12;
  const Vector3 along = (towards - corner) * overhang, up{0, height, 0};
  std::vector<Vector3> corners{corner};
  std::vector<int> triangles;
  for (int step = 0; step <= steps; ++step) {
    // Thirteen points run from the stretched wall direction at angle 0 to straight up at a quarter
    // turn.
    const float angle = kPi / 2 * step / steps;
    corners.push_back(corner + along * std::cos(angle) + up * std::sin(angle));
    // Corner 0 is the centre of the fan, so the point of a step has index step + 1. Step 1 gives
    // the triangle 0, 2, 1.
    if (step > 0) triangles.insert(triangles.end(), {0, step + 1, step});
  }
  // One order below the view, so that the glow lies behind the building's picture.
  MeshRenderer& glow = AddMesh(holder, corners, triangles, view.SortingLayerName(), view.SortingOrder() - 1);
  Animate(glow, 0.0f, 0.8f, fadeSeconds, [mesh = MeshOf(glow)](float alpha) {
    // The rim keeps zero alpha and just the centre brightens, to 0.8 in about 1.7 seconds;
    // blending between the vertices makes the fade.
    std::ranges::fill(mesh->colors, Color{1, 0.88f, 0.48f, 0});
    mesh->colors.front().a = alpha;
  });
  return glow.Bounds();
}

}  // namespace

std::array<Vector3, 4> EntityHighlighter::CalcPos(Vestra::Vector2i cellSize) {
  // Integer division puts the spare cell of an odd size in front: size 3 spans -1 to 2, size 2
  // spans -1 to 1.
  const int backX = -(cellSize.x / 2), backY = -(cellSize.y / 2);
  const int frontX = cellSize.x + backX, frontY = cellSize.y + backY;
  const auto at = [](int x, int y) { return MapUtils::MakePixelsFromIsometric({x, y}); };
  return {at(backX, backY), at(backX, frontY), at(frontX, backY), at(frontX, frontY)};
}

void EntityHighlighter::SetHighlightIfNeeded(const Entity& entity) {
  // Done before the early returns, so an entity that is skipped leaves IsValid false.
  RemoveHighlight();
  if (!entity.EntityBehaviour) return;
  const EntityView& view = *entity.EntityBehaviour->EntityView;
  const MinMax picture = view.CullingBounds();
  const Vestra::Vector2i size = entity.IsometricData->Size();
  const Vestra::Vector2i covered =
      MapUtils::MakeIsometricSizeFromPixels((picture.max - picture.min).ToVector2());
  // Both directions must exceed the limit: for a footprint of 2 by 2, a picture covering 7 by 7 is
  // skipped, but one of 7 by 6 is not.
  if (covered.x > 3 * size.x && covered.y > 3 * size.y) return;

  const auto* moving = dynamic_cast<const IMovingView*>(&view);
  // A moving view lends its own transform as parent, so the glow travels with it.
  const Ref<SceneObject> carrier = moving ? moving->MovingTransform() : Ref<SceneObject>();
  highlighterHolder =
      SceneObject::Make("borderHolde", carrier ? &*carrier : &entity.EntityBehaviour->Object());

  const auto onCanvas = [](Vector2 world) { return MapUtils::MakeCanvasRectTransformFromWorld(world).XY(); };
  const auto [top, left, right, bottom] = CalcPos(size);
  const float pictureHeight = onCanvas(picture.max.ToVector2()).y - onCanvas(picture.min.ToVector2()).y;
  // The footprint's depth is taken off the picture's height first. A picture of 200 over a depth
  // of 80 at zoom 1 gives 120 * 0.75 + 93 = 183.
  const float height = (pictureHeight - (top.y - bottom.y)) * 0.75f + TheCamera().GetCurrentZoom() * 93;
  const Rect rightLine = AddGlow(*highlighterHolder, top, right, height, view);
  const Rect leftLine = AddGlow(*highlighterHolder, top, left, height, view);
  // Both glows start at the top corner, so the left one supplies the left edge and the right one
  // the right edge.
  const Vector2 min = onCanvas({leftLine.x, rightLine.y}),
                max = onCanvas({rightLine.Right(), leftLine.Top()});
  ScreenRect = {min.x, min.y, max.x - min.x, max.y - min.y};
}

void EntityHighlighter::RemoveHighlight() {
  if (const auto holder = std::exchange(highlighterHolder, {})) holder->Destroy();
  ScreenRect = {};
}

void PlaceForEntityShow::SetTo(Vestra::Vector2i center, Vestra::Vector2i size) {
  Deactivate();
  borderHolder = SceneObject::Make("placeMeshHolder", &*TheMap().Buildings);
  // The corners are relative to the centre, so the holder has to carry the position.
  borderHolder->SetPosition(MapUtils::MakePixelsFromIsometric(center));
  const auto corners = EntityHighlighter::CalcPos(size);
  // Two triangles share the diagonal from top (0) to bottom (3).
  MeshRenderer& diamond = AddMesh(*borderHolder, {corners.begin(), corners.end()}, {0, 3, 1, 0, 2, 3},
                                  MapSortingData::GetOrder(center, TheMap().CurrentLocation->Id),
                                  MapSortingData::GetSortingOrder(center, size, Direction::se));
  // Half a sine wave takes alpha from 0.1 to 0.4 and back in about a second. It ends where it
  // began, so the endless repeat shows no jump.
  Animate(diamond, 0.0f, kPi, kPi / 3,
          [mesh = MeshOf(diamond)](float phase) {
            std::ranges::fill(mesh->colors, Color{1, 1, 1, std::sin(phase) * 0.3f + 0.1f});
          })
      .Eased(Ease::Linear)
      .Repeated(kEndless);
}

void PlaceForEntityShow::Deactivate() {
  // Emptying the reference makes a second call harmless.
  if (const auto holder = std::exchange(borderHolder, {})) holder->Destroy();
}

}  // namespace Ostrel
