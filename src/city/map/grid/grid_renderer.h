#pragma once

#include "platform/scenes/component.h"

namespace platform {
class MeshFilter;
}

namespace Ostrel {

class Entity;

// A veil over all that the camera sees, but for the footprint of one entity.
class GridRenderer final : public platform::Component {
 public:
  static void Describe(platform::Description<GridRenderer>);

  void Activate(platform::Ref<Entity> entity);  // without one it has no hole
  void Deactivate();                            // not in the building mode

 private:
  void OnWake() override;
  void UpdateMesh();

  platform::Ref<Entity> entity;
  platform::Ref<platform::MeshFilter> meshFilter;
  platform::Ptr<platform::Counted> activated;  // owns what it listens to
};

}  // namespace Ostrel
