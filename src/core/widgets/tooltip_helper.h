#pragma once

#include "core/resources/resources_manager_ext.h"
#include "platform/ui/input/event_system.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel::TooltipHelper {

// A copy of the template with the text of the key.
platform::SceneObject& MakeTooltip(std::string_view prefabName, platform::SceneObject& parent,
                                   std::string_view textKey);

// And the action runs on every click on it.
template <class Owner, class F>
platform::RectTransform& CreateTooltip(std::string_view prefabName, platform::SceneObject& parent,
                                       std::string_view textKey, Owner&& owner, F clickAction) {
  platform::SceneObject& tooltip = MakeTooltip(prefabName, parent, textKey);
  tooltip.FindOrAdd<platform::ClickTrigger>().Click.Add(owner, std::move(clickAction));
  return platform::RectTransform::Of(tooltip);
}

}  // namespace Ostrel::TooltipHelper
