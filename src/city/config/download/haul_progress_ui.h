#pragma once

#include "city/config/download/haul_progressor.h"
#include "platform/ui/graphics/graphic.h"

namespace Ostrel {

// The thin strip at the foot of the screen that grows while content is downloaded. Its first colour tells
// developers how much there is.
class HaulProgressUi final : public platform::Graphic {
 public:
  static void Describe(platform::Description<HaulProgressUi>);
  void Draw(platform::DrawList& list, const platform::Rect& rect) const override;

 private:
  static constexpr float ShowEnabledTime = 1;  // seconds after the last news
  static constexpr float AlwaysVisibleSizeWidth = 4;

  void OnWake() override;
  void OnUpdate() override;
  void Show(const std::optional<HaulProgressor::State>& state);

  std::optional<HaulProgressor::State> lastState;
  float progress = 0;
  float enabledTime = 0;
};

}  // namespace Ostrel
