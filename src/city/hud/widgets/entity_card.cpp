#include "city/hud/widgets/entity_card.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/craft_db.h"
#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/widgets/entity_yield.h"
#include "city/hud/widgets/resource_element.h"
#include "city/windows/window_parts.h"
#include "core/helpers/scene_objects.h"
#include "core/resources/resources_manager.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(EntityCard) {
  BASE(Component);
  FIELDS(icon, title, buildingDescription, decorDescription, productionLayout, tillDateText,
         productionElement);
}

void EntityCard::SetData(const EntityData& entityData) {
  title->SetText(EntityTitle(entityData.Id));
  SetPicture(entityData);

  const std::optional<std::string> bonus = DecorBonusText(entityData);
  decorDescription->Object().SetActive(bonus.has_value());
  decorDescription->SetText(bonus.value_or(""));
  const bool isBuilding = entityData.Type == EntityType::Building;
  buildingDescription->Object().SetActive(isBuilding);
  productionLayout->SetActive(isBuilding);
  if (isBuilding) SetBuildingInfo(entityData);
  if (tillDateText) SetTillDate(entityData);
}

void EntityCard::SetPicture(const EntityData& kind) {
  icon->Object().SetActive(false);
  const std::string path =
      ResourcesManager::Instance->IsAssetExist(kind.BingoThumb()) ? kind.BingoThumb() : kind.Thumb();
  IconsManager::SetWaitAssetToImage(*icon, path, {this, [this] {
                                                    icon->Object().SetActive(true);
                                                    icon->SetNativeSize();
                                                  }});
}

void EntityCard::SetBuildingInfo(const EntityData& kind) {
  using enum BuildingType;
  Utils::DestroyAllChildren(*productionLayout);
  const BuildingType type = kind.BuildingData->Type;
  if (type == Craft) return SetRecipes(kind);
  if (type != Simple && type != Business && type != Yacht)
    Raise("EntityCard: SetBuildingInfo: Not supported building type, id = {}", kind.Id);

  const EntityYield yield = EntityYield::OfFirstProduction(kind);
  for (const ResourceRate& rate : yield.Rates)
    ResourceElement::Create(rate, *productionElement, *productionLayout);
  buildingDescription->SetAsFunc([yield] { return yield.ForTimeText(); });
}

void EntityCard::SetRecipes(const EntityData& kind) {
  for (const Ptr<CraftData>& recipe : TheDataBase().GetEntityCrafts(kind.Id)) {
    if (!recipe->IsAvailable()) continue;
    const int count = recipe->Production->Count();
    ResourceElement::Create({recipe->Production->ResourceType(), {count, count}}, *productionElement,
                            *productionLayout)
        .Count->Object()
        .SetActive(count > 1);
  }
  buildingDescription->SetAsLangKey("#WILL_GET");
}

void EntityCard::SetTillDate(const EntityData& kind) {
  tillDateText->Object().SetActive(false);
  if (!kind.BuildingData || kind.BuildingData->Productions.empty()) return;
  for (const Loot& loot : kind.BuildingData->Productions.begin()->second->Outcoming) {
    if (!loot.DateFinishUtc) continue;
    tillDateText->Object().SetActive(true);
    return tillDateText->SetAsFunc([end = *loot.DateFinishUtc] { return Localization::GetTillDate(end); });
  }
}

}  // namespace Ostrel
