// The controller's entry for each kind of tutorial.
#include "city/config/entities/entity_data.h"
#include "city/config/resource_type.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/net/requests/network_request.h"
#include "city/quests/bingo/bingo_tutorials.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/library/building_tutorials.h"
#include "city/tutorials/library/feature_tutorials.h"
#include "city/tutorials/library/friend_tutorials.h"
#include "city/tutorials/library/main_quest_tutorials.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "devtools/debug_controller.h"

namespace Ostrel {

using namespace platform;

// --- Once for a player. Whenever the last window closes the HUD asks for the last two, also during loading.

void TutorialController::StartFirstStartTutorialIfNotFinished() {
  // The flag ends repeat calls here, so neither the tutorial nor the server call below runs again
  // for a player who is through with it.
  if (firstStartTutorialFinished) return;
  // The normal way is to wait until the windows are done; with SkipTutorial nothing is played, and
  // the lines below record the tutorial as finished at once.
  if (!DebugController::Instance->SkipTutorial)
    return StartTutorialAfterWindowsShown(New<FirstStartTutorial>());
  // The server is told as well as the local flag set, so that a skipped tutorial counts as done on
  // both sides.
  CityServer().FinishTutorial();
  SetFirstStartTutorialFinished(true);
}

// The alias goes through Ostrel:: because inside this class the plain name means the member
// pointer, not the type that holds the keys. The same holds for the sea order board below.
void TutorialController::StartMainQuestTutorialIfNotFinished() {
  using Once = Ostrel::InTimeTutorialController;
  constexpr int secondMainQuest = 1002;
  // The pointer is tested first because the HUD may ask before the controller exists. Until the
  // quest is finished a call does nothing, and a later one tries again.
  if (InTimeTutorialController && TheQuests().IsQuestFinished(secondMainQuest))
    InTimeTutorialController->StartOneShotInTurn<SecondMainQuestTutorial>(Once::SECOND_MAIN_QUEST);
}

void TutorialController::StartSeaOrderBoardTutorialIfNotFinished() {
  using Once = Ostrel::InTimeTutorialController;
  // An empty result is ordinary here: it means that the player's own city has no such building
  // yet. It is sorted out by the condition below.
  const Ptr<Entity> board = OwnCity().GetEntityBuildingByType(BuildingType::SeaOrderBoard);
  // The order matters, since the cast result is used directly and needs a board. A board still
  // under construction starts nothing; the next call after it is finished does.
  if (InTimeTutorialController && board && board->As<BuildingEntity>()->IsBuildingFinished())
    InTimeTutorialController->StartOneShotInTurn<FirstSeaOrderBoardTutorial>(Once::FIRST_SEA_ORDER_BOARD);
}

// --- Buildings

void TutorialController::EntityShow(int id, std::optional<bool> existing, bool mergeHandClick) {
  // The third argument stays unset, as callers of this entry have no way to give it.
  StartTutorial(New<EntityShowTutorial>(id, existing, std::nullopt, mergeHandClick));
}

void TutorialController::StartBuildPlacedBuilding(int itemId, bool toQueue) {
  // Built before the choice, so whatever the constructor looks up is as of this call, even if the
  // queue gets to the tutorial much later.
  const Tutorial tutorial = New<BuildPlacedBuildingTutorial>(itemId);
  if (toQueue) return QueueTutorial(tutorial);
  StartTutorial(tutorial, true);
}

void TutorialController::StartShowBuilding(Entity& entity) {
  // For a caller that already holds the entity; the overload with an id leaves the search to the
  // tutorial.
  StartTutorial(New<ShowBuildingTutorial>(Ptr<Entity>(entity)));
}
void TutorialController::StartShowBuilding(int entityId) {
  // Handed over even if the tutorial found nothing to show. A caller with several ids to try has
  // to build it and ask IsEmpty first, as EntityShowTutorialWidget does.
  StartTutorial(New<ShowBuildingTutorial>(entityId));
}

void TutorialController::StartShowAnyEntity(EntityClass type, bool finished, bool canBeMapObject) {
  StartTutorial(New<ShowAnyEntityTutorial>(type, finished, canBeMapObject));
}

void TutorialController::StartShowBuildingsForPopulation() {
  StartTutorial(New<ShowBuildingsForPopulationTutorial>());
}
void TutorialController::StartCollectFromBuilding(int entityId) {
  StartTutorial(New<CollectFromBuildingTutorial>(entityId));
}
void TutorialController::StartCollectFromHouse(int itemId) {
  StartTutorial(New<CollectFromHousesTutorial>(itemId));
}

void TutorialController::StartProduction(int entityId, int id, bool isComplete) {
  // The qualifier is needed: without it the name would find this method instead of the tutorial
  // class.
  StartTutorial(New<Ostrel::StartProduction>(entityId, id, isComplete));
}

void TutorialController::StartProductionWithHelp(int id, int productionId) {
  StartTutorial(New<ProductionWithHelpTutorial>(id, productionId));
}

// --- Resources

void TutorialController::ProduceEarn(AwardType currencyType) {
  StartTutorial(New<ProduceEarnTutorial>(currencyType));
}
// AwardType is a scoped enum, so a plain number can only reach this overload and a currency only
// the one above.
void TutorialController::ProduceEarn(int id) { StartTutorial(New<ProduceEarnTutorial>(id)); }
// Wraps the type without an id, so AwardType::item given here ends up as any item, with -1 for its
// id.
void TutorialController::StartResourceTutorial(AwardType type) { StartResourceTutorial(ResourceType(type)); }

void TutorialController::StartResourceTutorial(const ResourceType& resourceType) {
  // Only items carry an id further. An item with id 7 gives 7, an item without an id gives -1, and
  // money gives -1 even if an id was set.
  const int itemId = resourceType.Type == AwardType::item ? resourceType.Id.value_or(-1) : -1;
  StartTutorial(New<ResourceTutorial>(resourceType.Type, itemId, false));
}

// --- The map

void TutorialController::StartShowExpansion(int id) { StartTutorial(New<ShowExpansionTutorial>(id)); }
void TutorialController::OpenLocation(std::string_view id) { StartTutorial(New<TravelTutorial>(id)); }
void TutorialController::StartZoomTutorial() { StartTutorial(New<ZoomTutorial>()); }
void TutorialController::StartMoveEntityTutorial() { StartTutorial(New<MoveEntityTutorial>()); }
void TutorialController::StartRotateEntityTutorial() { StartTutorial(New<RotateEntityTutorial>()); }

// --- Windows

void TutorialController::ShowQuest(int id) { StartTutorial(New<ShowQuestTutorial>(id)); }
void TutorialController::StartBingoShowTutorial() { StartTutorial(New<BingoTutorialShow>(true, false)); }
void TutorialController::StartShowFriendsWindow() { StartTutorial(New<ShowFriendsWindowTutorial>()); }
void TutorialController::StartHelpFriends() { StartTutorial(New<HelpFriendTutorial>()); }
void TutorialController::StartHelpingWill() { StartTutorial(New<HelpWillTutorial>()); }
void TutorialController::StartAddRandomFriend() { StartTutorial(New<AddRandomFriendTutorial>()); }
void TutorialController::StartShowConnectFB() { StartTutorial(New<ShowConnectFB>()); }
void TutorialController::StartSwitchMusicTutorial() { StartTutorial(New<SwitchMusicTutorial>()); }

}  // namespace Ostrel
