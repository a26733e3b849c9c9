/*
 * Instantiates a named prefab below a parent and hands the text key to its localization component.
 */
#include "core/widgets/tooltip_helper.h"

#include "city/config/languages/localization_component.h"

namespace Ostrel {

using namespace platform;

SceneObject& TooltipHelper::MakeTooltip(std::string_view prefabName, SceneObject& parent,
                                        std::string_view textKey) {
  SceneObject& tooltip =
      ResourcesManagerExt::InstantiatePrefab(*ResourcesManager::Instance, prefabName, &parent);
  // Inactive children are searched too; a prefab without the component is returned unchanged.
  if (const auto text = tooltip.FindBelow<LocalizationComponent>(Inactive::Include))
    text->SetAsLangKey(textKey);
  return tooltip;
}

}  // namespace Ostrel
