/*
 * Adds a second line of quests, the orders of an orderboard, and buildings of its own to a chain
 * of citizens' quests. The constructor reads the buildings, unlock stages and order counts, then
 * makes the orders' manager and characters, which stay idle until SetState finds the event active.
 * SetState also places the buildings, links them to the event and takes everything down at its
 * end. The needs of both quest lines are merged into one list, and OnNewStage keeps the number of
 * order slots in step with the stage.
 */
#include "city/quests/events/craft_chain_promotion.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entities_dictionary.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/craft/craft_window.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/promotion_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/events/orderboard_window.h"
#include "city/quests/events/progress_buttons.h"
#include "city/quests/slots/characters_controller.h"
#include "city/quests/slots/quest_apis.h"
#include "city/windows/window_manager.h"
#include "core/behaviours/game_load.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

// The id and both coordinates are read as non-null numbers.
CreateEntityData::CreateEntityData(const JsonObject& json)
    : Id(json.GetNonNullInt("id")), Location(json.GetText("loc")) {
  const JsonObject cell = json["pos"].AsObject();
  Position = {cell.GetNonNullInt("x"), cell.GetNonNullInt("y")};
  FromName(json.GetText("dir"), Direction);
}

bool CreateEntityData::IsOf(BuildingType type) const {
  const Ptr<EntityData> row = TheDataBase().GetEntityData(Id);
  // False for an id without a row in the database and for an entity that is not a building, so
  // callers can search mixed lists.
  return row && row->BuildingData && row->BuildingData->Type == type;
}

CraftChainPromotion::CraftChainPromotion(const PromotionSource& source)
    : RandomQuestChainPromotion(PromotionType::craft_chain, source, "CraftChain"),
      placedEntities(IntsAt(source.Vars.value_or(JsonObject()), "placedEntities")),
      ordersApi_(New<RandomQuestsApiWithSlotOffset>(Id, MAX_ONE_TIME_QUESTS)),
      ordersConsumer_(New<NeedItemsConsumer>(Id, QuestType::Orderboard)) {
  for (const JsonValue& entity : source.Data.GetArray("entities").value_or(JsonArray()))
    entities.emplace_back(entity.AsObject());
  for (const JsonValue& craft : source.Parameters().GetArray("craft_unlock_stages").value_or(JsonArray()))
    craftUnlockStagesById[craft.AsObject().GetNonNullInt("id")] = craft.AsObject().GetNonNullInt("stage");
  const JsonArray stages = source.Data["quests_stages"].AsArray();
  // The list holds the citizens' stages first and the orders' stages after them. With 3 awards it
  // needs 6 entries, and entries 3 to 5 give the order counts of stages 0 to 2.
  if (stages.Size() != 2 * Awards.size()) Raise("The craft chain {} needs two stages for each award", Id);
  for (std::size_t stage = Awards.size(); stage < stages.Size(); ++stage)
    ordersCountByStage.push_back(stages[stage].AsObject().GetNonNullInt("ordersCount"));
  // Comes after the loop above, because it looks up the order count of the current stage.
  MakeOrders(source);
  // Either source of needs rebuilds the merged list. The base class is named so that its own
  // signal is meant and not the one raised by UpdateNeeds.
  RandomQuestPromotion::OnNeedsUpdated().Add(this, &CraftChainPromotion::UpdateNeeds);
  ordersConsumer_->OnNeedsUpdated().Add(this, &CraftChainPromotion::UpdateNeeds);
}

CraftChainPromotion::~CraftChainPromotion() = default;

void CraftChainPromotion::MakeOrders(const PromotionSource& source) {
  // at() throws when the stage has no order count, so a wrong stage stops here and not later in
  // the manager.
  const int count = ordersCountByStage.at(Stage);
  const RandomQuestManagerState saved(source.Data, *ordersApi_, MAX_ONE_TIME_QUESTS, count);
  // The cooldown provider and the manager are built from the same saved state, so they start out
  // agreeing on the slots.
  OrdersCooldownDataProvider = New<Ostrel::CooldownDataProvider>(saved.Quests);
  OrdersManager =
      New<RandomQuestManager>(saved, ordersApi_, count, OrdersCooldownDataProvider, ordersConsumer_);
  OrdersManager->OnQuestCooldownSkipped.Add(this, [this](const QuestSkippedEvent& skip) {
    Analytics::Instance->TrackBuyQuestSpeedUp(skip.Cost, QuestType::Orderboard, Id);
  });
  OrdersManager->OnQuestFinished.Add(this, &CraftChainPromotion::OnOrderboardQuestFinished);
  OrdersManager->FreeSlotObservable().Subscribe(this, [this](int slotIndex) { OnOrderSlotFree(slotIndex); });

  // Those who give orders never leave the board.
  CharactersControllerData givers;
  FromJson(source.Parameters()["characterMessages"].ToJson(), givers.charactersAtStages);
  const std::string chosen =
      source.Vars ? source.Vars->GetText(RandomQuestsApiWithSlotOffset::ORDERBOARD_CHARACTERS_VAR) : "";
  // Characters chosen earlier are restored from the event's variables. Without them the givers
  // start with no saved choice.
  if (!chosen.empty()) FromJson(chosen, givers.savedCharacters);
  OrdersCharacters =
      New<CharactersController>(givers, *ordersApi_, source.Parameters().GetBool("showCivilian", false));
}

