/*
 * Fills small popups with a translated message and runs the callbacks that came with it when a
 * button is pressed. SetView takes the text and the callbacks, and the handlers connected in
 * Construct call them before they close the popup. NoticePopup shows itself in SetView, while
 * RequestPopup leaves that to its caller.
 */
#include "social/common/notice_popups.h"

#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "scene/text_binding.h"
#include "ui/popups/dialog_popups.h"

namespace Vestra {

using namespace platform;

DESCRIBE(NoticePopup) {
  BASE(BasePopup);
  FIELDS(Text_Description, Btn_Close);
}

void NoticePopup::Construct() {
  // The button is optional here, unlike the two of RequestPopup.
  if (Btn_Close) Btn_Close->OnClick.Add(this, &NoticePopup::OnCloseButtonClicked);
}

void NoticePopup::SetView(std::string_view descriptionKey, Callback<> closeAction) {
  AppUtils::I2Format(Text_Description, descriptionKey);
  onCloseAction = std::move(closeAction);
  Show();
}

void NoticePopup::OnCloseButtonClicked() {
  // The field is emptied before the call, so the action runs once, and a new one that it sets
  // through SetView is not wiped out.
  std::exchange(onCloseAction, {})();
  HideSelf();
}

namespace Social {

DESCRIBE(RequestPopup) {
  BASE(BasePopup);
  FIELDS(Text_Description, Btn_Yes, Btn_No);
}

void RequestPopup::Construct() {
  Btn_Yes->OnClick.Add(this, &RequestPopup::OnYesButtonClicked);
  Btn_No->OnClick.Add(this, &RequestPopup::OnCloseButtonClicked);
}

void RequestPopup::SetView(std::string_view descriptionKey, Callback<> onYes, Callback<> onClose) {
  AppUtils::I2Format(Text_Description, descriptionKey);
  onYesAction = std::move(onYes);
  onCloseAction = std::move(onClose);
}

void RequestPopup::OnYesButtonClicked() {
  onYesAction();
  HideSelf();
}

void RequestPopup::OnCloseButtonClicked() {
  onCloseAction();
  HideSelf();
}

void ShowDialog(std::string_view message, std::string_view title) {
  DialogPopup::Instance->DialogForget(message, title, "Dialog_OK", true, false);
}

}  // namespace Social

}  // namespace Vestra
