/*
 * Hides the unreached cells of an expedition map behind square cloud sprites and tints the
 * entities there. ShowClouds lays the first cover; after that UpdateClouds takes cells away as
 * they become known, and Dispose destroys the pictures. Two grids carry the state: cloudsMap says
 * which cells should be hidden, cloudsByPosition which cloud covers each one. FitCloud fills the
 * gap between the two, so cloudsMap has to be right before it is called.
 */
#include "city/map/expeditions/expedition_clouds_manager.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/views/entity_view.h"
#include "city/map/map.h"
#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "core/collections/sequences.h"
#include "core/constants/city_game.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/renderer.h"
#include "platform/motion/tweens/tween.h"
#include "platform/object/random.h"
#include "platform/shapes/collider.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

namespace {

constexpr std::string_view CLOUD = "Prefabs/Map/MapBackgrounds/clouds/cloud";
constexpr float scalePerCell = 0.4f;
constexpr Color silhouette(0.1f, 0.1f, 0.1f, 0.1f);

Ptr<EntityRenderer> RendererOf(const Ref<Entity>& entity) {
  if (!entity || !entity->EntityBehaviour || !entity->EntityBehaviour->EntityView) return {};
  return entity->EntityBehaviour->EntityView->Renderer;
}

// An entity without a behaviour or view is passed over. With no value in takesTaps the collider
// stays as it is; otherwise it switches at once, without waiting for the tint.
void TintSlowly(const Ref<Entity>& entity, const Color& color, std::optional<bool> takesTaps) {
  const Ptr<EntityRenderer> renderer = RendererOf(entity);
  if (!renderer) return;
  const auto tint = [renderer = &*renderer](const Color& value) { renderer->SetColor(value); };
  Animate(*renderer, renderer->Color(), color, 1, tint).OwnedBy(entity->EntityBehaviour->Object());
  if (takesTaps && renderer->Collider()) renderer->Collider()->SetEnabled(*takesTaps);
}

void ShowNearest(const ExpeditionCloudsManager::Entities& entities) {
  for (const Ref<Entity>& entity : entities) {
    // Static decor appears in full colour though it stands in the unknown; anything else becomes a
    // faint shape that takes no taps until UpdateClouds opens it.
    IsStaticDecor(*entity) ? TintSlowly(entity, Color::White, {}) : TintSlowly(entity, silhouette, false);
  }
}

Tween FadeCloud(SpriteRenderer& cloud, float from, float to, float seconds) {
  cloud.SetAlpha(from);
  return Animate(cloud, from, to, seconds, [cloud = &cloud](float alpha) { cloud->SetAlpha(alpha); });
}

}  // namespace

bool IsStaticDecor(const Entity& entity) {
  return entity.Data->DecorData && entity.Data->DecorData->IsStatic;
}

ExpeditionCloudsManager::ExpeditionCloudsManager(int mapSize, int indent)
    : indent(indent), cloudsMap(mapSize), cloudsByPosition(mapSize) {}

void ExpeditionCloudsManager::ShowClouds(CellArray<bool> clouded, const Entities& opened,
                                         const Entities& nearest, const CellList& riverTiles) {
  cloudsMap = std::move(clouded);
  // Entities are hidden before the river cells leave cloudsMap, so one standing on such a cell is
  // hidden as well.
  cloudsMap.ForEachSet([&](Vector2i cell, bool) {
    const Ref<Entity> entity = TheMap().Grid->GetEntityByPositionInfo(cell);
    const Ptr<EntityRenderer> renderer = RendererOf(entity);
    if (renderer && !Vestra::Contains(opened, entity) && !Vestra::Contains(nearest, entity))
      renderer->SetColor(Color::Clear);
  });
  ShowNearest(nearest);
  for (const Vector2i cell : riverTiles) cloudsMap.Set(cell, false);
  cloudsMap.ForEachSet([&](Vector2i cell, bool) { FitCloud(cell, RandomInt(2, 5)); });
}