Ptr<CraftChainPromotion> CraftChainPromotion::Of(const Entity& entity) {
  const auto* building = entity.As<BuildingEntity>();
  if (!building || !building->PromotionId()) return {};
  return ThePromotions().GetPromotion<CraftChainPromotion>(*building->PromotionId());
}

bool CraftChainPromotion::IsCraftUnlocked(int craftId) const {
  const auto listed = craftUnlockStagesById.find(craftId);
  // An item that is not listed is unlocked from the start. One listed with stage 2 is locked at
  // stages 0 and 1 and open from 2 on.
  return listed == craftUnlockStagesById.end() || Stage >= listed->second;
}

int CraftChainPromotion::GetEntityId(BuildingType type) const {
  const auto found = std::ranges::find_if(entities, [type](const auto& entity) { return entity.IsOf(type); });
  // 0 means that the event has no such building, and callers test for id > 0. With several of one
  // type the first listed wins.
  return found == entities.end() ? 0 : found->Id;
}

bool CraftChainPromotion::IsWorkshopOpen() const {
  const Ptr<EntityData> workshop = TheDataBase().GetEntityData(CraftEntityId());
  // The window counts as open while it is still waiting in the queue. A missing workshop row gives
  // false before its building data is read.
  return workshop && TheWindows().IsEntityWindowInQueueOrOpen(
                         CraftWindow::GetPrefabPath(workshop->BuildingData->WindowPrefix), workshop->Id);
}

void CraftChainPromotion::UpdateNeeds() {
  // The list is replaced by the orders' needs and the citizens' needs are appended, so nothing is
  // left over from the last time. Listeners are told once both parts are in.
  needs_ = {ordersConsumer_->NeededItems(), ordersConsumer_->NeededProductions()};
  std::ranges::copy(RandomQuestPromotion::NeededItems(), std::back_inserter(needs_.Items));
  std::ranges::copy(RandomQuestPromotion::NeededProductions(), std::back_inserter(needs_.Productions));
  onNeedsUpdated_();
}

void CraftChainPromotion::FillBundles(BundleSet& bundleSet) const {
  // The base adds its own bundles first, then come those of the buttons, the order window and each
  // building with its tooltip.
  RandomQuestChainPromotion::FillBundles(bundleSet);
  bundleSet.FillByAsset(CraftButton::GetPrefabPath(PrefabsPrefix));
  bundleSet.FillByAsset(OrderboardButton::GetPrefabPath(PrefabsPrefix));
  bundleSet.FillByAsset(OrderboardWindow::GetPrefabPath(PrefabsPrefix));
  for (const CreateEntityData& entity : entities) {
    bundleSet.FillByEntityId(entity.Id);
    bundleSet.FillByAsset(TooltipController::GetCustomEntityTooltipPath(entity.Id));
  }
}

void CraftChainPromotion::SetState(PromotionStatus state, bool initial) {
  // The base goes first, since HasEnded and IsActive below are asked about the state it has just
  // been given.
  RandomQuestChainPromotion::SetState(state, initial);
  if (HasEnded()) {
    // The end is handled before the check for activity, because an ended event still has orders,
    // characters and buildings to clear away.
    OrdersManager->Dispose();
    OrdersCharacters->DestroyCharacters();
    return RemoveEntities();
  }
  if (!IsActive()) return;
  // Buildings are placed once: after that their scene ids are in placedEntities, which is also
  // read from the event's variables at construction. A reload with those ids only links them
  // again.
  if (state == PromotionStatus::showed && placedEntities.empty()) PlaceEntities();
  LinkEntities();
  SetUpOrders();
}

// --- The orders

void CraftChainPromotion::SetUpOrders() {
  // SetState may run for several active states, and the flag lets just the first of them through.
  // Slots would otherwise be initialised twice.
  if (std::exchange(hasOrders_, true)) return;
  OrdersManager->InitSlots();
  OrdersCharacters->Init(*OrdersManager, OrderboardStage(), true);
  // Slots already free at the start get their quests here, after the slots and characters exist.
  for (const int slotIndex : OrdersManager->FreeSlotIndexes())
    OrdersManager->ActivateQuestInFreeSlot(slotIndex, OrderboardStage());
}

