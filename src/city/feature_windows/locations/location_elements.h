#pragma once

#include "city/economy/pay/pay_data.h"
#include "city/profile/locations/location_locks.h"
#include "city/windows/tooltips/tooltip_panel.h"
#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"
#include "platform/stream/event.h"

namespace platform {
class Image;
class Slider;
class Template;
class Text;
}  // namespace platform

namespace Ostrel {

// One place on the map of the locations. A state that is new to the player is shown arriving, once.
class LocationElement final : public platform::Component {
 public:
  static void Describe(platform::Description<LocationElement>);
  static constexpr std::string_view lastStateSeenKeyPart = "LAST_STATE_SEEN_KEY.";

  void Init(bool isFriend);
  void OnClose() { Untie(); }
  const std::string& Location() const { return location; }
  LocationState State() const { return locationModel->State(); }
  bool IsAnimating() const { return isAnimating_; }
  void TriggerMapMarkerJump();
  void MakeBlinking();
  void StopBlinking();

  platform::Event<LocationElement&> OnClicked;
  platform::Ref<TooltipPanel> Tooltip;  // of the last tap

 private:
  bool IsHere() const;
  platform::SceneObject& GetStateView(LocationState state) const;
  void ShowState(LocationState state);
  void UpdateState();
  void TryAnimate();
  platform::Task<> Animate(std::string animation);
  void OnClick();
  template <class Kind>
  Kind& OpenTooltip(const platform::Template& prefab);

  std::string location;
  platform::Ptr<platform::Template> openedTooltipPrefab, openedHelpTooltipPrefab, unlockTooltipPrefab,
      questTooltipPrefab;
  platform::Ref<platform::SceneObject> lockedState, questState, openedState;
  platform::Ref<platform::Animator> herePanel, CanPanel, locationAnimator;
  platform::Ref<platform::Button> button;

  platform::Ptr<ILocationLockModel> locationModel;
  std::optional<LocationState> lastStateSeen;
  bool isFriends = false, isAnimating_ = false;
  platform::Tween blinking_;
};

class ComingSoonElement final : public platform::Component {
 public:
  static void Describe(platform::Description<ComingSoonElement>);

 private:
  void OnWake() override;

  platform::Ref<platform::Animator> comingSoonTextAnimator;  // may be empty
};

// A locked location can be had before its level, for diamonds.
class UnlockTooltip final : public TooltipPanel {
 public:
  static void Describe(platform::Description<UnlockTooltip>);

  using TooltipPanel::Init;
  void Init(platform::Button& openButton, const std::string& location);

 private:
  void OnClick();
  void OnPaid(PayResult result);

  platform::Ref<platform::Text> locationName, cost, requiredLevel;
  platform::Ref<platform::Button> button;
  platform::Ptr<LocationData> locationData;
  PayConfirmType payConfirmType = PayConfirmType::Default;
};

// How many of the quests that open a location are done.
class QuestTooltip final : public TooltipPanel {
 public:
  static void Describe(platform::Description<QuestTooltip>);

  using TooltipPanel::Init;
  void Init(platform::Button& openButton, const std::string& location);

 private:
  void OnClick();

  platform::Ref<platform::Text> locationName, progressField;
  platform::Ref<platform::Button> button;
  platform::Ref<platform::Slider> progressBar;
  platform::Ptr<LocationData> locationData;
};

class OpenedTooltip final : public TooltipPanel {
 public:
  static void Describe(platform::Description<OpenedTooltip>);

  using TooltipPanel::Init;
  void Init(platform::Button& openButton, const std::string& location, bool isFriend);

  platform::Ref<platform::Button> button;  // sets out
  platform::Event<> OnSetOut;              // the windows are still open

 private:
  platform::Ref<platform::Text> locationName;
};

// Lets a picture dissolve as far as an animation says.
class DissolveHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<DissolveHelper>);

 private:
  void OnEnable() override;
  void OnUpdate() override;

  platform::Ref<platform::Image> MapElementImage;
  float Range = 0;  // 1: nothing is left
  float range = 0;  // as it is shown
};

}  // namespace Ostrel
