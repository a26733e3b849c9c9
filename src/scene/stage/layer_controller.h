#pragma once

#include <array>

#include "platform/scenes/scene_object.h"

namespace Vestra {

// The layers of what stands in the lobby. A name without a layer gives -1.
class LayerController {
 public:
  static int ModelLayer() { return platform::LayerNumber("GameModels"); }
  static int ObjectLayer() { return platform::LayerNumber("GameObjects"); }
  static int GroundLayer() { return platform::LayerNumber("GameGround"); }
  static int MarkLayer() { return platform::LayerNumber("GameMark"); }

  static constexpr int GroundSpriteOrder = -1;
  static constexpr int ShadowSpriteOrder = 0;
  static constexpr int ObjectSpriteOrder = 0;
  static constexpr int ObstaclesSpriteOrder = 0;
  static constexpr int ModelSpriteOrder = 0;

  static std::array<int, 2> GetLayersWithoutObstacle() { return {ObjectLayer(), GroundLayer()}; }

  // To the layer of objects. With prechecking one that is there already stays as it is, whatever is below it.
  static void SetLayerRecursively(platform::SceneObject& go, bool prechecking) {
    if (!prechecking || go.Layer() != ObjectLayer()) go.SetLayerOfAll(ObjectLayer());
  }
  static void SetModelLayerRecursively(platform::SceneObject& go) { go.SetLayerOfAll(ModelLayer()); }
};

}  // namespace Vestra
