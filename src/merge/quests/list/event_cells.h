/*
 * Declares the rows that show story events in the order list, and the timer that one of them
 * holds. The list asks CanShow of its row kinds in turn and fills a copy of the first that accepts
 * the group, so the two tests here decide which row a group gets.
 */
#pragma once

#include "merge/quests/list/quest_list.h"

// The story events in the list of orders.
namespace Vestra {

class LocalEventController;
class LocalEventDialogueController;

// An order that opens one.
class EventQuestScrollerCellItemView final : public QuestListCell {
 public:
  static void Describe(platform::Description<EventQuestScrollerCellItemView>);

  // Goes by the group's type, while the row for an opened event goes by the class of the group's
  // first order.
  bool CanShow(const QuestGroup& group) const override { return group.Type() == "EventOpen"; }
  void SetData(const QuestGroup& group) override;

 private:
  void OnWake() override;
  void OnClickShow();

  platform::Ref<QuestScrollerRowCellItemLevelTextView> _level, _eventLevel;
  platform::Ref<QuestScrollerCellItemIconView> _icon;
  platform::Ref<platform::Button> _buttonShow, _buttonIsEventAlreadyProgress;
  platform::Ref<platform::SceneObject> _goIsComplete;

  // Set by SetData and read by both button handlers, so the row must be filled before a press can
  // be answered.
  platform::Ptr<IQuestProgress> _data;
};

// The time that one event has left. For the others it is over.
class OpenEventScrollerCellItemTimerView final : public platform::Component {
 public:
  static void Describe(platform::Description<OpenEventScrollerCellItemTimerView>);

  void Set(std::string_view eventKey);
  // Anything under one second, such as the default TimeSpan, shows the event as over.
  void SetRemainTime(platform::TimeSpan timeSpan);

 private:
  // Left at its default, it matches no named event.
  LocalEvent targetEvent{};
  platform::Ref<platform::SceneObject> _enabled, _disabled;
  platform::Ref<platform::Text> _textRemainTime;

  platform::Need<LocalEventController> events_;
};

// One that runs, or whose reward waits.
class OpenEventScrollerCellItemView final : public QuestListCell {
 public:
  static void Describe(platform::Description<OpenEventScrollerCellItemView>);

  bool CanShow(const QuestGroup& group) const override { return group.First().As<QuestLocalEvent>(); }
  void SetData(const QuestGroup& group) override;

 private:
  void OnWake() override;
  void ShowProgress(std::string_view eventKey);
  void OnClickShow();

  std::vector<platform::Ref<platform::Text>> _textNames;
  platform::Ref<platform::Text> _textDesc, _textShow, _textComplete, _textExp, _textLevel;
  EventMarkers _targetEventCellViews;
  std::vector<platform::Ref<OpenEventScrollerCellItemTimerView>> _timers;
  platform::Ref<platform::Button> _buttonShow, _buttonComplete;
  platform::Ref<platform::Slider> _sliderExp;

  platform::Need<LocalEventController> events_;
  platform::Need<LocalEventDialogueController> story_;
};

}  // namespace Vestra
