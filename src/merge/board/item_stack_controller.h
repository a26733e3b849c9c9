#pragma once

#include "platform/container/need.h"
#include "platform/stream/stream.h"

namespace Vestra {

class ItemInventoryController;
class ItemMergeHintController;
class MergeBoardController;
class MergeItemLocal;
class UserData;

// The items that wait beside the board for room on it. The oldest comes out first.
class ItemStackController final : public platform::Counted {
 public:
  void Push(MergeItemLocal& item);
  void Pop();
  // The next one of whichever board is shown, at most once a frame.
  platform::Stream<platform::Ref<MergeItemLocal>> StackItem() const;

 private:
  void SoltNoEnough();

  platform::Need<MergeBoardController> boards_;
  platform::Need<UserData> userData_;
  platform::Need<ItemInventoryController> bag_;
  platform::Need<ItemMergeHintController> hints_;
};

}  // namespace Vestra
