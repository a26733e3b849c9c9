#include "city/quests/exercises/signal_exercise.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/locations_db.h"
#include "city/config/prices/disaster_db.h"
#include "city/config/progress/events_db.h"
#include "city/economy/disaster_controller.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/building_entity.h"
#include "city/map/expeditions/expedition_path_manager.h"
#include "city/map/expeditions/zone_manager.h"
#include "city/map/map.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/exercises/city_exercises.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_manager.h"
#include "city/quests/quest_utils.h"
#include "city/quests/sea_order_board/sea_order_board_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "core/behaviours/game_load.h"

namespace Ostrel {

using namespace platform;

namespace {

// A club that was upgraded holds its party under another id.
bool IsPartyOfUpgradedClub(int started, int asked) {
  const DataBaseController& tables = TheDataBase();
  const Ptr<ClubEvent> party = tables.GetEventDataById(started), wanted = tables.GetEventDataById(asked);
  return party && wanted && party->EntityId != wanted->EntityId &&
         tables.EntitiesDB.Get(party->EntityId).IsUpgradeOf(wanted->EntityId);
}

}  // namespace

void SignalExercise::CountIf(bool isMeant) {
  if (!isMeant) return;
  if (isCounted_) return CountOne();
  Changed(true);
}

void SignalExercise::CountOwn(Event<int>& signal) {
  Listen(signal, [this](int id) { CountIf(id == ItemId()); });
}

void SignalExercise::CountOwnOrAny(Event<int>& signal) {
  Listen(signal, [this](int id) { CountIf(IsAboutAnyOr(id)); });
}

std::optional<float> SignalExercise::CalculateItemPrice() const {
  return priced_ == Priced::ByUnit ? QuestUtils::GetDefaultItemPrice(*Description) : std::nullopt;
}

std::string SignalExercise::ToString() const {
  const std::string text = Exercise::ToString();
  return track_ == &SignalExercise::CompleteQuest ? Format("{} {}", ItemId(), text) : text;
}

// --- Buildings and the map

// Only new ones count. A decoration is finished when it is put down.
void SignalExercise::BuildBuilding() {
  const auto count = [this](Entity& entity) { CountIf(entity.Id() == ItemId()); };
  if (TheDataBase().EntitiesDB.Get(ItemId()).Type == EntityType::Decor)
    return Listen(OwnCity().OnEntityAdd, count);
  Listen(TheEvents().OnBuildingFinished, count);
}

void SignalExercise::HaveBuildingStep() {
  for (const auto& entity : OwnCity().Entities) {
    const auto* building = entity->As<BuildingEntity>();
    if (building && building->Id() == ItemId() && building->CurrentBuildStepNumber() > 0)
      return Changed(true);
  }
  Listen(TheEvents().OnBuildingStepFinished,
         [this](BuildingEntity& building) { CountIf(building.Id() == ItemId()); });
}

void SignalExercise::FillShop() { CountOwnOrAny(TheEvents().OnFillShop); }
void SignalExercise::CollectFromBuilding() { CountOwnOrAny(TheEvents().OnCollectFromBuilding); }
void SignalExercise::CraftStart() { CountOwn(TheEvents().OnCraftStart); }

// The house that the row names is only the one that help points at.
void SignalExercise::CollectFromHouse() {
  Listen(TheEvents().OnCollectFromHouse, [this] { CountOne(); });
}

void SignalExercise::StartProduction() {
  Listen(TheEvents().OnProductionStart, [this](int entity, int production) {
    CountIf(entity == Production::GetBuildingIdFromProductionId(ItemId()) &&
            production == Production::GetItemIdFromProductionId(ItemId()));
  });
}

void SignalExercise::FireExtinguish() {
  Listen(TheProfile().DisasterController->OnDisasterCure,
         [this](const DisasterData& disaster) { CountIf(disaster.DisasterType == DisasterType::fire); });
}

void SignalExercise::RotateEntity() {
  Listen(OwnCity().OnEntitieRotate, [this](Entity& entity) { CountIf(IsAboutAnyOr(entity.Id())); });
}

void SignalExercise::MoveEntity() {
  Listen(OwnCity().OnEntityMove, [this](Entity& entity) { CountIf(IsAboutAnyOr(entity.Id())); });
}

void SignalExercise::HaveParty() {
  Listen(TheEvents().OnStartEvent,
         [this](int party) { CountIf(party == ItemId() || IsPartyOfUpgradedClub(party, ItemId())); });
}

// --- The controls

void SignalExercise::SwitchMusic() {
  Listen(TheClientSettings().OnMusicChange, [this] { Changed(true); });
}

void SignalExercise::Fullscreen() {
  Listen(TheEvents().OnFullscreenChanged, [this] { Changed(true); });
}

// --- Other locations

void SignalExercise::ExpeditionLocationOpened() {
  auto& game = *Vestra::GameLoad::Instance;
  if (game.IsGameLoaded) return WaitForLocation();
  Listen(game.OnGameLoaded, [this] { WaitForLocation(); });
}

void SignalExercise::WaitForLocation() {
  if (TheMap().CurrentLocation->Id == Description->LocationId) return CountOne();
  Listen(TheMap().OnLocationLoaded, [this](const std::string& location, bool ofFriend) {
    CountIf(!ofFriend && location == Description->LocationId);
  });
}

void SignalExercise::CharacterAnimation() { CountOwn(TheEvents().OnExpeditionCharaterAnimationFinished); }

// The land tells what is open when the player enters it, and what opens while he is there. A task that he is
// given in the meantime must look for itself: of an obstacle that he clears first nobody will ever tell.
void SignalExercise::OpenExpeditionZone() {
  const Ptr<ZoneManager> zones = TheMap().ZoneManager;
  const auto* zone = zones && !Description->IsTrigger ? zones->GetZoneData(ItemId()) : nullptr;
  if (zone && !zone->IsLockedByEntity()) CountOne();
  if (!IsFinished()) CountOwn(TheEvents().OnExpeditionZoneOpened);
}

void SignalExercise::ObstaclePathAwailable() {
  if (!Description->IsTrigger) {
    const Ptr<Entity> obstacle = RemoveSpecificObstacle::GetEntity(ItemId());
    const Ptr<ZoneManager> zones = TheMap().ZoneManager;
    if (!obstacle) return SetCount(Need());
    if (zones && zones->pathManager->IsEntityAvailable(*obstacle)) CountOne();
    if (IsFinished()) return;
  }
  Listen(TheEvents().OnExpeditionObstaclePathAwailable, [this](int editorId) {
    Log("debug: OnExpeditionObstaclePathAwailable{}", editorId);
    CountIf(editorId == ItemId());
  });
}

// A location opens with the last quest of its chain.
void SignalExercise::OpenLocation() {
  const Ptr<LocationData> location = TheDataBase().GetLocationData(IntToLocationId(ItemId()));
  if (location->Quests.empty()) Raise("A task opens the location {}, which has no quests", location->Id);
  WaitForQuest(location->Quests.back(), true);
}

// --- Friends

// Nobody is left waiting for more new friends than are suggested to him.
void SignalExercise::AddRandomFriend() {
  SocialController& social = TheSocial();
  if (std::ssize(social.RecommendedFriends()) < Need() - Count().value_or(0)) return SetCount(Need());
  Listen(social.OnFriendStatusChanged, [this](Friend&, FriendStatus before, FriendStatus now) {
    CountIf(before == FriendStatus::Recommended && now == FriendStatus::SendRequestPending);
  });
}

void SignalExercise::HelpFriends() { CountOwnOrAny(TheEvents().OnHelpFriend); }

void SignalExercise::VisitFriends() {
  Listen(FriendProfileController::Instance->OnFriendProfileLoaded, [this] { CountOne(); });
}

// --- Milestones

void SignalExercise::WaitForQuest(int questId, bool mayBeOver) {
  QuestManager& quests = TheQuests();
  if (FinishIf(mayBeOver && quests.IsQuestFinished(questId))) return;
  Listen(quests.OnQuestFinished, [this, questId](int finished) { CountIf(finished == questId); });
}

void SignalExercise::CompleteQuest() { WaitForQuest(ItemId(), !Description->IsTrigger); }

void SignalExercise::CompleteOrder() {
  Listen(TheProfile().SeaOrderBoard->OrdersManager->OnQuestFinished, [this] { CountIf(true); });
}

void SignalExercise::QuestReady() { CountOwn(TheGlobalQuests().OnQuestEvent); }
void SignalExercise::QuestShowed() { CountOwn(TheGlobalQuests().OnQuestViewed); }
void SignalExercise::ItemLimitReached() { CountOwn(TheInventory().OnLimitReached); }

void SignalExercise::LevelReached() {
  Listen(TheProfile().Level->OnLevelChanged, [this](int level) { CountIf(level == ItemId()); });
}

void SignalExercise::EnergyMaxReached() {
  for (const Ptr<Energy>& pool : {TheProfile().Energy, TheProfile().ExpeditionEnergy})
    Listen(pool->OnEnergyLimitReached,
           [this](AwardType type) { CountIf(static_cast<int>(type) == ItemId()); });
}

}  // namespace Ostrel
