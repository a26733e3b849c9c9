#pragma once

#include "merge/quests/base_on_board_quest_controller.h"
#include "platform/container/need.h"

namespace Vestra {

class DataFlowerBoard;
class FlowerGardenFactoryContent;
class MergeBoardController;
class QuestPassRateController;
class ScreenController;
class UserData;

// What the factories of the flower garden ask of its board.
class FlowerGardenFactoryQuestViewController final : public BaseOnBoardQuestController {
 public:
  void Init(MergeBoardIdent ident);

  bool IsQuestItem(ItemType type) const;  // an idle factory asks for it
  bool HasQuestItem(ItemType type) const { return GetItemCount(type) > 0; }
  platform::Stream<bool> ObservableIsQuestItem(ItemType type) const;
  platform::Stream<bool> ObservableHasQuestItem(ItemType type) const;
  platform::Stream<bool> ObservableIsComplete(FlowerGardenFactoryContent& quest) const;

  std::vector<TakenItem> CompleteQuest(FlowerGardenFactoryContent& quest);
  static int GetQuestEventPoints(const FlowerGardenFactoryContent& quest);

 private:
  platform::Need<UserData> userData_;
  platform::SignalStream check_ = platform::Silent();
};

// The orders for flowers.
class FlowerBoardQuestController final : public platform::Counted {
 public:
  static inline platform::Ref<FlowerBoardQuestController> Instance;
  FlowerBoardQuestController();

  bool IsQuestItem(ItemType type) const;
  int GetAvailableQuestCount() const;
  static platform::SignalStream ObservableChanged();
  platform::Stream<bool> ObservableIsQuestItem(ItemType type) const;
  platform::Stream<int> ObservableAvailableQuestCount() const;

  void UpdateFlowerBoardQuests();
  DataFlowerBoard& SetNewQuest(int index, int beforeIndex, float rate);

 private:
  std::vector<platform::Ptr<DataFlowerBoard>> OpenOrders() const;

  platform::Need<UserData> userData_;
  platform::Need<ScreenController> screens_;
  platform::Need<MergeBoardController> boards_;
  platform::Need<QuestPassRateController> passRates_;
};

}  // namespace Vestra
