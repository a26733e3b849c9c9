/*
 * Decides what the help button of an exercise does and says. GetHelpButtonAction looks up the
 * exercise's type and calls the help function registered for it, which returns a callback and
 * starts nothing itself. The callback, once run, starts a tutorial, opens a window or changes the
 * screen or location. Whatever is read outside the callback is fixed when the button is asked for
 * its action; whatever is read inside is looked up at the click. An empty callback means that
 * there is no help to offer.
 */
#include "city/quests/quest_help.h"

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
#include "city/quests/exercises/exercise_kinds.h"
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

// Looks the entity up by its id again, because it may be gone by the time the scrolling ends.
void ZoomInOn(int entityId) {
  if (const Ptr<Entity> entity = TStepToClickBuilding::FindEntityById(entityId))
    TheCamera().ZoomCameraToMin(entity->IsometricData->Position(), 1);
}

int IdOf(const Exercise& task) { return task.Description->ItemId; }

// Binds a method of the tutorial controller to its arguments. They are copied, since the callback
// runs after the help function has returned, and the controller itself is fetched only then.
template <class... Parameters, class... Arguments>
Vestra::Callback<> Guiding(void (TutorialController::*start)(Parameters...), Arguments... arguments) {
  return Doing([=] { (TheTutorials().*start)(arguments...); });
}

// The tutorial is created inside the callback, so each click gets a new one and nothing is built
// for a button that is not pressed.
template <class Kind, class... Arguments>
Vestra::Callback<> Starting(Arguments... arguments) {
  return Doing([=] { TheTutorials().StartTutorial(New<Kind>(arguments...)); });
}

void EnterMainBoard(Vestra::ItemType wanted) {
  // The board must be initialised before the popup about one of its items is shown. A default
  // ItemType means that no item is wanted, and then the popup is left out.
  Vestra::MergeBoardController::Instance->Init(Vestra::MergeBoardIdent::Main);
  if (wanted != Vestra::ItemType{}) Vestra::ItemInfoPopup::CheckAndShow(wanted);
}

}  // namespace

void ShowEntity(int entityId) {
  TheTutorials().EntityShow(entityId);
  // If EntityShow has left no tutorial active, there is no zoom to wait for.
  if (TheTutorials().IsActive()) {
    CameraBehaviour& camera = TheCamera();
    // Zooms once, after the first completed scroll. If the tutorial finishes before that, the
    // subscription ends, so a later scroll by the player does not set off the zoom.
    ValuesOf(camera.OnScrollComplete, camera)
        .Until(ValuesOf(TheTutorials().OnTutorialFinished, TheTutorials()))
        .First()
        .Subscribe(camera, [entityId] { ZoomInOn(entityId); });
  }
}

// The steps are chained through callbacks: the windows close, then the screen changes, and only
// then is the board entered. The wanted item is carried by value through both lambdas.
void LeadToMainBoard(Vestra::ItemType wanted) {
  const Ref<Vestra::ScreenController> screens = Vestra::ScreenController::Instance;
  TheWindows().CloseAllWindows({screens, [screens, wanted] {
                                  screens->Transition(ScreenState::MissionGame,
                                                      {screens, [wanted] { EnterMainBoard(wanted); }});
                                }});
}

// --- To what he gathers and earns

