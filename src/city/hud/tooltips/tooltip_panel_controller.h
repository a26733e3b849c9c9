#pragma once

#include "core/results/singletons.h"

namespace Ostrel {

class TooltipPanel;

// Remembers the tooltip panel that was opened last, for as long as it is there.
class TooltipPanelController final : public Vestra::Singleton<TooltipPanelController> {
 public:
  platform::Ref<TooltipPanel> ActiveTooltip() const { return activeTooltip; }
  void SetActiveTooltip(platform::Ref<TooltipPanel> panel);

 private:
  platform::Ref<TooltipPanel> activeTooltip;
};

}  // namespace Ostrel
