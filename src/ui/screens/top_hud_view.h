#pragma once

#include <vector>

#include "platform/scenes/scene_object.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Vestra {

// One part of the top HUD: it appears and goes with all that it shows.
class TopHudView final : public platform::Component {
 public:
  static void Describe(platform::Description<TopHudView>);

  void OnOff(bool onOff);
  // forceFadeOff: it goes at once. hasDelayOn: it waits until those before it have gone.
  void ShowY(bool onOff, bool forceFadeOff, bool hasDelayOn);
  void TryInitUI();

 private:
  void Appear();
  void Cut();
  void FadeAway();
  void StopFades();

  platform::Ref<platform::SceneObject> FlexibleVIew;  // switched together with it
  std::vector<platform::Ref<platform::Image>> _images;
  std::vector<platform::Ref<platform::Text>> _texts;
  platform::Ptr<platform::Tie> timer;
};

}  // namespace Vestra
