#include "city/entities/buildings/production_queue_entity.h"

#include <algorithm>

#include "city/config/goods/craft_db.h"
#include "city/config/prices/speed_up_cost_db.h"
#include "city/economy/entities/production_helper.h"
#include "city/entities/states/production_queue_state.h"
#include "city/entities/surroundings.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/tooltips/states/entity_tooltip_controllers.h"
#include "city/map/input/handlers/building_input_handlers.h"
#include "city/net/requests/map_requests.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

void ProductionQueueEntity::Init(const EntityOrigin& origin) {
  Entity::Init(origin);
  const auto isFree = [](const ProductionSlotData& slot) { return slot.Price.empty(); };
  productionSlotsCount_ =
      static_cast<int>(std::ranges::count_if(Data->BuildingData->ProductionSlots.value(), isFree));
}

bool ProductionQueueEntity::CanStartProduction() const {
  const ProductionQueueState* const queue = StateAs<ProductionQueueState>();
  return queue ? queue->SlotsCount() < productionSlotsCount_ : IsIn(EntityStateType::Waiting);
}

void ProductionQueueEntity::BuyProductionSlot(int slotIndex) {
  const ProductionSlotData& slot =
      Data->BuildingData->ProductionSlots->at(static_cast<std::size_t>(slotIndex));
  ++productionSlotsCount_;
  Analytics::Instance->TrackBuyProductionSlot(slot.CashPrice, Id(), PromotionId().value_or(0));
  Send(NetworkRequests::BuyProductionSlotRequest(SceneId));
  slotsChangedSubject.Send({});
}

Ptr<ProductionQueueState> ProductionQueueEntity::CreateProductionState() {
  const auto queue = New<ProductionQueueState>(SpeedUpType());
  queue->OnPrepareComplete.Add(this, &ProductionQueueEntity::OnPrepareComplete);
  queue->OnProductionComplete.Add(this, &ProductionQueueEntity::OnProductionComplete);
  return queue;
}

void ProductionQueueEntity::InitState(const std::vector<std::pair<int, DateTime>>& productions) {
  if (productions.empty()) return;
  const Ptr<ProductionQueueState> queue = CreateProductionState();
  for (const auto& [id, endTime] : productions) queue->AddProduction(id, GetProductionDuration(id), endTime);
  SetState(queue);
  StartNextProduction();
}

void ProductionQueueEntity::StartProduction(int productionId, TimeSpan duration) {
  Ptr<ProductionQueueState> queue = StateAs<ProductionQueueState>();
  if (!queue) queue = CreateProductionState();
  if (queue->SlotsCount() >= productionSlotsCount_) return;

  const Ptr<Request> request = GetAddProductionRequest(productionId);
  const bool isBusy = queue->InProgress() || queue->IsPreparing();
  const std::optional<DateTime> start = isBusy ? queue->LastEndTime() : std::nullopt;
  queue->AddProduction(productionId, duration, start ? std::optional(*start + duration) : std::nullopt);
  if (!isBusy) queue->StartPrepare(*request);
  Send(request);
  if (State() != queue) SetState(queue);
  slotsChangedSubject.Send({});
}

void ProductionQueueEntity::StartNextProduction() {
  ProductionQueueState* const queue = StateAs<ProductionQueueState>();
  if (const auto started = queue ? queue->TryStartProduction() : std::nullopt)
    NotifyProductionStart(*started);
}

void ProductionQueueEntity::OnPrepareComplete() { OnProductionComplete(false); }

// After a speed-up the next product waits for the server's answer.
void ProductionQueueEntity::OnProductionComplete(bool isSpeedUp) {
  if (!isSpeedUp) StartNextProduction();
  slotsChangedSubject.Send({});
}

void ProductionQueueEntity::SpeedUpProduction(Request& request) {
  ProductionQueueState* const queue = StateAs<ProductionQueueState>();
  if (!queue || !queue->TrySpeedUpProduction()) return;
  queue->StartPrepare(request);
  slotsChangedSubject.Send({});
}

std::optional<Resources> ProductionQueueEntity::LootProductionSlot(int slotIndex, Resources takenWithIt) {
  ProductionQueueState* const queue = StateAs<ProductionQueueState>();
  if (!queue) return {};
  const Ptr<ProductionSlotState> slot = queue->GetSlotState(slotIndex);
  if (!slot) return {};
  const Resources goods = GetLootAwards(slot->ProductionId);
  takenWithIt.insert(takenWithIt.end(), goods.begin(), goods.end());
  if (!ProductionHelper::CheckRoomFor(Resource::MergeResources(takenWithIt))) return {};
  if (!queue->TryLootProduction(slotIndex)) return {};
  Send(GetLootRequest(slotIndex));
  NotifyLootComplete(slot->ProductionId);
  if (queue->SlotsCount() == 0) SetFirstState();
  slotsChangedSubject.Send({});
  return goods;
}

Resources ProductionQueueEntity::GoodsInWork() const {
  Resources goods;
  const ProductionQueueState* const queue = StateAs<ProductionQueueState>();
  for (int slot = 0; queue && slot < queue->SlotsCount(); ++slot)
    std::ranges::copy(GetLootAwards(queue->GetSlotState(slot)->ProductionId), std::back_inserter(goods));
  return goods;
}

void ProductionQueueEntity::NotifyLootComplete(int) { TheEvents().CollectFromBuilding(Id()); }

// --- Crafts

SpeedUpCostType CraftEntity::SpeedUpType() const { return SpeedUpCostType::craft; }

std::string CraftEntity::GetProductionIconName(int craftId) const {
  return IconsManager::GetItemIconName(TheDataBase().GetCraftData(craftId)->Production->ItemId);
}

Resources CraftEntity::GetLootAwards(int craftId) const {
  return {TheDataBase().GetCraftData(craftId)->Production};
}
TimeSpan CraftEntity::GetProductionDuration(int craftId) const {
  return TheDataBase().GetCraftData(craftId)->Time;
}

Ptr<Request> CraftEntity::GetAddProductionRequest(int craftId) const {
  return NetworkRequests::CraftItemRequest(SceneId, craftId);
}

Ptr<Request> CraftEntity::GetLootRequest(int slotIndex) const {
  return NetworkRequests::CraftAwardRequest(SceneId, slotIndex);
}

void CraftEntity::NotifyProductionStart(int craftId) { TheEvents().CraftStart(craftId); }

void CraftEntity::NotifyLootComplete(int craftId) {
  TheEvents().CraftEnd(craftId);
  ProductionQueueEntity::NotifyLootComplete(craftId);
}

Ptr<BaseInputHandler> CraftEntity::CreateInputHandler() { return New<CraftInputHandler>(*this); }

Ptr<IEntityTooltipController> CraftEntity::CreateTooltipController() {
  return New<CraftTooltipController>(*this, PromotionId().has_value());
}

}  // namespace Ostrel
