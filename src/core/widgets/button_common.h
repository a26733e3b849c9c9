#pragma once

#include "platform/ui/input/button.h"

namespace platform {
class Image;
class OutlineEffect;
class Text;
}  // namespace platform

namespace Vestra {

// A button that is green, red or grey, each with a label of its own. A grey one ignores clicks.
class ButtonCommon final : public platform::Component {
 public:
  INNER_ENUM(State, Green, Red, Gray);
  struct ButtonStateOption {
    static void Describe(platform::Description<ButtonStateOption>);
    State state = State::Green;
    std::string key;  // the term of the label; empty: it stays as it is
  };

  static void Describe(platform::Description<ButtonCommon>);

  void SetState(State state);

  template <class Owner, class F>
  void AddListener(Owner&& owner, F action) {
    const platform::Ref<platform::Button> button = Object().Find<platform::Button>();
    if (!button) return;
    clicked_.Add(owner, std::move(action));
    if (!std::exchange(listens_, true)) button->OnClick.Add(this, &ButtonCommon::PassOnClick);
  }

 private:
  void PassOnClick();
  void Refresh();

  std::vector<ButtonStateOption> buttonStateOptions;
  platform::Ref<platform::Image> buttonImage;
  platform::Ref<platform::Text> buttonText;
  platform::Ref<platform::OutlineEffect> outline;
  State buttonState = State::Green;
  platform::Event<> clicked_;
  bool listens_ = false;
};

}  // namespace Vestra
