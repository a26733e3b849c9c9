#include "city/entities/buildings/production_entities.h"

#include "city/config/progress/events_db.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/surroundings.h"
#include "city/map/input/handlers/building_input_handlers.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

// A magnet empties it as soon as the server finds it ripe: the game may still show it at work.
std::optional<int> ProductionIn(const ProductionEntity& factory) {
  if (const auto* looting = factory.StateAs<ProductionLootingState>()) return looting->ProductionId;
  if (const auto* ripe = factory.StateAs<ProductionLootState>()) return ripe->ProductionId;
  if (const auto* running = factory.StateAs<ProductionState>()) return running->CurrentProductionId;
  return {};
}

}  // namespace

// --- Factories

void ProductionEntity::InitProduction(int productionId, DateTime endTime) {
  if (DateTime::Now() < endTime) return MakeProductionState(productionId, endTime);
  MakeLootState(productionId);
}

void ProductionEntity::PrepareProduction(int productionId, TimeSpan duration,
                                         const PrepareHandler& callback) {
  const auto start = [this, productionId, duration] { MakeProductionState(productionId, EndOf(duration)); };
  callback(MakePrepareState(PreparingType::Starting, {this, start}));
}

void ProductionEntity::MakeProductionState(int productionId, DateTime endTime) {
  const auto running = New<ProductionState>(productionId, endTime);
  running->OnProductionEnd.Add(this, &ProductionEntity::MakeLootState);
  SetState(running);
  // What a friend produces does nothing for the player's quests.
  if (!OfFriend) TheEvents().ProductionStart(Id(), productionId);
}

void ProductionEntity::MakeLootState(int productionId) { SetState(New<ProductionLootState>(productionId)); }

Entity::Answered ProductionEntity::MakeLootingState() {
  const ProductionLootState* const finished = StateAs<ProductionLootState>();
  if (!finished) Raise("{} has nothing to collect", ToString());
  return MakePrepareState(New<ProductionLootingState>(PreparingType::Looting, finished->ProductionId),
                          {this, &ProductionEntity::Looted});
}

void ProductionEntity::Loot() { NetworkSendLoot(MakeLootingState()); }

void ProductionEntity::MakeHelpingPrepareState(FriendHelpType friendHelpType, std::string_view assistKey) {
  NetworkAcceptHelp(friendHelpType, assistKey, MakeLootingState());
}

void ProductionEntity::Looted() {
  if (auto* fire = StateAs<DisasteringState>()) SetState(fire->StopTimerAndGetState(fire->EndedAt()));
  if (const auto production = ProductionIn(*this)) TheEvents().ProductionEnd(Id(), *production);
  BuildingEntity::Looted();
}

Ptr<BaseInputHandler> ProductionEntity::CreateInputHandler() { return New<FactoryInputHandler>(*this); }

// --- Businesses

void BusinessEntity::InitBusiness(DateTime endTime, int productionId) {
  if (DateTime::Now() < endTime) return MakeTimerState(endTime, productionId);
  MakeLootState();
}

void BusinessEntity::StartBussines(bool noRequest, int id) {
  const Ptr<Production> production = Data->BuildingData->Productions.Find(id);
  if (!production) Raise("building {} has no production {}", Id(), id);
  const auto start = [this, id, duration = production->Time] {
    MakeTimerState(EndOf(duration), id);
    TheEvents().FillShop(Id());
  };
  const Answered answered = MakePrepareState(PreparingType::Starting, {this, start});
  if (noRequest) return answered({});
  CityServer().DoStartProduction(id, Id(), SceneId, answered);
}

void BusinessEntity::MakeTimerState(DateTime endTime, int productionId) {
  const auto running = New<ProductionState>(productionId, endTime);
  running->OnTimer.Add(this, [this] { MakeLootState(); });
  SetState(running);
}

Ptr<BaseInputHandler> BusinessEntity::CreateInputHandler() {
  if (Data->BuildingData->Type == BuildingType::BoatStation) return New<MultipleBusinessInputHandler>(*this);
  return New<BusinessInputHandler>(*this);
}

// --- Clubs

void ClubEntity::InitEvent(Ptr<ClubEvent> event, DateTime endTime, std::vector<int> membersList, bool start) {
  clubEvent = std::move(event);
  if (DateTime::Now() >= endTime) return MakeLootState();
  const auto party = New<EventState>(clubEvent, endTime, std::move(membersList));
  party->OnTimer.Add(this, [this] { MakeLootState(); });
  SetState(party);
  if (start) TheEvents().StartEvent(clubEvent->Id);
}

void ClubEntity::Loot() {
  BuildingEntity::Loot();
  TheEvents().LootEvent(clubEvent->Id);
}

void ClubEntity::NetworkSendLoot(Answered callback) {
  CityServer().FinishEvent(clubEvent->Id, SceneId, callback);
}

Ptr<BaseInputHandler> ClubEntity::CreateInputHandler() { return New<ClubInputHandler>(*this); }

}  // namespace Ostrel
