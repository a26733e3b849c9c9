#pragma once

#include <optional>

#include "city/map/sorting_layers.h"
#include "core/geometry/vector2i.h"
#include "platform/object/counted.h"

namespace platform {
class Collider;
class Mesh;
class MeshCollider;
class MeshFilter;
class MeshRenderer;
class SceneObject;
}  // namespace platform

namespace Ostrel {

class Entity;

struct IPlacementRenderer {
  virtual void PreloadPlacement() = 0;
  virtual void ShowPlacement(bool shown) = 0;
  virtual bool ColliderEquals(const platform::Collider& collider) const = 0;
  virtual void EnableCollider(bool enable) = 0;

 protected:
  ~IPlacementRenderer() = default;
};

// The footprint of an entity: a checkerboard until its picture is there, and its cells in the edit mode. Most
// entities never need either, so the components come with the first use.
class PlacementRenderer final : public platform::Counted, public IPlacementRenderer {
 public:
  static constexpr std::string_view LOADINGMAT = "Sprite/Map/Loading/LoadingMat";

  PlacementRenderer(Entity& entity, platform::SceneObject& viewGO);

  void SetSorting(SortingLayers layer, int order);
  void RequestShowLoading();
  void HideLoading();

  void PreloadPlacement() override;
  void ShowPlacement(bool shown) override;
  bool ColliderEquals(const platform::Collider& collider) const override;
  void EnableCollider(bool enable) override;

  static void MakeIndexes();  // before a location is shown
  // Shared by all of one size.
  static platform::Ptr<platform::Mesh> GetOrCreatePlacementMeshFor(Vestra::Vector2i size);
  static platform::Ptr<platform::Mesh> GetOrCreateLoadingMeshFor(Vestra::Vector2i size);

 private:
  void Refresh();

  platform::Ref<Entity> entity;
  platform::Ref<platform::SceneObject> viewGO;
  SortingLayers layer_ = SortingLayers::Default;
  int order_ = 0;
  bool showLoadingRequested = false, placementShown = false, placementColliderEnabled = false;
};

}  // namespace Ostrel
