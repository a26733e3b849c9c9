#include "ui/popups/back_button_controller.h"

#include "lobby/events/shop/decoration_popup.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

bool BackButtonController::IsAnyScreenTransition() {
  if (_screenManager->ScreenState().Get() == ScreenState::MissionGame) {
    _screenManager->Transition(ScreenState::Lobby);
    return true;
  }
  const auto decoration =
      UIViewController::CheckView<LobbyEventChangeObjectPopup>(LobbyEventChangeObjectPopup::ViewName);
  if (decoration && decoration->IsShown()) {
    decoration->OnCancelButtonClicked();
    return true;
  }
  const auto dialogue = UIViewController::CheckView<BasePopup>("FullDialogue");
  return dialogue && dialogue->IsShown();
}

}  // namespace Vestra
