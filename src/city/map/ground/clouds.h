#pragma once

#include <vector>

#include "core/geometry/vector2i.h"
#include "platform/scenes/component.h"

namespace platform {
class Particles;
}

namespace Ostrel {

// The particles beside it drift through a box, and come back in on one side when they leave on the other.
class CloudsBehaviour final : public platform::Component {
 public:
  static void Describe(platform::Description<CloudsBehaviour>);

 private:
  void OnEnable() override;
  void OnLateUpdate() override;

  platform::Vector2 cloudSystemSize;  // half of the box
  int cloudCount = 0;
  platform::Ref<platform::Particles> ps;
};

// The cells that a cloud covers.
class CloudHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<CloudHelper>);

  std::vector<Vestra::Vector2i> List;
  void Init(std::vector<Vestra::Vector2i> list) { List = std::move(list); }
};

}  // namespace Ostrel
