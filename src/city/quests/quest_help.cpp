#include "city/quests/quest_help.h"

#include "app/main_controller.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/craft_db.h"
#include "city/config/goods/items_db.h"
#include "city/config/ground/locations_db.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/events_db.h"
#include "city/config/quests/quest_description.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/exercises/exercise.h"
#include "city/quests/global_quest_manager.h"
#include "city/social/social_controller.h"
#include "city/social/windows/request_help_window.h"
#include "city/tutorials/entity_search_engine.h"
#include "city/tutorials/library/building_tutorials.h"
#include "city/tutorials/library/feature_tutorials.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/steps/map_steps.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/window_manager.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/info/item_info_popup.h"
#include "ui/screens/screen_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::ScreenState;

namespace {

void ZoomInOn(int entityId) {
  if (const Ptr<Entity> entity = TStepToClickBuilding::FindEntityById(entityId))
    TheCamera().ZoomCameraToMin(entity->IsometricData->Position(), 1);
}

void GoToBuildingOfQuest(int questId) {
  const int entityId = TheGlobalQuests().GetQuestDescription(questId)->Exercises.front()->ItemId;
  const Ptr<Entity> entity = OwnCity().GetEntityByEntityId(entityId);
  if (!entity) return;
  if (entity->Location == TheMap().CurrentLocation->Id) return TheTutorials().StartShowBuilding(*entity);
  TheLoader().LoadLocationAsync(entity->Location);
}

// Before it stands the way leads to its site, or to the shop.
void ShowSeaOrderBoard() {
  const Ptr<Entity> board = OwnCity().GetEntityBuildingByType(BuildingType::SeaOrderBoard);
  if (!board || !board->As<BuildingEntity>()->IsBuildingFinished())
    return TheTutorials().StartBuildPlacedBuilding(
        EntitySearchEngine{.buildingType = BuildingType::SeaOrderBoard}.FindInDB()->Id);
  if (board->Location == TheMap().CurrentLocation->Id) return TheTutorials().StartShowBuilding(*board);
  TheTutorials().StartTutorial(
      New<ButtonHudClickTutorial>([] { return HudTutorialStep::Find(HudPath::Ship); }, 90));
}

template <class... Parameters, class... Arguments>
Vestra::Callback<> Guiding(void (TutorialController::*start)(Parameters...), Arguments... arguments) {
  return Doing([=] { (TheTutorials().*start)(arguments...); });
}

template <class Kind, class... Arguments>
Vestra::Callback<> Starting(Arguments... arguments) {
  return Doing([=] { TheTutorials().StartTutorial(New<Kind>(arguments...)); });
}

Vestra::Callback<> HelpToFindItem(Exercise& task) {
  const Ptr<ItemData> item = TheDataBase().GetItemData(task.Description->ItemId);
  if (!item) return {};
  switch (item->Source) {
    using enum ItemSource;
    case Ask:
      return {task, [asking = Ref(task), id = item->Id] {
                RequestHelpWindow::OpenWindow(
                    {id, asking->Count().value_or(0), asking->Description->Value.value_or(1)});
              }};
    case Craft:
    case Colledge:
    case University:
    case Ticket:
    case Orderboard:
    case SeaOrderBoard:
    case PromotionCraft:
    case Drop:
      return Starting<ResourceTutorial>(AwardType::item, item->Id, false);
    case Earn:
      return Starting<ProduceEarnTutorial>(item->Id);
    case FriendDrop:
      return Guiding(&TutorialController::StartHelpFriends);
    case ExpeditionDrop:
      return Starting<ExpeditionDropTutorial>(AwardType::item, task.Description->LocationId, item->Id);
    default:
      return {};
  }
}

void EnterMainBoard(Vestra::ItemType wanted) {
  Vestra::MergeBoardController::Instance->Init(Vestra::MergeBoardIdent::Main);
  if (wanted != Vestra::ItemType{}) Vestra::ItemInfoPopup::CheckAndShow(wanted);
}

}  // namespace

void ShowEntity(int entityId) {
  TheTutorials().EntityShow(entityId);
  if (TheTutorials().IsActive()) {
    CameraBehaviour& camera = TheCamera();
    ValuesOf(camera.OnScrollComplete, camera)
        .Until(ValuesOf(TheTutorials().OnTutorialFinished, TheTutorials()))
        .First()
        .Subscribe(camera, [entityId] { ZoomInOn(entityId); });
  }
}

