#pragma once

#include "platform/scenes/scene_object.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

// Shows the link that the publisher promotes, and pays for the first visit.
class TollwickPanel final : public platform::Component {
 public:
  static void Describe(platform::Description<TollwickPanel>);
  void Reload();

 private:
  void OnStart() override;
  void LoadIcon();
  void Goto();

  platform::Ref<platform::Text> _appName;
  platform::Ref<platform::SceneObject> _rewardAvailableRect;
  platform::Ref<platform::Button> _button;
  platform::Ref<platform::Image> _image;
};

}  // namespace Ostrel
