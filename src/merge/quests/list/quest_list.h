#pragma once

#include "merge/board_views/widgets/rows.h"
#include "merge/quests/list/quest_parts.h"
#include "platform/ui/input/scroll_view.h"

namespace Vestra {

class CustomQuestController;
class GuideController;
class MergeBoardController;
class QuestController;

// One row of the list of orders. A list has one of each kind, and copies the first that can show a group.
class QuestListCell : public platform::Component {
 public:
  static void Describe(platform::Description<QuestListCell>);

  virtual bool CanShow(const QuestGroup& group) const = 0;
  virtual void SetData(const QuestGroup& group) = 0;

 protected:
  void CloseList() const;
};

// What a row shows of one order, be it of an area or the opening of an event.
class QuestSummary final : public platform::Extends<platform::Component, ICanEarnEventPoint> {
 public:
  static void Describe(platform::Description<QuestSummary>);

  void SetData(platform::Ptr<IQuestProgress> data, platform::SceneObject& handOn);
  int GetPoint() override { return QuestFacts(*_data).PointsEarnedNow(); }
  void SetText(int point) override { CanEarnEventPointsObjView->SetText(point); }

 private:
  void OnDisable() override { RemoveHand(); }
  void RemoveHand();

  platform::Ref<QuestDescText> _dec;
  QuestNeedViews _listItem;
  EventMarkers _targetEventCellViews;
  platform::Ref<Vestra::CanEarnEventPointsObjView> CanEarnEventPointsObjView;

  platform::Need<GuideController> guide_;
  platform::Ptr<IQuestProgress> _data;
  platform::Ref<platform::SceneObject> _goTutorialHand;
};

// One order of an area. Its button leads to the lobby, and there to the order's own popup.
class QuestGroupItemCellItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestGroupItemCellItemView>);

  void SetData(platform::Ptr<IQuestProgress> data, int index);
  void SetExpandTweenValue(float value) const;  // how far its row is unfolded; the first one always shows

 private:
  void OnWake() override;

  platform::Ref<platform::CanvasGroup> tweenGroup;
  platform::Ref<platform::Button> _buttonView, _buttonFind;
  platform::Ref<platform::SceneObject> line;  // between it and the one above

  platform::Ptr<IQuestProgress> _data;
  int _index = 0;
};

// The orders of one area; or a locked one that waits for a level.
class QuestGroupScrollerCellItemView final : public QuestListCell {
 public:
  static void Describe(platform::Description<QuestGroupScrollerCellItemView>);

  bool CanShow(const QuestGroup& group) const override { return group.First().As<QuestLobbyDatas>(); }
  void SetData(const QuestGroup& group) override;
  float GetCellSize(int count) const;
  void GoTo(platform::Ptr<IQuestProgress> quest) const;

 private:
  void OnWake() override;
  void ShowTitle(const QuestGroup& group);
  void ShowControls() const;

  platform::Ref<QuestGroupItemCellItemView> _cell;
  platform::Ref<QuestScrollerCellItemIconView> _icon, _iconLocked;
  std::vector<platform::Ref<platform::Text>> _areaName;
  platform::Ref<platform::SceneObject> _goOpened, _goLocked;
  platform::Ref<QuestScrollerRowCellItemLevelTextView> _level, _eventLevel;
  platform::Ref<platform::Text> _areaLockDesc;
  platform::Ref<platform::Button> _buttonLocked, _buttonExpand, _buttonBookmark;
  platform::Ref<platform::SceneObject> expandMark, _goBookmarkOn, _goBookmarkOff;
  float cellItemMinSize = 325, cellItemSize = 223, cellSpace = 10, titleSize = 100;

  platform::Need<platform::Container> container_;
  Copies<QuestGroupItemCellItemView> _listItem;
  platform::Ptr<IQuestProgress> first_;
};

// Stands between the events and the orders where one list holds both.
class QuestEventBorderCellItemView final : public QuestListCell {
 public:
  static void Describe(platform::Description<QuestEventBorderCellItemView>);

  bool CanShow(const QuestGroup& group) const override { return group.First().As<EventBorderVisible>(); }
  void SetData(const QuestGroup&) override {}
};

// A column of rows, as they were when it was last reloaded.
class QuestScrollerViewController final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestScrollerViewController>);

  float Reload(const std::vector<QuestGroup>& groups);  // gives their height

 private:
  platform::Ref<platform::ScrollView> _scroller;
  std::vector<platform::Ref<QuestListCell>> _cells;

  platform::Need<platform::Container> container_;
  std::vector<platform::Ref<platform::SceneObject>> rows_;
};

// All open orders, area by area, below a strip with the events.
class QuestPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<QuestPopup>);

 private:
  void OnStartShow() override;

  platform::Ref<QuestScrollerViewController> _controller, _Activitiecontroller;
  platform::Ref<platform::SceneObject> _goEmpty;

  platform::Need<QuestController> _questManager;
};

class QuestButton final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestButton>);

 private:
  void OnWake() override;

  platform::Need<MergeBoardController> boards_;
  platform::Need<GuideController> guide_;
};

// How many orders can be handed in.
class QuestNoticeCompleteCountView final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestNoticeCompleteCountView>);

 private:
  void OnWake() override;

  platform::Ref<platform::Text> _textCount;
  platform::Need<QuestController> quests_;
  platform::Need<CustomQuestController> customQuests_;
};

}  // namespace Vestra