void CraftChainPromotion::OnNewStage(bool onNewStage) {
  RandomQuestChainPromotion::OnNewStage(onNewStage);
  // The old count is read before it changes, since it marks where the new slots begin.
  const int before = OrdersManager->SlotsCount();
  OrdersManager->SetSlotsCount(ordersCountByStage.at(Stage));
  // When the stage was not newly reached, adjusting the slot count is enough.
  if (!onNewStage) return;
  OrdersCharacters->currentStage = OrderboardStage();
  // Going from 2 to 4 slots fills slots 2 and 3. If the count stays or falls the loop does not
  // run.
  for (int added = before; added < OrdersManager->SlotsCount(); ++added) OnOrderSlotFree(added);
}

void CraftChainPromotion::OnOrderSlotFree(int slotIndex) {
  // The giver is made before the quest is activated, so the slot has its character when the quest
  // comes.
  OrdersCharacters->CreateNewCharacter(slotIndex);
  OrdersManager->ActivateQuestInFreeSlot(slotIndex, OrderboardStage());
}

void CraftChainPromotion::OnOrderboardQuestFinished(const QuestEventData& finished) {
  // With the order window in front, the awards go through it together with the slot they came
  // from. Otherwise they are given directly, so they are not lost when the window is closed.
  if (auto* board = dynamic_cast<OrderboardWindow*>(TheWindows().CurrentWindow().Get()))
    return board->GiveAwards(finished.Quest->Award, finished.Slot->Id);
  AwardController::Instance->GiveAwards(finished.Quest->Award);
}

// --- Its buildings

std::vector<Ptr<Entity>> CraftChainPromotion::PlacedEntities() const {
  std::vector<Ptr<Entity>> found;
  for (const int sceneId : placedEntities) {
    // Ids whose entity is no longer in the city are skipped, so the result can be shorter than
    // placedEntities.
    if (const auto entity = OwnCity().Entities.TryGetEntityBySceneId(sceneId)) found.emplace_back(*entity);
  }
  return found;
}

void CraftChainPromotion::PlaceEntities() {
  for (const CreateEntityData& wanted : entities) {
    const Ptr<Entity> entity = Entity::CreateEntity({.Location = wanted.Location,
                                                     .Position = wanted.Position,
                                                     .Direction = wanted.Direction,
                                                     .SceneId = TheProfile().SceneIDGenerator->GetNew(),
                                                     .EntityId = wanted.Id});
    // The building starts out finished, so the player need not wait for it or build it.
    if (auto* building = entity->As<BuildingEntity>()) building->InitBuildingFinished();
    OwnCity().AddEntity(*entity);
    placedEntities.push_back(entity->SceneId);
  }
  // One request carries all the new scene ids, sent after the loop so that the server hears of the
  // buildings together.
  NetworkController::Instance->SendRequest(
      NetworkRequests::Promotion::PlaceEntitiesRequest(Id, placedEntities));
  LinkEntities();

  // Before that, and in another location, they come with all the others.
  Map& map = TheMap();
  // Drawing by hand is needed only in the player's own city once the game has loaded.
  if (!Vestra::GameLoad::Instance->IsGameLoaded || map.IsFriend) return;
  for (const Ptr<Entity>& entity : PlacedEntities()) {
    if (entity->Location != map.CurrentLocation->Id) continue;
    map.EntityPlaceManager->TryShowEntity(*entity, true);
    map.EntityPlaceManager->PlaceEntityOnMap(*entity);
  }
}

void CraftChainPromotion::LinkEntities() const {
  for (const Ptr<Entity>& entity : PlacedEntities()) {
    // The id on the building is what CraftChainPromotion::Of uses to find the way back from a
    // building to its event.
    if (auto* building = entity->As<BuildingEntity>()) building->SetPromotionId(Id);
  }
}

// What he has begun to make in them is his, as on the server.
void CraftChainPromotion::RemoveEntities() {
  Resources goods;
  for (const Ptr<Entity>& entity : PlacedEntities()) {
    // Goods in work are gathered before the workshop is destroyed, as they could not be read from
    // it afterwards.
    if (const auto* workshop = entity->As<CraftEntity>())
      std::ranges::copy(workshop->GoodsInWork(), std::back_inserter(goods));
    OwnCity().DestroyEntity(*entity);
  }
  // Cleared before the goods are handed over, so a repeated call finds no buildings and collects
  // nothing a second time.
  placedEntities.clear();
  GiveDue(goods, "#EVENT_WORKSHOP_GIFTS");
}

}  // namespace Ostrel
