/*
 * Draws the footprint of an entity in one of two looks, checkered cells for placing or the board
 * shown while loading, and gives it a collider. The setters note what is wanted; Refresh derives
 * mesh, material and collider from the whole state, so the result does not depend on the order in
 * which the wishes came. The meshes are built once for each size and shared.
 */
#include "city/entities/rendering/placement_renderer.h"

#include <unordered_map>

#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/map_utils.h"
#include "core/constants/city_game.h"
#include "core/resources/resources_manager.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/draw/world/renderer.h"
#include "platform/shapes/collider.h"

namespace Ostrel {

using namespace platform;
using Vestra::IntRect;
using Vestra::Vector2i;

namespace {

constexpr std::string_view loadingAtlas = "Sprite/Map/Loading/atlas";

Vector3 TopOfCell(int x, int y) { return MapUtils::MakePixelsFromIsometric({x, y}, false); }

// A cell is a rhombus of four corners in the order top, right, left, bottom, cut into two
// triangles. The second cell starts at n = 4 and gets the indices 4, 5, 6 and 5, 7, 6.
Ptr<Mesh> CreatePlacementMesh(Vector2i size) {
  constexpr Color checks[] = {Color::Hex(0x6D4FC0, .55f), Color::Hex(0x9B84E0, .55f)};
  const float halfX = MapUtils::TileHalfSizeX, halfY = MapUtils::TileHalfSizeY;
  const IntRect cells = IntRect::EntityRect(size, {});
  const auto mesh = New<Mesh>();
  for (int y = cells.ymin; y <= cells.ymax; ++y) {
    for (int x = cells.xmin; x <= cells.xmax; ++x) {
      const int n = static_cast<int>(mesh->vertices.size());
      mesh->triangles.insert(mesh->triangles.end(), {n, n + 1, n + 2, n + 1, n + 3, n + 2});
      for (const Vector3 corner : {Vector3(), {halfX, -halfY}, {-halfX, -halfY}, {0, -2 * halfY}}) {
        mesh->vertices.push_back(TopOfCell(x, y) + corner);
        mesh->texturePlaces.emplace_back();
        mesh->colors.push_back(checks[(x + y) & 1]);
      }
    }
  }
  return mesh;
}

Ptr<Mesh> CreateLoadingMesh(Vector2i size) {
  // The parts of the atlas, in its order.
  enum Part {
    Black,
    CornerBottom,
    CornerLeft,
    CornerRight,
    CornerTop,
    DashSW,
    DashNW,
    DashSE,
    DashNE,
    White
  };
  const std::vector<Ptr<Sprite>> parts = PartsOfPicture(loadingAtlas, 5, 2);
  const auto mesh = New<Mesh>();
  const auto addInMesh = [&](Part part, int x, int y) {
    const Sprite& sprite = *parts.at(part);
    // TopOfCell is the upper corner, so the black and white squares go down by half a cell to its
    // middle; the border parts sit on the corner points themselves.
    const Vector3 at =
        TopOfCell(x, y) - Vector3(0, part == Black || part == White ? MapUtils::TileHalfSizeY : 0);
    // Must come before the vertices are added, as the count so far is the offset of this part.
    for (const int index : sprite.Triangles())
      mesh->triangles.push_back(index + static_cast<int>(mesh->vertices.size()));
    for (const Vector2 vertex : sprite.Vertices())
      mesh->vertices.push_back(at + vertex * sprite.PixelsPerUnit());
    for (const Vector2 place : sprite.TexturePlaces()) mesh->texturePlaces.push_back(place);
  };

  const IntRect cells = IntRect::EntityRect(size, {});
  // end lies one past the last cell, where the far borders run: a side of 3 has cells 0 to 2 from
  // its start and border points 0 to 3, the inner two with dashes.
  const Vector2i start(cells.xmin, cells.ymin), end = start + size;
  for (int x = start.x; x < end.x; ++x) {
    for (int y = start.y; y < end.y; ++y) addInMesh((x + y) & 1 ? White : Black, x, y);
  }
  addInMesh(CornerTop, start.x, start.y);
  addInMesh(CornerLeft, start.x, end.y);
  addInMesh(CornerRight, end.x, start.y);
  addInMesh(CornerBottom, end.x, end.y);
  for (int x = start.x + 1; x < end.x; ++x) {
    addInMesh(DashNE, x, start.y);
    addInMesh(DashSW, x, end.y);
  }
  for (int y = start.y + 1; y < end.y; ++y) {
    addInMesh(DashNW, start.x, y);
    addInMesh(DashSE, end.x, y);
  }
  return mesh;
}

// Each create function has its own instance and so its own map.
template <Ptr<Mesh> (*create)(Vector2i)>
Ptr<Mesh> SharedMeshFor(Vector2i size) {
  static std::unordered_map<Vector2i, Ref<Mesh>> meshes;
  Ref<Mesh>& mesh = meshes[size];
  if (!mesh) {
    const Ptr<Mesh> made = create(size);
    made->RecalculateBounds();
    // Ties the mesh to the program, since the map holds just a Ref.
    KeepWith(Program(), made);
    mesh = made;
  }
  return mesh;
}

}  // namespace

PlacementRenderer::PlacementRenderer(Entity& entity, SceneObject& viewGO) : entity(entity), viewGO(viewGO) {}

void PlacementRenderer::MakeIndexes() { FindPicture(loadingAtlas); }
Ptr<Mesh> PlacementRenderer::GetOrCreatePlacementMeshFor(Vector2i size) {
  return SharedMeshFor<CreatePlacementMesh>(size);
}
Ptr<Mesh> PlacementRenderer::GetOrCreateLoadingMeshFor(Vector2i size) {
  return SharedMeshFor<CreateLoadingMesh>(size);
}

void PlacementRenderer::PreloadPlacement() { GetOrCreatePlacementMeshFor(entity->IsometricData->Size()); }

void PlacementRenderer::SetSorting(SortingLayers layer, int order) {
  layer_ = layer;
  order_ = order;
  // With nothing on view the values are kept for the next Refresh.
  if (showLoadingRequested || placementShown) Refresh();
}

void PlacementRenderer::RequestShowLoading() {
  showLoadingRequested = true;
  Refresh();
}

void PlacementRenderer::HideLoading() {
  if (std::exchange(showLoadingRequested, false)) Refresh();
}

void PlacementRenderer::ShowPlacement(bool shown) {
  placementShown = shown;
  Refresh();
}

void PlacementRenderer::EnableCollider(bool enable) {
  placementColliderEnabled = enable;
  Refresh();
}

bool PlacementRenderer::ColliderEquals(const Collider& collider) const {
  return viewGO && viewGO->Find<MeshCollider>().Get() == &collider;
}

void PlacementRenderer::Refresh() {
  if (!viewGO) return;
  const Vector2i size = entity->IsometricData->Size();
  Ptr<Mesh> shown;
  Ptr<Material> material;
  // Placement wins when both are wanted.
  if (placementShown) {
    shown = GetOrCreatePlacementMeshFor(size);
  } else if (showLoadingRequested) {
    shown = GetOrCreateLoadingMeshFor(size);
    material = ResourcesManager::Instance->MaterialsHash->GetMaterial(LOADINGMAT, true);
    material->SetMainTexture(Sprite::Load(loadingAtlas)->Picture());
  }
  // The collider can be on with nothing drawn: it then takes the cells of the placement mesh,
  // otherwise whatever is shown.
  const Ptr<Mesh> touched = placementColliderEnabled ? GetOrCreatePlacementMeshFor(size) : shown;
  // With nothing wanted and no collider added earlier, no components are made. If there is one,
  // the code goes on to empty it.
  if (!touched && !viewGO->Find<MeshCollider>()) return;

  viewGO->FindOrAdd<MeshCollider>().SetMesh(touched);
  viewGO->FindOrAdd<MeshFilter>().SetSharedMesh(shown);
  MeshRenderer& renderer = viewGO->FindOrAdd<MeshRenderer>();
  renderer.SetEnabled(static_cast<bool>(shown));
  renderer.SetSharedMaterial(material);
  renderer.SetSortingLayer(Consts::GetSortingLayerName(layer_));
  renderer.SetSortingOrder(order_);
}

}  // namespace Ostrel
