#pragma once

#include "platform/scenes/component.h"
#include "platform/scenes/scene_object.h"

namespace Vestra {

class ItemFacade;

// Where a dragged item can be let go.
class DropZone : public platform::Component {
 public:
  static void Describe(platform::Description<DropZone>);

  virtual void In(ItemFacade&) {}
  virtual void Out(ItemFacade&) {}
  virtual bool Drop(ItemFacade& dragged) = 0;  // false sends it back to where it came from
};

class DropZoneRemove final : public DropZone {
 public:
  static void Describe(platform::Description<DropZoneRemove>);

  bool Drop(ItemFacade& dragged) override;
};

namespace CanvasRaycastTools {

// All that take touches at a pixel, the front one first.
std::vector<platform::Ref<DropZone>> Raycast(platform::Vector2 pixel, const platform::SceneObject& exclusion);
// At it and at the corners of a square around it, the nearest first.
std::vector<platform::Ref<DropZone>> Raycasts(platform::Vector2 pixel, float size,
                                              const platform::SceneObject& exclusion);

}  // namespace CanvasRaycastTools

}  // namespace Vestra
