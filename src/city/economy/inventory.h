#pragma once

#include <optional>
#include <vector>

#include "city/config/configs_lib/enums.h"
#include "platform/data/json_object.h"
#include "platform/object/counted.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

class ItemData;

struct ItemContainer {
  platform::Ptr<ItemData> Data;
  int Count = 0;
};

// The items that the player has.
class Inventory final : public platform::Counted {
 public:
  // {"1203": 4, "77": 1}, as the server has counted them: also beyond an item's limit. Items that the
  // configuration does not know are left out.
  explicit Inventory(const std::optional<platform::JsonObject>& inventory);

  // Those of which there is at least one.
  std::vector<ItemContainer> Items() const;
  std::vector<ItemContainer> GetItemsByType(ItemType itemType) const;

 private:
  platform::OrderedMap<int, ItemContainer> itemsCount;  // by the item's id
};

}  // namespace Ostrel
