/*
 * Keeps a button's picture, outline and label in step with its state, and passes clicks on unless
 * that state is gray. SetState stores the state and refreshes the look, while PassOnClick hangs on
 * the platform's button.
 */
#include "core/widgets/button_common.h"

#include <algorithm>

#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "scene/text_binding.h"
#include "ui/controls/ui_event_handle_manage.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ButtonCommon) {
  BASE(Component);
  FIELDS(buttonStateOptions, buttonImage, buttonText, outline, buttonState);
}
DESCRIBE(ButtonCommon::ButtonStateOption) { FIELDS(state, key); }

void ButtonCommon::SetState(State state) {
  buttonState = state;
  Refresh();
}

void ButtonCommon::PassOnClick() {
  if (buttonState != State::Gray) clicked_.Raise();
}

void ButtonCommon::Refresh() {
  const auto option = std::ranges::find(buttonStateOptions, buttonState, &ButtonStateOption::state);
  // A state without an option keeps the earlier look, but clicks already follow the new state.
  if (option == buttonStateOptions.end()) return;
  // The enum's value indexes both tables, so their order must follow State.
  const auto state = static_cast<std::size_t>(buttonState);
  if (buttonImage) buttonImage->SetLook(std::string(UIEventHandleManage::ButtonImages[state]));
  if (outline) outline->SetColor(UIEventHandleManage::ButtonOutlines[state]);
  if (buttonText && !option->key.empty()) AppUtils::I2Format(buttonText, option->key);
}

}  // namespace Vestra
