#pragma once

#include <string>
#include <vector>

#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Vestra {

// The game must be started again. The code tells the support why.
class RelaunchPopup final : public platform::Component {
 public:
  static void Describe(platform::Description<RelaunchPopup>);
  void Show(std::string code);

 private:
  void OnWake() override;

  platform::Ref<platform::Text> _textCode;
  platform::Ref<platform::Button> _buttonCopy;
  std::string _code;
};

// Knows that popup, and what has no place beside it.
class ForceRelaunch final : public platform::Component {
 public:
  static void Describe(platform::Description<ForceRelaunch>);

 private:
  platform::Ref<RelaunchPopup> _viewRelaunch;
  std::vector<platform::Ref<platform::SceneObject>> _goHide;
};

}  // namespace Vestra
