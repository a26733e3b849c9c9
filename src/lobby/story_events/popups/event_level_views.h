#pragma once

#include "lobby/story_events/local_event_controller.h"
#include "merge/board_views/widgets/item_widgets.h"
#include "platform/loop/task.h"

// The level that the player has reached in a story event, and the time that he has left.
namespace Vestra {

using RewardSlots = std::vector<platform::Ref<ItemRewardView>>;

// The end of the lemon event: it pays the rewards of all levels that were reached.
class EventLevelPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<EventLevelPopup>);

  void ShowNewRun();  // in place of the rewards

 private:
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  void SetData();
  void ShowLevel();
  void SetDesc();
  void OnClickGetReward();
  void EffectReward();
  platform::Task<> PresentNewRun();

  platform::Ref<platform::Slider> _sliderExp;
  platform::Ref<platform::Text> _textLevel, _textExp, _textDesc, _textRewardDesc, _textBtn;
  RewardSlots _rewards;
  platform::Ref<platform::Button> _buttonGet;

  platform::Need<LocalEventController> _localEventManager;
  platform::Ptr<platform::Tie> _cts;
};

// While it runs: what is earned so far, and what the next level adds.
class EventProgressPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<EventProgressPopup>);

  static std::string Shortened(int exp);  // 999, 1.5k

 private:
  void OnStartShow() override;
  void SetData();

  platform::Ref<platform::Slider> _sliderExp;
  platform::Ref<platform::Text> _textLevel, _textExp, _textReachMax, _textRewardDesc, _textReward;
  platform::Ref<platform::SceneObject> _bannerMax;
  RewardSlots _rewards, _rewards_Available;

  platform::Need<LocalEventController> _localEventManager;
};

// On the lemon tree's board.
class EventProgressButton final : public platform::Component {
 public:
  static void Describe(platform::Description<EventProgressButton>);

 private:
  void OnInjected() override;
  void CheckObj();
  void SetRemainTime();

  platform::Ref<platform::Text> Text_Level, Text_Time;

  platform::Need<LocalEventController> events_;
  platform::Need<MergeBoardController> _boardManager;
};

// After the end it keeps its last words.
class EventRemainTimeText final : public platform::Component {
 public:
  static void Describe(platform::Description<EventRemainTimeText>);

  static std::string TextFor(platform::TimeSpan left);

 private:
  void OnInjected() override;

  platform::Need<LocalEventController> events_;
};

}  // namespace Vestra
