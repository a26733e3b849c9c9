#pragma once

#include "core/constants/items.h"
#include "platform/container/need.h"

namespace Vestra {

class UserData;

// The collection book: which items the player has had, and which of its rewards he has taken.
class ItemCollectionController final : public platform::Counted {
 public:
  static inline platform::Ref<ItemCollectionController> Instance;

  bool HasCollection(ItemType type) const;
  bool HasCollectionQuest(ItemType type) const;  // only seen so far: locked, or in an order
  bool HasCollectionReward(ItemType type) const;
  void AddCollection(ItemType type);
  void AddCollectionQuest(ItemType type);
  void AddCollectionReward(ItemType type);
  void AddFortressCollection(ItemType type);  // a clue of that story

  bool CheckPerfectCollection(ItemCategory category) const;
  bool HasCollectionReward(ItemCategory category) const;
  void AddCollectionReward(ItemCategory category);

  // --- Items that decorate the garden
  bool IsNewChangeable(ItemType type) const;
  bool IsEverChosenChangeable(ItemType type) const;
  void SetChangeable(ItemType type);  // it was seen there
  void ChooseChangeable(ItemType type);

 protected:
  void OnMade() override { Instance = *this; }

 private:
  platform::Need<UserData> userData_;
};

}  // namespace Vestra
