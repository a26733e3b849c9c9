#pragma once

#include "core/geometry/vector2i.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Texture;
}  // namespace platform

namespace Ostrel {

class BuildingEntity;
class Entity;
class Grid;
class MapExpansionsData;

// The neighbourhood of a building, put up far above the map, and a camera that looks at it.
class LocationPreview final : public platform::Counted {
 public:
  static constexpr int LOCATION_IMAGE_SIZE = 30, LOCATION_LITTLE_IMAGE_SIZE = 20;  // cells
  static constexpr platform::Vector3 pivot{0, 7000, 0};

  // By the way from the building. A view is wider along the cells' diagonal that runs down the screen.
  static bool IsInArea(Vestra::Vector2i way);

  LocationPreview(BuildingEntity& building, platform::Ptr<platform::Texture> target,
                  platform::SceneObject& window);
  platform::Task<> WaitForAnimation() const;
  void Remove();

 private:
  std::vector<Vestra::Vector2i> Area() const;
  void ShowEntities(platform::SceneObject& window);
  void Lift(Entity& entity);
  void Animate();
  void ShowGround();

  const platform::Ptr<BuildingEntity> building_;
  Vestra::Vector2i middle_;
  platform::Ptr<Grid> grid_;
  std::vector<platform::Ptr<Entity>> entities;
  bool waitsForAnimation_ = false;
  platform::Ref<platform::SceneObject> camera_, background, expansionGo;
  platform::Ptr<MapExpansionsData> expansionData;
};

}  // namespace Ostrel
