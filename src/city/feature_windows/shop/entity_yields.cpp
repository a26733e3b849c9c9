/*
 * Shows what an entity brings: residents, room for them, a decor bonus and the yield of its
 * production. UpdateReward first clears everything, so nothing is left of an entity shown before,
 * and then takes one of two ways: a factory gets one item icon per production, while a building
 * with a single production shows rates, what it needs to start, and its time. Both add their icons
 * through AddBonusItem, which also turns on the layout around them.
 */
#include "city/feature_windows/shop/entity_yields.h"

#include <ranges>

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization_component.h"
#include "city/economy/entities/production_helper.h"
#include "city/hud/icons/icons_manager.h"
#include "city/windows/window_parts.h"
#include "core/helpers/scene_objects.h"
#include "core/resources/resources_manager_ext.h"
#include "core/time/time_formatter.h"
#include "platform/draw/text/arabic.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(EntityYields) {
  BASE(Component);
  FIELDS(BonusLayout, ProductionLayout, ResourcesToStart, Time, Population, PopulationLimit, DecorBonusText);
}

namespace {

void ShowAmount(SceneObject& element, const ResourceType& type, const std::string& text) {
  element.SetActive(true);
  IconsManager::Instance->SetResourceToIcon(*element.FindBelow<Image>(Inactive::Include), type);
  // The search includes inactive objects, so a text hidden by an earlier call is still found. An
  // empty text, as factories pass, hides the amount and leaves the icon.
  Text& amount = *element.FindBelow<Text>(Inactive::Include);
  amount.SetText(text);
  SetShown(amount, !text.empty());
}

void AddBonusItem(SceneObject& layout, const ResourceType& type, const std::string& text) {
  const auto prefab =
      ResourcesManager::Instance->LoadAsset<Template>(EntityYields::BONUS_ITEM_PREFAB_PATH, true);
  ShowAmount(Instantiate(*prefab, &layout), type, text);
  layout.SetActive(true);
}

void ShowIfAny(Text& field, std::string_view key, int number) {
  // The callers pass 0 for a missing value, which hides the field, as a negative number does.
  SetShown(field, number > 0);
  if (number > 0) field.SetText(Localization::LocEx(key, number));
}

}  // namespace

void EntityYields::UpdateReward(const EntityData& entity) {
  for (const Ref<SceneObject>& layout : {BonusLayout, ProductionLayout}) {
    Utils::DestroyImmediateAllChildren(*layout);
    layout->SetActive(false);
  }
  ResourcesToStart->SetActive(false);
  SetShown(*Time, false);

  const auto& building = entity.BuildingData;
  const auto& decor = entity.DecorData;
  ShowIfAny(*Population, "#SHOP_RESIDENTS", building ? building->PopulationIncrease.value_or(0) : 0);
  ShowIfAny(*PopulationLimit, "#SHOP_ROOM_FOR", building ? building->MaxPopulationIncrease.value_or(0) : 0);
  ShowIfAny(*DecorBonusText, "#DECOR_BONUS_MOBILE",
            decor && decor->BonusData ? decor->BonusData->Percent : 0);
  if (!building) return;
  if (building->Type == BuildingType::Factory) return SetFactoryInfo(entity);
  // Only a building whose single production has id 1 is shown this way. With productions 1 and 2,
  // or with id 2 alone, nothing of them appears.
  if (const auto only = building->Productions.Find(1); only && building->Productions.size() == 1)
    SetSimpleInfo(*only);
}

void EntityYields::SetFactoryInfo(const EntityData& factory) {
  for (const auto& [id, production] : factory.BuildingData->Productions) {
    const auto& yields = production->Outcoming;
    const auto item =
        std::ranges::find(yields, AwardType::item, [](const Loot& loot) { return loot.Resource->Type; });
    // Only the first item of a production counts; one that yields just other kinds of award adds
    // no icon.
    if (item != yields.end()) AddBonusItem(*ProductionLayout, item->Resource->ResourceType(), "");
  }
}

void EntityYields::SetSimpleInfo(const Production& production) {
  const std::vector<ResourceRate> rates = ProductionHelper::GetResourceRates(production.Outcoming);
  // Without rates neither the need nor the time is shown, as UpdateReward has hidden both.
  if (rates.empty()) return;
  for (const ResourceRate& rate : rates | std::views::take(MAX_BONUS_ITEMS_COUNT))
    AddBonusItem(*BonusLayout, rate.ResourceType, rate.Rate.ToString());

  if (production.Incoming && !production.Incoming->empty()) {
    const Resource& need = *production.Incoming->front();
    ShowAmount(*ResourcesToStart, need.ResourceType(),
               InReadingOrder({std::to_string(need.Count()), " ", Localization::Loc("#MOBILE_NEED_GOODS")}));
  }
  SetShown(*Time, true);
  // The function may run later, so it holds a copy of the time and no reference to the production.
  Time->SetAsFunc([time = production.Time] {
    return TimeFormatter::StaticTimeToString(time, "#FOR_TIME_MOBILE", StaticTimeFormat::NORMAL);
  });
}

}  // namespace Ostrel
