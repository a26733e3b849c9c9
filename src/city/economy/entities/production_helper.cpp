#include "city/economy/entities/production_helper.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/craft_db.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/events_db.h"
#include "city/economy/inventory.h"
#include "city/entities/entity.h"
#include "city/entities/states/production_queue_state.h"
#include "city/entities/states/timer_states.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/consumers_manager.h"
#include "core/collections/sequences.h"
#include "core/widgets/bubbleup_notice.h"

namespace Ostrel {

using namespace platform;

namespace {

bool IsNoLongerNeeded(const Loot& drop) {
  return drop.Need && drop.Resource->Type == AwardType::item &&
         !TheProfile().ConsumersManager->IsWaitingForItem(*drop.Resource->ResourceType().Id);
}

std::optional<int> RunningProductionId(const Entity& entity) {
  if (const auto* single = entity.StateAs<ProductionState>()) return single->CurrentProductionId;
  if (const auto* queue = entity.StateAs<ProductionQueueState>()) return queue->CurrentProductionId();
  return {};
}

}  // namespace

std::vector<ResourceRate> ProductionHelper::GetResourceRates(const std::vector<Loot>& listReward,
                                                             float bonusCoef) {
  constexpr float dust = 0.005f;  // a factor such as 1.08 is a little more than that, which brings no coin
  std::vector<ResourceRate> rates;
  for (const Loot& drop : listReward) {
    if (IsNoLongerNeeded(drop)) continue;
    const ResourceType type = drop.Resource->ResourceType();
    int count = drop.Resource->Count();
    if (type.Type == AwardType::money)
      count = static_cast<int>(std::ceil(static_cast<float>(count) * bonusCoef - dust));
    auto sum = std::ranges::find(rates, type, &ResourceRate::ResourceType);
    if (sum == rates.end()) sum = rates.insert(sum, {type, {}});
    sum->Rate.Min += drop.Rate < 1 ? 0 : count;
    sum->Rate.Max += count;
  }
  std::ranges::stable_partition(rates,
                                [](const auto& rate) { return rate.ResourceType.Type == AwardType::item; });
  return rates;
}

std::optional<ProductionHelper::CurrentLoot> ProductionHelper::GetCurrentLoot(const Entity& entity) {
  if (!entity.Data->BuildingData) return {};
  const std::optional<int> running = RunningProductionId(entity);
  for (const auto& [id, production] : entity.Data->BuildingData->Productions) {
    if (running.value_or(id) == id) return CurrentLoot{production->Outcoming, production, production->Time};
  }
  for (const Ptr<CraftData>& recipe : TheDataBase().GetEntityCrafts(entity.Data->Id)) {
    if (recipe->Id == running) return CurrentLoot{{Loot(recipe->Production, 1, {}, {})}, {}, recipe->Time};
  }
  return {};
}

bool ProductionHelper::CheckRoomFor(const Resources& goods) {
  const bool hasRoom = std::ranges::all_of(goods, [](const Ptr<Resource>& one) {
    const ResourceType type = one->ResourceType();
    return type.Type != AwardType::item ||
           TheInventory().CanHaveMore(*type.Id,
                                      one->Count() + AwardController::Instance->CountOnItsWay(*type.Id));
  });
  if (!hasRoom) Vestra::BubbleupNoticeView::Toast(Localization::Loc("#INVENTORY_FULL"));
  return hasRoom;
}

ResourceRate FactoryProductionHelper::GetResourceRate(const EntityData& entityData) {
  MinMaxRate range{INT_MAX, INT_MIN};
  for (const auto& [id, production] : entityData.BuildingData.value().Productions) {
    const bool takesMoney = Vestra::Contains(production->Incoming.value_or(Resources()), AwardType::money,
                                             [](const auto& input) { return input->Type; });
    const auto made = std::ranges::find(production->Outcoming, AwardType::material,
                                        [](const Loot& drop) { return drop.Resource->Type; });
    if (!takesMoney || made == production->Outcoming.end()) continue;
    range = {std::min(range.Min, made->Resource->Count()), std::max(range.Max, made->Resource->Count())};
  }
  return {ResourceType(AwardType::material), range};
}

ResourceRate ClubProductionHelper::GetResourceRate(const ClubEvent& clubEvent) {
  MinMaxRate range{clubEvent.Bonus->Count(), clubEvent.Bonus->Count()};
  for (const ClubSlot& slot : clubEvent.Slots) range.Max += slot.Bonus->Count();
  return {clubEvent.Bonus->ResourceType(), range};
}

}  // namespace Ostrel
