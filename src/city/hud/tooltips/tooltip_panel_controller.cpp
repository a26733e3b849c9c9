#include "city/hud/tooltips/tooltip_panel_controller.h"

#include "city/windows/tooltips/tooltip_panel.h"

namespace Ostrel {

using namespace platform;

void TooltipPanelController::SetActiveTooltip(Ref<TooltipPanel> panel) { activeTooltip = panel; }

}  // namespace Ostrel
