/*
 * The interface of the award view: Create is the way in, Award tells which award it shows, and
 * OnDestroyed reports its end. The two OnAnim methods are public steps of its life and move it
 * from showing to hiding and on to destruction.
 */
#pragma once

#include "core/time/timer_manager.h"
#include "platform/scenes/component.h"

namespace platform {
class Animator;
class Button;
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class IFullScreenAward;
class Resource;

// One award, large in the middle of the screen, for three seconds or until a tap.
class FullScreenAwardView final : public platform::Component {
 public:
  static void Describe(platform::Description<FullScreenAwardView>);
  static FullScreenAwardView& Create(platform::Ptr<IFullScreenAward> award, bool isFadeEnabled);

  const platform::Ptr<IFullScreenAward>& Award() const { return award_; }
  platform::Event<> OnDestroyed;
  void Destroy();  // with its object

  void OnAnimReadyToHide();
  void OnAnimHideComplete() { Destroy(); }

 private:
  static constexpr std::string_view HIDE = "hide", ICON_PATH = "Sprite/Awards/FullScreen/";
  // Seconds, counted from OnAnimReadyToHide and not from Create.
  static constexpr float HIDE_DELAY = 3;

  void Init(platform::Ptr<IFullScreenAward> award, bool isFadeEnabled);
  void ShowResource(const Resource& resource);
  void ShowThanks();
  void Hide();
  void StopWaiting();

  platform::Ref<platform::Image> iconImage;
  platform::Ref<platform::Text> countTextField;
  platform::Ref<platform::Button> button;
  // The fade comes with the prefab. The message is borrowed from the friend's HUD and stays empty
  // in other cities and for awards other than energy.
  platform::Ref<platform::SceneObject> fade, friendHudMessage;
  platform::Ref<platform::Animator> animator;

  platform::Ptr<IFullScreenAward> award_;
  platform::Ptr<Vestra::TimerManager::ITimer> timer;
  // Not reset once set, so a view serves for one award.
  bool isHiding = false;
};

}  // namespace Ostrel
