/*
 * Popups for leaving the game on this device, for entering a code and for a closing word of
 * thanks, each wiring its button to its own handler. Leaving asks the player to type the
 * identifier on display: a match logs out, clears the identifier and has the saved profiles
 * deleted, while a mismatch brings a toast.
 */
#include "ui/settings/account_popups.h"

#include "backend/logins/login_platform_controller.h"
#include "core/reactive/click_streams.h"
#include "core/widgets/bubbleup_notice.h"
#include "platform/object/described.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_profile_save_controller.h"
#include "scene/text_binding.h"
#include "ui/restart/restart_popups.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GameLeavePopup) {
  BASE(BasePopup);
  FIELDS(Text_Desc, Btn_DeleteAccount, Input_Uid);
}
DESCRIBE(TransferStartPopup) {
  BASE(BasePopup);
  FIELDS(Input_Code, Btn_Submit);
}
DESCRIBE(TransferThanksPopup) {
  BASE(BasePopup);
  FIELDS(Btn_OK);
}

void GameLeavePopup::Construct() {
  Btn_DeleteAccount->OnClick.Add(this, [this] { OnDeleteAccountButtonClicked(); });
}

void GameLeavePopup::Show(bool instantAction, const ViewArguments& args) {
  BasePopup::Show(instantAction, args);
  // This is a copy, so the text shown and the later comparison use the same identifier even if the
  // controller's changes meanwhile.
  uid = UidController::Instance->Id;
  AppUtils::I2Format(Text_Desc, "Popup_deleteAccount_desc_0", uid);
  disabled = false;
}

void GameLeavePopup::OnDeleteAccountButtonClicked() {
  if (!disabled) TryDeleteAccount();
}

void GameLeavePopup::TryDeleteAccount() {
  disabled = true;
  const std::string& typed = Input_Uid->GetText();
  // Without the test for empty text, an empty field would match an empty identifier.
  if (!typed.empty() && typed == uid) {
    const auto busy = _indicator->ScopeLock();
    TheLogins().LogoutAll();
    UidController::Instance->SetId("");
    UserProfileSaveController::DeleteAll();
    const auto dialog =
        UIViewController::GetView<DialogPlatformLoginSuccessPopup>("DialogPlatformLoginSuccess");
    if (dialog) dialog->Show("Popup_btn_deleteAccount", "Popup_desc_deleteAccount_success");
  } else {
    BubbleupNoticeView::Toast(AppUtils::I2Format("Popup_deleteAccount_toast_incorrectUID"));
  }
  // Cleared after a mismatch too, so the player can correct the text and try again in the same
  // popup.
  disabled = false;
}

void TransferStartPopup::Construct() {
  Btn_Submit->OnClick.Add(this, [this] { OnSubmitButtonClicked(); });
}

void TransferStartPopup::OnStartShow() {
  BasePopup::OnStartShow();
  // A code typed at an earlier opening is not offered again.
  Input_Code->SetText("");
}

void TransferStartPopup::OnSubmitButtonClicked() {
  if (GameSoundController::Instance) GameSoundController::Instance->PlaySfx(SFX::xu_changjiande_dianji);
}

void TransferThanksPopup::OnStart() {
  if (!Btn_OK) return;
  UniRxAssistant::OnClickSoundAsObservable(*Btn_OK).Subscribe(this, [this] {
    // A click while the popup is not shown does nothing.
    if (IsShown()) Hide();
  });
}

}  // namespace Vestra
