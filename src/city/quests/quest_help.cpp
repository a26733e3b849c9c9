#include "city/quests/quest_help.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/localization.h"
#include "city/economy/entity_controller.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/exercises/exercise.h"
#include "city/quests/quest_buildings.h"
#include "city/windows/window_manager.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/info/item_info_popup.h"
#include "ui/screens/screen_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::ScreenState;

namespace {

// It may be gone by the time that the windows have closed.
void LookAt(int entityId) {
  const Ptr<Entity> entity =
      ProfileController::Instance->EntityController->GetEntityByEntityId(entityId, false);
  if (!entity || !IsInSight(*entity)) return;
  const Ref<CameraBehaviour> camera = MapController::Instance->CameraBehaviour;
  const Vestra::Vector2i cell = entity->IsometricData->Position();
  camera->ConstSpeedScrollCameraTo(cell, {camera, [camera, cell] { camera->ZoomCameraToMin(cell, 1); }});
}

void EnterMainBoard(Vestra::ItemType wanted) {
  Vestra::MergeBoardController::Instance->Init(Vestra::MergeBoardIdent::Main);
  if (wanted != Vestra::ItemType{}) Vestra::ItemInfoPopup::CheckAndShow(wanted);
}

}  // namespace

// TODO(tutorials): TutorialController's EntityShow leads there, and to the shop or the warehouse when it does
// not stand on the map; its hand taps the merge button for the entity 3053
void ShowEntity(int entityId) {
  UIController::Instance->WindowManager->CloseAllWindows(
      {ProfileController::Instance, [entityId] { LookAt(entityId); }});
}

void LeadToMainBoard(Vestra::ItemType wanted) {
  const Ref<Vestra::ScreenController> screens = Vestra::ScreenController::Instance;
  UIController::Instance->WindowManager->CloseAllWindows(
      {screens, [screens, wanted] {
         screens->Transition(ScreenState::MissionGame, {screens, [wanted] { EnterMainBoard(wanted); }});
       }});
}

// TODO(tutorials): every other type of task starts the tutorial that leads to it
// TODO(city_social): items that friends give open the window that asks them
Vestra::Callback<> Exercise::GetHelpButtonAction() {
  const bool isDoneOnBoard =
      Description->Type == ExerciseType::HaveMoney || Description->Type == ExerciseType::MergeQuest;
  if (!isDoneOnBoard) return {};
  return {this, [] { LeadToMainBoard(); }};
}

std::string Exercise::GetHelpButtonText() const {
  const Ptr<ItemData> item =
      AsksForItem(Description->Type) ? DataBaseController::Instance->GetItemData(ItemId()) : nullptr;
  if (item && item->Source == ItemSource::Ask) return Localization::Loc("#ASK_FRIENDS");
  const bool isNamedGo = Description->Type == ExerciseType::CompleteQuest ||
                         Description->Type == ExerciseType::CompleteQuestInLocation;
  return Localization::Loc(isNamedGo ? "#BTN_GO" : "#SHOW");
}

}  // namespace Ostrel
