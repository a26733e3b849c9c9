#pragma once

#include "platform/object/enum.h"
#include "platform/scenes/component.h"

namespace Vestra {

// Marks an object of a scene that only developers need: it destroys itself.
class OnlyDev final : public platform::Component {
 public:
  static void Describe(platform::Description<OnlyDev>);

 private:
  void OnWake() override;
};

}  // namespace Vestra
