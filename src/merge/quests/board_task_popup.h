#pragma once

#include "merge/board_views/board/board_layout.h"
#include "merge/board_views/widgets/rows.h"
#include "merge/quests/list/quest_parts.h"
#include "platform/loop/task.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/scroll_view.h"

namespace Ostrel {
class LayoutElementsFader;
}

namespace Vestra {

class BoardTaskPopup;
class ItemStackController;
class MergeQuestController;
class QuestController;

// The card of an order, of a task of the city, or of a free place.
class BoardTaskItemInfo final : public platform::Component {
 public:
  static void Describe(platform::Description<BoardTaskItemInfo>);

  void SetItem(platform::Ptr<IQuestProgress> quest, std::string_view charactor);

 private:
  void OnWake() override;
  void ShowPicture(std::string_view charactor);
  void OnClickView();
  void ShowAd();
  platform::Task<> OnClickComplete(platform::Ptr<IQuestProgress> quest, bool adClick);
  BoardTaskPopup& Strip() const;

  platform::Ref<platform::Button> btnComplete, adDoubleBtn;
  platform::Ref<platform::SceneObject> BGInComplete, NoEmptyCell, EmptyCell;
  EventMarkers _eventMarkers;  // of an order that opens an event
  QuestNeedViews _cells;
  platform::Ref<ItemRewardView> _coinReward;
  platform::Ref<platform::Image> _character;

  platform::Ptr<IQuestProgress> _quest;
};

// The strip of orders above the main board.
class BoardTaskPopup final : public platform::Component {
 public:
  static void Describe(platform::Description<BoardTaskPopup>);

  static inline platform::Ref<BoardTaskPopup> Instance;

  void ShowData();
  void JumpTo(int questId);
  void SetBusy(bool isBusy);  // items are flying to a card: it stays as it is

 private:
  void OnWake() override;
  void OnEnable() override { SetBusy(false); }
  void OnLateUpdate() override { FitWindow(); }
  void OnDisable() override { _tempCharactors.clear(); }
  void FitWindow();
  void FindWaitingCharactors(std::size_t count);

  platform::Ref<BoardTaskItemInfo> _row;
  platform::Ref<platform::ScrollView> _scroller;
  platform::Ref<platform::CanvasGroup> _touches;
  BoardPositionScaleDict activePosDic, inActivePosDic;  // with an item on the stack, and without
  platform::Vector2 activeSize, inActiveSize;
  platform::Ref<platform::SceneObject> _stackPlace;
  platform::Vector2 stackOffset;  // from the middle of the strip's left edge
  platform::Ref<Ostrel::LayoutElementsFader> fader;
  bool isBesideStack_ = false;

  platform::Need<QuestController> quests_;
  platform::Need<MergeQuestController> cityTasks_;
  platform::Need<ItemStackController> stack_;
  platform::Need<platform::Container> container_;
  Copies<BoardTaskItemInfo> rows_;
  QuestRecords _dataQuestItems;
  std::vector<std::string> _tempCharactors;  // of the free places, from the last one on
};

}  // namespace Vestra