void LeadToMainBoard(Vestra::ItemType wanted) {
  const Ref<Vestra::ScreenController> screens = Vestra::ScreenController::Instance;
  TheWindows().CloseAllWindows({screens, [screens, wanted] {
                                  screens->Transition(ScreenState::MissionGame,
                                                      {screens, [wanted] { EnterMainBoard(wanted); }});
                                }});
}

Vestra::Callback<> Exercise::GetHelpButtonAction() {
  if (AsksForItem(Description->Type)) return HelpToFindItem(*this);
  const DataBaseController& tables = TheDataBase();
  const int id = ItemId();
  switch (Description->Type) {
    using enum ExerciseType;
    case HaveMoney:
    case MergeQuest:
      return Doing([] { LeadToMainBoard(); });
    case CollectGoods:
    case EarnGoods:
      return Starting<ResourceTutorial>(AwardType::material, -1, false);
    case CollectMoney:
    case EarnMoney:
      return Starting<ResourceTutorial>(AwardType::money, -1, false);

    case HaveBuilding:
    case HaveColliseum:
    case HavePyramid:
    case HaveSpas:
      return Starting<EntityShowTutorial>(AnaliticsEntityId(), false);
    case BuildBuilding:
    case BuildBuildingProduction:
    case BuildDecoration:
    case HaveEntity:
    case HaveDecoration:
    case HaveBuildingStep:
      return Doing([id] { TheTutorials().StartBuildPlacedBuilding(id); });
    case UpgradeBuilding:
      return Doing([id] { TheTutorials().StartShowBuilding(id); });
    case FillShop:
      return id != 0 ? Doing([id] { TheTutorials().StartShowBuilding(id); })
                     : Guiding(&TutorialController::StartShowAnyEntity, EntityClass::Business, true, true);
    case CollectFromBuilding:
      return Guiding(&TutorialController::StartCollectFromBuilding, id);
    case CollectFromHouse:
      return Guiding(&TutorialController::StartCollectFromHouse, id);
    case MakePopulation:
      return Guiding(&TutorialController::StartShowBuildingsForPopulation);
    case MakeProduction:
    case StartProduction:
      return Guiding(&TutorialController::StartProduction, Production::GetBuildingIdFromProductionId(id),
                     Production::GetItemIdFromProductionId(id), Description->Type == MakeProduction);
    case CraftStart:
      return Guiding(&TutorialController::StartProduction, tables.GetCraftData(id)->EntityId, id, false);
    case HaveParty:
    case LaunchParty:
      return Starting<EntityShowTutorial>(tables.GetEventDataById(id)->EntityId);

    case HaveExpansion:
      return id != 0 ? Guiding(&TutorialController::StartShowExpansion, id)
                     : Starting<ShowManyExpansionsTutorial>(1);
    case ClearJunk:
      return id != 0 ? Starting<ObstacleTutorial>(id) : Starting<ObstacleTutorial>();
    case RemoveSpecificObstacle:
      return Starting<RemoveSpecificObstacleTutorial>(id);
    case ExpeditionLocationOpened:
      return Guiding(&TutorialController::OpenLocation, Description->LocationId);
    case OpenExpeditionZone:
      return Starting<OpenExpeditionZoneTutorial>(Description->LocationId, id);
    case MoveEntity:
      return Guiding(&TutorialController::StartMoveEntityTutorial);
    case RotateEntity:
      return Guiding(&TutorialController::StartRotateEntityTutorial);
    case SwitchZoom:
      return Guiding(&TutorialController::StartZoomTutorial);
    case SwitchMusic:
      return Guiding(&TutorialController::StartSwitchMusicTutorial);

    case CompleteQuestInLocation:
      return Doing([id] { GoToBuildingOfQuest(id); });
    case CompleteOrder:
      return Doing(&ShowSeaOrderBoard);
    case HelpFriends:
      return Guiding(&TutorialController::StartHelpFriends);
    case VisitFriends:
      return Guiding(&TutorialController::StartHelpingWill);
    case AddFriend:
      if (TheSocial().RecommendedFriends().empty()) return {};
      return Guiding(&TutorialController::StartAddRandomFriend);
    default:
      return {};
  }
}

std::string Exercise::GetHelpButtonText() const {
  const Ptr<ItemData> item = AsksForItem(Description->Type) ? TheDataBase().GetItemData(ItemId()) : nullptr;
  if (item && item->Source == ItemSource::Ask) return Localization::Loc("#ASK_FRIENDS");
  const bool isNamedGo = Description->Type == ExerciseType::CompleteQuest ||
                         Description->Type == ExerciseType::CompleteQuestInLocation;
  return Localization::Loc(isNamedGo ? "#BTN_GO" : "#SHOW");
}

}  // namespace Ostrel
