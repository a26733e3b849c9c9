#pragma once

#include <array>

#include "core/constants/city_game.h"
#include "platform/object/enum.h"

// The four items that work on many buildings at once.
namespace Ostrel {

ENUM(BuyCollecType, Collet, ColletSmall, Addstuff, AddstuffSmall);

struct CollectItem {
  int itemId;
  std::array<int, 3> packs;  // the offers that sell it, the smallest first
};

// In the order of BuyCollecType.
inline constexpr std::array<CollectItem, 4> kCollectItems = {{
    {ItemID::COLLECT_ID, {100128, 100129, 100130}},
    {ItemID::COLLECT_COST_ID, {100133, 100134, 100135}},
    {ItemID::ADD_STUFF_ID, {100136, 100137, 100138}},
    {ItemID::ADD_STUFF_COST_ID, {100139, 100140, 100141}},
}};

// Both go on with the item's place in that list.
inline constexpr std::string_view kCollectItemDescription = "#COLLECT_ITEM_VIEW_DESC_";
inline constexpr std::string_view kCollectItemPicture = "Sprite/Windows/BuyCollectItemWindow/icon_gather0";

}  // namespace Ostrel
