/*
 * Decides what the back key does in the game. PopLastByBackButton uses up the key while a screen
 * is being left, else asks the view manager. IsAnyScreenTransition tries the board, the object
 * change, the decoration popup, dialogues and the garden in turn, and the first match takes the
 * key.
 */
#include "ui/popups/back_button_controller.h"

#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/events/shop/decoration_popup.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "ui/popups/base_popup.h"
#include "ui/screens/pingmu_guodu.h"

namespace Vestra {

static bool IsShown(std::string_view view) {
  const auto popup = UIViewController::CheckView<BasePopup>(view);
  return popup && popup->IsShown();
}

bool BackButtonController::PopLastByBackButton() {
  return pingmu_guodu::IsLeaving() || _uiViewManager->PopLastByBackButton();
}

bool BackButtonController::IsAnyScreenTransition() {
  if (_screenManager->ScreenState().Get() == ScreenState::MissionGame) {
    _screenManager->Transition(ScreenState::Lobby);
    return true;
  }
  if (IsShown(ChangeObjectController::ViewName)) {
    ChangeObjectController::Instance->CancelChange();
    return true;
  }
  using Decoration = LobbyEventChangeObjectPopup;
  if (IsShown(Decoration::ViewName)) {
    UIViewController::CheckView<Decoration>(Decoration::ViewName)->OnCancelButtonClicked();
    return true;
  }
  // The key is used up without effect, so nothing behind the dialogue reacts to it.
  if (IsShown("FullDialogue") || DialogueController::IsProgress()) return true;
  // Only here does the key go back unused; with a main camera it counts as used even if the garden
  // was not shown.
  if (!CameraController::Main()) return false;
  CameraController::Instance->IsGardenShown.Set(false);
  return true;
}

}  // namespace Vestra
