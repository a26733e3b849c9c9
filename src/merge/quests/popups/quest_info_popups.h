#pragma once

#include "merge/quests/list/quest_parts.h"

// One order in full, and the button that hands it in.
namespace Vestra {

class LevelController;
class LocalEventController;

void ShowQuestInfo(platform::Ptr<IQuestProgress> quest);

class QuestInfoPopup : public BasePopup {
 public:
  static void Describe(platform::Description<QuestInfoPopup>);

  void ShowQuest(platform::Ptr<IQuestProgress> quest);

 protected:
  void Construct() override;
  virtual void Fill() = 0;
  virtual void OnHandedIn() {}

  platform::Ref<platform::Button> _buttonComplete, _buttonNotComplete;
  platform::Ptr<IQuestProgress> _quest;

 private:
  void OnClickComplete();
  void ShowEvent();

  EventMarkers _targetEventCellViews;
  platform::Ref<platform::Button> _buttonInfo;  // explains its event; may be missing
  std::string_view eventHelp_;
};

// With the order's own words, and its pay.
class OrderInfoPopup : public QuestInfoPopup {
 public:
  static void Describe(platform::Description<OrderInfoPopup>);

 protected:
  void Fill() override;
  void OnHandedIn() override;
  bool IsPaid() const { return isPaid_; }

 private:
  platform::Ref<QuestTitleText> _textTitle;
  platform::Ref<QuestDescText> _textDesc;
  std::vector<platform::Ref<ItemRewardView>> _rewards;
  platform::Ref<ItemRewardView> _coinReward;
  platform::Ref<platform::SceneObject> _paid, _unpaid;
  bool isPaid_ = false;  // otherwise a story begins
};

class QuestInfoItemPopup final : public platform::Extends<OrderInfoPopup, ICanEarnEventPoint> {
 public:
  static void Describe(platform::Description<QuestInfoItemPopup>);

  int GetPoint() override { return QuestFacts(*_quest).PointsEarnedNow(); }
  void SetText(int point) override { CanEarnEventPointsObjView->SetText(point); }

 private:
  void Construct() override;
  void Fill() override;
  void ShowButtons();
  void OnHandedIn() override;
  void OnClickNotComplete();
  void OnClickNotComplete_Event();
  void OnClickGetCoins();
  void OnClickCantCompleteEvent();

  QuestNeedViews _items;
  platform::Ref<platform::Button> _buttonNotComplete_Event, _buttonCantComplete_Event, _buttonGetCoins;
  platform::Ref<platform::SceneObject> _eventCoinInfo, HandIcon;
  platform::Ref<Vestra::CanEarnEventPointsObjView> CanEarnEventPointsObjView;

  platform::Need<LocalEventController> events_;
};

class QuestInfoLevelPopup final : public OrderInfoPopup {
 public:
  static void Describe(platform::Description<QuestInfoLevelPopup>);

 private:
  void Construct() override;
  void Fill() override;

  platform::Ref<platform::Text> _textLevel, _textComplete;
  platform::Ref<platform::SceneObject> _reached;
};

// The level is one of a story event.
class EventQuestInfoLevelPopup final : public QuestInfoPopup {
 public:
  static void Describe(platform::Description<EventQuestInfoLevelPopup>);

 private:
  void Fill() override;

  platform::Ref<platform::Text> _textTitle, _textDescription, _textLevel;
};

// The player's level, and what the next one brings. The city raises it: the button never works.
class PlayerLevelPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<PlayerLevelPopup>);

 private:
  void OnStartShow() override;
  void SetData();

  platform::Ref<platform::Text> _textLevel, _textExp, _textDesc;
  platform::Ref<platform::Slider> _sliderExp;
  std::vector<platform::Ref<ItemRewardView>> _rewards;
  platform::Ref<platform::Button> _buttonLevelUp;

  platform::Need<LevelController> level_;
};

}  // namespace Vestra