void ExpeditionCloudsManager::UpdateClouds(const Entities& newOpened, const Entities& nearest,
                                           const CellList& newOpenedTiles) {
  for (const Ref<Entity>& entity : newOpened) TintSlowly(entity, Color::White, true);
  ShowNearest(nearest);
  RemoveClouds(newOpenedTiles);
}

void ExpeditionCloudsManager::Dispose() {
  cloudsByPosition.ForEachSet([](Vector2i, const Ptr<Cloud>& cloud) {
    // A cloud of size 3 is stored under nine cells and met nine times here; emptying picture at
    // the first makes sure that it is destroyed once.
    if (const auto picture = std::exchange(cloud->picture, nullptr)) picture->Object().Destroy();
  });
}

Ptr<ExpeditionCloudsManager::Cloud> ExpeditionCloudsManager::FitCloud(Vector2i corner, int largestSize) {
  const auto square = [&](int size) {
    return Vestra::IntRect{corner.x, corner.y, corner.x + size - 1, corner.y + size - 1};
  };
  const auto needsCloud = [&](Vector2i cell) { return cloudsMap[cell] && !cloudsByPosition[cell]; };
  // Shrinks until no cell of the square is known or already covered. If only a 2 by 2 block is
  // free, a limit of 5 fails at 5, 4 and 3 and stops at 2; zero means that the corner itself needs
  // no cloud.
  int size = largestSize;
  while (size > 0 && !AllCells(square(size), needsCloud)) --size;
  if (size == 0) return {};

  const Vector2i tile = Map::VisualToLogic(corner, indent);
  SceneObject& object = ResourcesManagerExt::InstantiatePrefab(
      *ResourcesManager::Instance, Format("{}{}", CLOUD, RandomInt(1, 4)), TheMap().Roads.Get());
  object.SetPosition(MapUtils::MakePixelsFromIsometric(tile) -
                     Vector3(0, MapUtils::TileHalfSizeY * float(size), 0));
  object.SetLocalScale({scalePerCell * float(size), scalePerCell * float(size), 1});
  const auto cloud = New<Cloud>();
  cloud->picture = object.Find<SpriteRenderer>();
  cloud->cells = square(size);
  // Sorted by a tile near the middle: whole-number division moves it by 2 for size 5, by 1 for
  // size 4 and by 0 for size 2.
  cloud->picture->SetSortingOrder(
      MapSortingData::GetSimpleSortingOrder((tile + Vector2i::one * ((size - 1) / 2)).ToVector2()) + 2);
  cloud->picture->SetSortingLayer(
      Consts::GetSortingLayerName(MapSortingData::GetOrder(tile, TheMap().CurrentLocation->Id)));
  cloudsByPosition.Fill(cloud->cells, cloud);
  return cloud;
}

// A cloud goes as a whole; new ones fade in over those of its cells that are still unknown.
void ExpeditionCloudsManager::RemoveClouds(const CellList& tiles) {
  // All tiles leave cloudsMap before anything is refitted, or a new cloud could cover one that
  // comes later in the list.
  std::vector<Vestra::IntRect> freed;
  for (const Vector2i cell : tiles) {
    cloudsMap.Set(cell, false);
    const Ptr<Cloud> cloud = cloudsByPosition[cell];
    if (!cloud) continue;
    // Clearing its cells together lets a later tile under the same cloud find none, so it fades
    // and is freed once.
    cloudsByPosition.Fill(cloud->cells, nullptr);
    freed.push_back(cloud->cells);
    SpriteRenderer& picture = *cloud->picture;
    FadeCloud(picture, picture.GetColor().a, 0, 1.5f).OnCompleted(picture, [picture = &picture] {
      picture->Object().Destroy();
    });
  }
  for (const Vestra::IntRect& cells : freed) {
    ForEachCell(cells, [&](Vector2i cell) {
      if (const Ptr<Cloud> cloud = FitCloud(cell, 5)) FadeCloud(*cloud->picture, 0, 1, 1);
    });
  }
}

}  // namespace Ostrel
