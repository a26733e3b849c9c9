#pragma once

#include "core/constants/items.h"
#include "platform/container/need.h"

namespace Vestra {

class UserData;

// The collection book: which items the player has had.
class ItemCollectionController final : public platform::Counted {
 public:
  static inline platform::Ref<ItemCollectionController> Instance;

  bool HasCollection(ItemType type) const;
  bool HasCollectionQuest(ItemType type) const;  // only seen so far: an order asks for it

 protected:
  void OnMade() override { Instance = *this; }

 private:
  platform::Need<UserData> userData_;
};

}  // namespace Vestra
