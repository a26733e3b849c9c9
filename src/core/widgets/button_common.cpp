#include "core/widgets/button_common.h"

#include <algorithm>

#include "platform/object/described.h"
#include "platform/ui/image.h"
#include "scene/text_binding.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ButtonCommon) {
  BASE(Component);
  FIELDS(buttonStateOptions, buttonImage, buttonText, outline, buttonState);
}
DESCRIBE(ButtonCommon::ButtonStateOption) { FIELDS(state, key); }

namespace {

struct StateLook {
  std::string_view image;
  Color outline;
};
constexpr StateLook stateLooks[] = {
    {"leaf", Color::Hex(0x316B1F)}, {"coral", Color::Hex(0xA82710)}, {"mist", Color::Hex(0x585858)}};

}  // namespace

void ButtonCommon::SetState(State state) {
  buttonState = state;
  Refresh();
}

void ButtonCommon::PassOnClick() {
  if (buttonState != State::Gray) clicked_.Raise();
}

void ButtonCommon::Refresh() {
  const auto option = std::ranges::find(buttonStateOptions, buttonState, &ButtonStateOption::state);
  if (option == buttonStateOptions.end()) return;
  const StateLook& look = stateLooks[static_cast<int>(buttonState)];
  if (buttonImage) buttonImage->SetLook(std::string(look.image));
  if (outline) outline->SetColor(look.outline);
  if (buttonText && !option->key.empty()) AppUtils::I2Format(buttonText, option->key);
}

}  // namespace Vestra
