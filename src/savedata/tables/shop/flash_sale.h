#pragma once

#include <string>

#include "core/constants/merge_game.h"
#include "platform/object/ordered_map.h"

// The goods of flash sales. Each slot of such a tab draws one when the sale is refreshed.
namespace Vestra::DataShop {

struct FlashSalePick {
  std::string itemKey;
  Currencies currency = Currencies::None;
  int cost = 0;
  bool operator==(const FlashSalePick&) const = default;
};
using DrawnGoods = platform::OrderedMap<std::string, Currencies>;  // in the same refresh

// Without any row for the tab they raise.
FlashSalePick GetRandomItemKey(std::string_view tabID, const DrawnGoods& notOverlapped);
FlashSalePick GetNextGroupItemKey(std::string_view tabID, std::string_view currentKey, int groupIndex,
                                  const DrawnGoods& notOverlapped);

}  // namespace Vestra::DataShop
