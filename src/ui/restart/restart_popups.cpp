/*
 * Connects the buttons of two popups: one quits the application, the other leaves the running game
 * for the title scene.
 */
#include "ui/restart/restart_popups.h"

#include "platform/object/described.h"
#include "platform/scenes/application.h"
#include "savedata/document/user_profile_save_controller.h"
#include "scene/scene_game.h"
#include "scene/text_binding.h"
#include "social/guilds/chat/chat_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ExitGamePopup) {
  BASE(BasePopup);
  FIELDS(_buttonYes);
}
DESCRIBE(DialogPlatformLoginSuccessPopup) {
  BASE(BasePopup);
  FIELDS(_buttonOK, _textMsg, _textTitle, _textOK);
}

void ExitGamePopup::Construct() {
  _buttonYes->OnClick.Add(this, [] { Application::Quit(); });
}

void DialogPlatformLoginSuccessPopup::Construct() {
  _buttonOK->OnClick.Add(this, [this] {
    // Chat is left and the profile saved before the load of the title begins. There may be no chat
    // at all, hence the test.
    if (ChatController::Instance) ChatController::Instance->Logout();
    UserProfileSaveController::SaveBeforeLeaving();
    SceneGame::LoadTitleScene().OwnedBy(this);
  });
}

void DialogPlatformLoginSuccessPopup::Show(std::string_view termTitle, std::string_view termMsg) {
  // Clears the other views first, and fills in the texts before the popup appears.
  _viewManager->HideAll();
  AppUtils::I2Format(_textMsg, termMsg);
  AppUtils::I2Format(_textTitle, termTitle);
  AppUtils::I2Format(_textOK, "Dialog_OK");
  BasePopup::Show();
}

}  // namespace Vestra
