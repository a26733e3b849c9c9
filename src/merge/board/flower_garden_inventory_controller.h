#pragma once

#include "core/constants/items.h"
#include "platform/container/need.h"
#include "platform/stream/stream.h"

namespace Vestra {

class UserData;

// The flowers that the player has stored, in stacks.
class FlowerGardenInventoryController final : public platform::Counted {
 public:
  static inline platform::Ref<FlowerGardenInventoryController> Instance;

  int GetCount(ItemType type) const;
  bool RemoveItem(ItemType type);  // one of the first stack; false when there is none
  platform::SignalStream ObservableChanged() const { return changed_.Values(); }

 protected:
  void OnMade() override { Instance = *this; }

 private:
  platform::Need<UserData> userData_;
  platform::Subject<platform::Nothing> changed_;
};

}  // namespace Vestra
