#pragma once

#include "merge/quests/base_on_board_quest_controller.h"
#include "platform/container/need.h"
#include "platform/stream/collections.h"
#include "platform/stream/property.h"

// What the boards of the story events ask for. Each learns of every board that is entered, and is bound only
// while that is one of its own.
namespace Vestra {

class FundController;
class GDELocalEventDialogueQuestData;
class ItemCollectionController;
class LocalEventController;
class QuestLocal;
class QuestPassRateController;

class EventBoardQuests : public BaseOnBoardQuestController {
 public:
  virtual bool IsQuestItem(ItemType type) const = 0;
  platform::Stream<bool> ObservableIsQuestItem(ItemType type) const;
  platform::Stream<bool> ObservableHasQuestItem(ItemType type, int count) const;  // also at once

 protected:
  // At the end of each frame in which the quests or the items have changed, and of the one of subscribing.
  virtual platform::SignalStream Checks() const = 0;
  void MarkStarted(int id, const std::vector<std::string>& needs) const;

  platform::Need<ItemCollectionController> _itemCollectionManager;
  platform::Need<QuestPassRateController> _questPassRateManager;
};

// The orders of the customers at the lemon tree.
class EventQuestController final : public EventBoardQuests {
 public:
  static constexpr int FirstQuestIds[] = {1000};

  void Init(MergeBoardIdent ident);
  bool IsLemonTree() const { return _ident == MergeBoardIdent::LemonTree; }
  const platform::ReactiveList<int>* QuestOpened() const;  // none while it is not bound

  void OpenQuest(int id);
  std::vector<TakenItem> CompleteQuest(int id);  // it does not test the needs
  bool IsClear(int id) const;
  bool IsQuestComplete(int id) const;
  bool IsQuestItem(ItemType type) const override;
  platform::Stream<bool> ObservableIsClear(int id) const;
  platform::Stream<bool> ObservableQuestComplete(int id) const;

 private:
  QuestLocal& Saved() const;
  platform::SignalStream Checks() const override;
  void CheckOpen();
  void GetReward(int id);

  platform::Need<LocalEventController> _localEventManager;
  platform::Need<FundController> _fundManager;
};

// The one order that the story of the city man or of the fortress comes to next.
class EventCityBoardQuestController final : public EventBoardQuests {
 public:
  using Row = platform::Ref<GDELocalEventDialogueQuestData>;

  void Init(MergeBoardIdent ident);
  void OpenQuest(const Row& data);  // or none
  const platform::Property<Row>& Quest() const { return _quest; }

  bool IsQuestItem(ItemType type) const override;
  platform::Stream<bool> ObservableHasAllQuestItem(const Row& data) const;

 private:
  platform::SignalStream Checks() const override;

  platform::Property<Row> _quest;
};

}  // namespace Vestra
