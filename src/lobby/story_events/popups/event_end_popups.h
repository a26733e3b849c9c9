/*
 * Two families of popups share their work through base classes. The failed popups differ only in
 * the consolation view that they open. The reward popups fill their views and guard the button in
 * EventRewardPopup, and leave to the subclass what a tap does. EventSuccessRewardPopup pays and
 * then starts the subclass's scene through ShowFX; the animator components on that scene look for
 * the popup above them to finish it, so they must stand below a popup of the right type.
 */
#pragma once

#include "lobby/story_events/local_event_controller.h"
#include "platform/loop/task.h"
#include "platform/motion/animator.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "savedata/tables/reward_data.h"
#include "telemetry/analytics/events/story_events.h"
#include "ui/popups/base_popup.h"
#include "ui/sound/sounds.h"

// How the stories of the city man and the fortress end, and the popups that explain the events.
namespace Vestra {

class ShopController;
class ShopItemView;
class RewardItemItemView;

// Time is up before the story's end: more can be bought. Who leaves gets a consolation.
class EventFailedPopup : public BasePopup {
 public:
  static void Describe(platform::Description<EventFailedPopup>);

  void OnTryHideButtonClicked();
  platform::Task<> OnPurchaseButtonClicked(int index);

 protected:
  explicit EventFailedPopup(std::string_view consolationView) : consolationView_(consolationView) {}

 private:
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  void ResetShopItems();
  void SetShopItems();
  void GiveUp();

  platform::Ref<platform::Button> _btnHide;
  std::vector<platform::Ref<ShopItemView>> shopItems;
  // By position these are logged as ADS, Oneday and Threeday. The first also tells ResetShopItems
  // which tab to look at.
  std::vector<std::string> _targetKeys{"EventProlong_Ads", "EventProlong_0", "EventProlong_1"};

  // Only a view of the name, so the text must live as long as the popup; the subclasses pass
  // literals.
  const std::string_view consolationView_;
  platform::Need<ShopController> _shopManager;
  platform::Need<LocalEventController> _localEventManager;
  platform::Need<UserData> userData_;
  // The last offer pressed in this showing, or CLOSE, for the log on hiding.
  AnalyticsController::CityEventButton _cityEventButton{};
};

class EventCityManFailedPopup final : public EventFailedPopup {
 public:
  static void Describe(platform::Description<EventCityManFailedPopup>);
  EventCityManFailedPopup() : EventFailedPopup("EventCityManFailReward") {}
};

class EventFortressFailedPopup final : public EventFailedPopup {
 public:
  static void Describe(platform::Description<EventFortressFailedPopup>);
  EventFortressFailedPopup() : EventFailedPopup("EventFortressFailReward") {}
};

// Shows the rewards of one level of its event.
class EventRewardPopup : public BasePopup {
 public:
  static void Describe(platform::Description<EventRewardPopup>);

 protected:
  void Construct() override;
  void ShowRewardsOf(int level);
  void FlyRewards() const;
  // Runs at most once for each ShowRewardsOf, after the click sound.
  virtual void OnGetRewardButtonClicked() = 0;
  // Taken from the popup's own event and not from the controller, since the consolation is shown
  // when the event has already been finished.
  std::string_view EventKey() const { return platform::NameOf(_localEvent); }

  LocalEvent _localEvent{};
  // Filled by ShowRewardsOf. The success popup pays out of this same list, so what was shown is
  // what is paid.
  std::vector<RewardItemInfo> _rewardItemDatas;

 private:
  std::vector<platform::Ref<RewardItemItemView>> _uiItemRewardViews;
  platform::Ref<platform::Button> _btnGetReward;
  bool isTaken_ = false;
};

class EventFailRewardPopup final : public EventRewardPopup {
 public:
  static void Describe(platform::Description<EventFailRewardPopup>);

 private:
  void OnStartShow() override;
  void OnGetRewardButtonClicked() override;
};

// The story is told to its end. A scene follows the prize.
class EventSuccessRewardPopup : public EventRewardPopup {
 public:
  static void Describe(platform::Description<EventSuccessRewardPopup>);

  void ContentOnOff(bool onOff);
  // While _isEffecting is set, the hide button does nothing. HideForce is the way that the city
  // man's clip closes its popup.
  bool CanHide() override { return !_isEffecting; }

 protected:
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  // Called after the prize has been paid, so a scene that is cut short costs no reward.
  virtual platform::Task<> ShowFX() = 0;
  platform::Task<> PlayScene(std::string trigger, float untilSound, SFX sound);

  // Set only by the fortress. The city man's scene leaves it false and can be hidden while it
  // plays.
  bool _isEffecting = false;

 private:
  void OnGetRewardButtonClicked() override;
  bool IsNew() const;
  void SetText(bool isNew);

  platform::Ref<platform::Button> _btnHide;
  platform::Ref<platform::SceneObject> _goContent, _goBG, _goNew;
  platform::Ref<platform::Text> _textTitle, _textDesc;
  platform::Ref<platform::Animator> _animatorScene;

  platform::Need<LocalEventController> _localEventManager;
};

class EventCityManRewardPopup final : public EventSuccessRewardPopup {
 public:
  static void Describe(platform::Description<EventCityManRewardPopup>);

 private:
  platform::Task<> ShowFX() override;
};

class EventFortressRewardPopup final : public EventSuccessRewardPopup {
 public:
  static void Describe(platform::Description<EventFortressRewardPopup>);

  // Lifts the block that ShowFX sets. Without this call the popup would refuse to hide until
  // OnStartShow clears the flag.
  void SetEffectingOff() { _isEffecting = false; }

 private:
  platform::Task<> ShowFX() override;
};

// They stand on the scenes, and are called by their clips.
class EventCityManAnimator final : public platform::Component {
 public:
  static void Describe(platform::Description<EventCityManAnimator>);
  void OnSceneEnd();
  void OnAnimateEnd();
};

class EventFortressAnimator final : public platform::Component {
 public:
  static void Describe(platform::Description<EventFortressAnimator>);
  void OnSceneEnd();
  // Switches off the object that it stands on and leaves the popup open, where the city man's clip
  // hides the whole popup.
  void OnAnimateEnd() { Object().SetActive(false); }
  // The popup found is used without a test, so this may only stand below a fortress popup.
  void SetEffectingOff() { Object().FindAbove<EventFortressRewardPopup>()->SetEffectingOff(); }
};

// Tells at which level a story opens.
class TutorialEventStartPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<TutorialEventStartPopup>);

 private:
  void OnStartShow() override;

  LocalEvent _localEvent{};
  platform::Ref<platform::Text> _textLevel, _textDescription;
};

}  // namespace Vestra
