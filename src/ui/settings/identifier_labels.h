#pragma once

#include "platform/scenes/component.h"

namespace platform {
class Text;
}

namespace Vestra {

// "1.0.36(123)": the number of the build only where there is one.
std::string VersionWithBuild();

// Shows the player's identifier once there is one.
class UserIdText final : public platform::Component {
 public:
  static void Describe(platform::Description<UserIdText>);

 private:
  void OnInjected() override;
  void Show();

  platform::Ref<platform::Text> _text;
};

class GameVersionText final : public platform::Component {
 public:
  static void Describe(platform::Description<GameVersionText>);

 private:
  void OnInjected() override;

  platform::Ref<platform::Text> _text;
};

}  // namespace Vestra
