#pragma once

#include <optional>
#include <vector>

#include "city/config/configs_lib/enums.h"
#include "platform/data/json_object.h"
#include "platform/object/counted.h"
#include "platform/object/ordered_map.h"
#include "platform/stream/event.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class ItemData;
class ItemResource;

struct ItemContainer {
  platform::Ptr<ItemData> Data;
  int Count = 0;
};

struct ItemCountChangeEvent {
  int ItemId, Count, Diff;
};

// The items that the player has. It tells the server nothing.
class Inventory final : public platform::Counted {
 public:
  // {"1203": 4, "77": 1}, as the server has counted them: also beyond an item's limit. Items that the
  // configuration does not know are left out.
  explicit Inventory(const std::optional<platform::JsonObject>& inventory);

  int GetItemCount(int itemId) const;
  bool HaveItems(int id, int count) const { return GetItemCount(id) >= count; }
  bool HaveItems(const ItemResource& items) const;
  // Of blueprints only as many as he can still build with. An unknown item raises.
  bool CanHaveMore(int itemId, int count = 1) const;
  bool CanHaveMore(const ItemResource& items) const;

  // What he was given or has paid for: all of it, also beyond the limit, which only says how much he may
  // still buy, make or collect.
  void Receive(int itemId, int count);
  void AddItem(int itemId, int diff);  // the count stays between 0 and the item's limit
  void AddItem(const ItemResource& items);
  void AddItems(const std::vector<platform::Ptr<ItemResource>>& list);
  void CheatSetItemCount(int itemId, int count);

  platform::Event<int, int, int> OnItemCountChanged;  // the item, its count and the change that was asked for
  platform::Event<int> OnLimitReached;
  platform::Stream<ItemCountChangeEvent> ItemCountChangedObservable() const { return changes_; }

  // Those of which there is at least one.
  std::vector<ItemContainer> Items() const;
  std::vector<ItemContainer> GetItemsByType(ItemType itemType) const;
  std::vector<ItemContainer> GetItemsBySource(ItemSource source) const;
  std::optional<ItemContainer> GetBoosterItem(BoostItemType boosterType) const;
  bool HaveEnergyPack(const std::vector<AwardType>& awardTypes) const;  // an item whose bonus is one of these

 private:
  bool CanHaveMoreBlueprints(const ItemData& blueprint, int count) const;
  void Change(int itemId, int diff, bool isLimited);

  platform::OrderedMap<int, ItemContainer> itemsCount;  // by the item's id
  platform::Subject<ItemCountChangeEvent> changes_;
};

Inventory& TheInventory();

}  // namespace Ostrel
