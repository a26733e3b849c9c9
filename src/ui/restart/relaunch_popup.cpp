/*
 * Shows the code of a forced restart and lets the player copy it. Show keeps the code before it
 * opens the view, and the copy button reads the kept value at the click, so it copies whatever was
 * shown last.
 */
#include "ui/restart/relaunch_popup.h"

#include "core/reactive/click_streams.h"
#include "core/widgets/bubbleup_notice.h"
#include "platform/device/services.h"
#include "platform/object/described.h"
#include "platform/ui/ui_view.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

DESCRIBE(RelaunchPopup) {
  BASE(Component);
  FIELDS(_textCode, _buttonCopy);
}
DESCRIBE(ForceRelaunch) {
  BASE(Component);
  FIELDS(_viewRelaunch, _goHide);
}

void RelaunchPopup::OnWake() {
  UniRxAssistant::OnClickSoundAsObservable(*_buttonCopy).Subscribe(this, [this] {
    TheDevice().SetClipboard(_code);
    ToastUtils::Show(AppUtils::I2Format("Popup_text_copied"));
  });
}

void RelaunchPopup::Show(std::string code) {
  _code = std::move(code);
  _textCode->SetText(_code);
  Object().Find<UIView>()->Show();
}

}  // namespace Vestra
