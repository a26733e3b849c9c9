#include "city/hud/tooltips/tooltip_panel_controller.h"

#include "@TooltipPanel"

namespace Ostrel {

using namespace platform;

void TooltipPanelController::SetActiveTooltip(Ref<TooltipPanel> panel) { activeTooltip = panel; }

}  // namespace Ostrel
