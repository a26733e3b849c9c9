#pragma once

#include "core/constants/items.h"
#include "platform/container/need.h"
#include "platform/stream/collections.h"

namespace Vestra {

class EventCityBoardQuestController;
class EventQuestController;
class FlowerGardenFactoryQuestViewController;
class ItemContent;
class MergeBoardController;
class QuestController;

// When the board has been quiet for a while, it chooses two items that could be merged.
class ItemMergeHintController final : public platform::Counted {
 public:
  using Items = std::vector<platform::Ref<ItemContent>>;
  static constexpr int HintDelayTimeSecond = 3;
  ItemMergeHintController();

  const platform::ReactiveList<platform::Ref<ItemContent>>& ItemHint() const {
    return hint_;
  }  // two, or none
  platform::SignalStream ItemHintChange() const { return hint_.Changes().Signal(); }
  void CheckHint();
  void Clear() { hint_.Clear(); }

 private:
  bool IsStillGood() const;
  Items FindHintItems() const;
  bool IsQuestItem(ItemType type) const;

  platform::Need<MergeBoardController> boards_;
  platform::NeedLater<QuestController> quests_;
  platform::NeedLater<EventQuestController> customers_;
  platform::NeedLater<EventCityBoardQuestController> story_;
  platform::NeedLater<FlowerGardenFactoryQuestViewController> factories_;
  platform::ReactiveList<platform::Ref<ItemContent>> hint_;
};

}  // namespace Vestra
