#pragma once

#include "platform/scenes/component.h"

namespace platform {
class Button;
}

namespace Vestra {

// Folds a group of buttons away and out again. It stays hidden until somebody shows it.
class TaskButton final : public platform::Component {
 public:
  static void Describe(platform::Description<TaskButton>);
  void OnClickView() const;

 private:
  void OnInjected() override;
  void OnStart() override;

  platform::Ref<platform::Button> _buttonView;
  platform::Ref<platform::SceneObject> Buttons;
};

}  // namespace Vestra
