#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/geometry/vector2i.h"
#include "platform/scenes/component.h"

namespace Ostrel {

// The highway along the edge of the home town and of the valley. A window may show a second one.
class HighWayManager final : public platform::Counted {
 public:
  // With positions, only the pieces on those cells.
  void Init(std::string_view loc, platform::SceneObject& parent, platform::Vector2 pivot = {},
            const std::optional<std::vector<Vestra::Vector2i>>& availablePositions = {});
  void Terminate();  // ends the newest

  platform::Ref<platform::SceneObject> Highway() const { return roads_.empty() ? nullptr : roads_.front(); }

 private:
  std::vector<platform::Ref<platform::SceneObject>> roads_;
};

}  // namespace Ostrel
