#pragma once

#include <optional>

#include "platform/loop/time.h"
#include "platform/scenes/component.h"

namespace Vestra {

// Who comes back to the game after hours, or on another day, finds it loaded anew.
class HideApplicationController final : public platform::Component {
 public:
  static void Describe(platform::Description<HideApplicationController>);
  void Init();  // from now on

 private:
  void OnPause(bool paused) override;

  std::optional<platform::DateTime> openTime;  // of the server, in UTC
};

}  // namespace Vestra