Vestra::Callback<> ExerciseHelp::FindItem(Exercise& task) {
  const Ptr<ItemData> item = TheDataBase().GetItemData(task.Description->ItemId);
  // An item that the database does not have gets no help, and so does a source not listed below.
  if (!item) return {};
  switch (item->Source) {
    using enum ItemSource;
    case Ask:
      // The callback holds a reference to the exercise and reads its count at the click, so the
      // request window shows the progress of that moment. A missing count is taken as 0 and a
      // missing goal as 1.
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

Vestra::Callback<> ExerciseHelp::EarnGoods(Exercise&) {
  // No particular material is asked for, so -1 stands where FindItem passes the id of an item.
  return Starting<ResourceTutorial>(AwardType::material, -1, false);
}
Vestra::Callback<> ExerciseHelp::EarnMoney(Exercise&) {
  return Starting<ResourceTutorial>(AwardType::money, -1, false);
}
Vestra::Callback<> ExerciseHelp::MainBoard(Exercise&) {
  return Doing([] { LeadToMainBoard(); });
}

Vestra::Callback<> ExerciseHelp::Production(Exercise& task) {
  using Asked = class Production;
  // One id holds both the building and the item, and the two static functions take it apart.
  // Inside this method its own name hides the class Production, which is why the alias above says
  // "class". The last argument is true only for MakeProduction.
  const int id = IdOf(task);
  return Guiding(&TutorialController::StartProduction, Asked::GetBuildingIdFromProductionId(id),
                 Asked::GetItemIdFromProductionId(id),
                 task.Description->Type == ExerciseType::MakeProduction);
}

Vestra::Callback<> ExerciseHelp::Craft(Exercise& task) {
  const int id = IdOf(task);
  // The craft's row names the building to go to. It is read here, not at the click, and the id
  // must be that of a known craft.
  return Guiding(&TutorialController::StartProduction, TheDataBase().GetCraftData(id)->EntityId, id, false);
}

// --- To buildings

Vestra::Callback<> ExerciseHelp::ShowBuilding(Exercise& task) {
  return Starting<EntityShowTutorial>(task.AnaliticsEntityId(), false);
}
Vestra::Callback<> ExerciseHelp::PlaceEntity(Exercise& task) {
  return Doing([id = IdOf(task)] { TheTutorials().StartBuildPlacedBuilding(id); });
}
Vestra::Callback<> ExerciseHelp::Upgrade(Exercise& task) {
  return Doing([id = IdOf(task)] { TheTutorials().StartShowBuilding(id); });
}
Vestra::Callback<> ExerciseHelp::FillShop(Exercise& task) {
  // An id of 0 means that the exercise names no shop, so the way leads to any building of the
  // Business class.
  return IdOf(task) != 0
             ? Upgrade(task)
             : Guiding(&TutorialController::StartShowAnyEntity, EntityClass::Business, true, true);
}
Vestra::Callback<> ExerciseHelp::CollectFromBuilding(Exercise& task) {
  return Guiding(&TutorialController::StartCollectFromBuilding, IdOf(task));
}
Vestra::Callback<> ExerciseHelp::CollectFromHouse(Exercise& task) {
  return Guiding(&TutorialController::StartCollectFromHouse, IdOf(task));
}
Vestra::Callback<> ExerciseHelp::Population(Exercise&) {
  return Guiding(&TutorialController::StartShowBuildingsForPopulation);
}
Vestra::Callback<> ExerciseHelp::Party(Exercise& task) {
  // The id is that of an event; the building to show comes from the event's row, which must exist.
  return Starting<EntityShowTutorial>(TheDataBase().GetEventDataById(IdOf(task))->EntityId);
}

// --- To the land

Vestra::Callback<> ExerciseHelp::Expansion(Exercise& task) {
  // With an id of 0 no particular expansion is asked for, and a general tutorial takes the place
  // of the one for a single expansion.
  return IdOf(task) != 0 ? Guiding(&TutorialController::StartShowExpansion, IdOf(task))
                         : Starting<ShowManyExpansionsTutorial>(1);
}
Vestra::Callback<> ExerciseHelp::Junk(Exercise& task) {
  return IdOf(task) != 0 ? Starting<ObstacleTutorial>(IdOf(task)) : Starting<ObstacleTutorial>();
}
Vestra::Callback<> ExerciseHelp::Obstacle(Exercise& task) {
  return Starting<RemoveSpecificObstacleTutorial>(IdOf(task));
}
Vestra::Callback<> ExerciseHelp::Location(Exercise& task) {
  return Guiding(&TutorialController::OpenLocation, task.Description->LocationId);
}
Vestra::Callback<> ExerciseHelp::Zone(Exercise& task) {
  return Starting<OpenExpeditionZoneTutorial>(task.Description->LocationId, IdOf(task));
}
Vestra::Callback<> ExerciseHelp::MoveEntity(Exercise&) {
  return Guiding(&TutorialController::StartMoveEntityTutorial);
}
Vestra::Callback<> ExerciseHelp::RotateEntity(Exercise&) {
  return Guiding(&TutorialController::StartRotateEntityTutorial);
}
Vestra::Callback<> ExerciseHelp::Zoom(Exercise&) { return Guiding(&TutorialController::StartZoomTutorial); }
Vestra::Callback<> ExerciseHelp::Music(Exercise&) {
  return Guiding(&TutorialController::StartSwitchMusicTutorial);
}

// --- To quests and friends

Vestra::Callback<> ExerciseHelp::QuestInLocation(Exercise& task) {
  // The building is found through the first exercise of the quest in question, so that quest must
  // exist and have at least one. All of this is looked up at the click. If the building stands in
  // another location, the click only starts loading that location and does not point the building
  // out.
  return Doing([questId = IdOf(task)] {
    const int entityId = TheGlobalQuests().GetQuestDescription(questId)->Exercises.front()->ItemId;
    const Ptr<Entity> entity = OwnCity().GetEntityByEntityId(entityId);
    if (!entity) return;
    if (entity->Location == TheMap().CurrentLocation->Id) return TheTutorials().StartShowBuilding(*entity);
    TheLoader().LoadLocationAsync(entity->Location);
  });
}

// Before the board of sea orders stands the way leads to its site, or to the shop. On an expedition there is
// no button for it.
Vestra::Callback<> ExerciseHelp::Order(Exercise&) {
  // The board is looked up at the click, so the way follows what has been built since the button
  // was shown.
  return Doing([] {
    const Ptr<Entity> board = OwnCity().GetEntityBuildingByType(BuildingType::SeaOrderBoard);
    // The null check must come first, since the second test uses the board. A board still under
    // construction is treated like a missing one.
    if (!board || !board->As<BuildingEntity>()->IsBuildingFinished())
      return TheTutorials().StartBuildPlacedBuilding(
          EntitySearchEngine{.buildingType = BuildingType::SeaOrderBoard}.FindInDB()->Id);
    if (board->Location == TheMap().CurrentLocation->Id || TheMap().IsExpedition())
      return TheTutorials().StartShowBuilding(*board);
    // The button is passed as a function that finds it, so it is looked up when the tutorial needs
    // it and not when the tutorial is created.
    TheTutorials().StartTutorial(
        New<ButtonHudClickTutorial>([] { return HudTutorialStep::Find(HudPath::Ship); }, 90));
  });
}

Vestra::Callback<> ExerciseHelp::HelpFriends(Exercise&) {
  return Guiding(&TutorialController::StartHelpFriends);
}
Vestra::Callback<> ExerciseHelp::VisitFriends(Exercise&) {
  return Guiding(&TutorialController::StartHelpingWill);
}
Vestra::Callback<> ExerciseHelp::AddFriend(Exercise&) {
  // Checked when the action is asked for, not at the click: with no recommended friends there is
  // no action at all.
  if (TheSocial().RecommendedFriends().empty()) return {};
  return Guiding(&TutorialController::StartAddRandomFriend);
}

// --- The button

Vestra::Callback<> Exercise::GetHelpButtonAction() {
  // Both a type without an entry and an entry without a help function give an empty callback.
  const auto kind = ExerciseKind::Of(Description->Type);
  return kind && kind->help ? kind->help(*this) : Vestra::Callback<>();
}

std::string Exercise::GetHelpButtonText() const {
  // The item is looked up only for types that ask for one; for others the id may mean something
  // else, such as a building or a quest.
  const Ptr<ItemData> item = AsksForItem(Description->Type) ? TheDataBase().GetItemData(ItemId()) : nullptr;
  // Matches the Ask case of FindItem, where the click opens a request to friends instead of
  // showing a place.
  if (item && item->Source == ItemSource::Ask) return Localization::Loc("#ASK_FRIENDS");
  const bool isNamedGo = Description->Type == ExerciseType::CompleteQuest ||
                         Description->Type == ExerciseType::CompleteQuestInLocation;
  return Localization::Loc(isNamedGo ? "#BTN_GO" : "#SHOW");
}

}  // namespace Ostrel
