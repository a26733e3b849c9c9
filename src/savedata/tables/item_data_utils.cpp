/*
 * Tells from the event key of an item's row which event it belongs to, and from that on which
 * board it lies. The lookup by number fetches the row first and then follows the same path. An
 * item without a row lies on the main board.
 */
#include "savedata/tables/item_data_utils.h"

namespace Vestra {

bool ItemDataUtils::IsLemonEventItem(const GDEItemData& item) { return item.EventKey == "Lemon"; }
bool ItemDataUtils::IsFlowerEventItem(const GDEItemData& item) { return item.EventKey == "Flower"; }
bool ItemDataUtils::IsCityManEventItem(const GDEItemData& item) { return item.EventKey == "CityMan"; }
bool ItemDataUtils::IsFortressEventItem(const GDEItemData& item) { return item.EventKey == "Fortress"; }
bool ItemDataUtils::IsSeasonEventItem(const GDEItemData& item) { return item.EventKey == "Season"; }
// Any key counts here, even one that GetBoard does not know and sends to the main board.
bool ItemDataUtils::IsEventItem(const GDEItemData& item) { return !item.EventKey.empty(); }

MergeBoardIdent ItemDataUtils::GetBoard(const GDEItemData& item) {
  if (IsLemonEventItem(item)) return MergeBoardIdent::LemonTree;
  if (IsFlowerEventItem(item)) return MergeBoardIdent::FlowerGarden;
  if (IsCityManEventItem(item)) return MergeBoardIdent::CityMan;
  if (IsSeasonEventItem(item)) return MergeBoardIdent::Season;
  if (IsFortressEventItem(item)) return MergeBoardIdent::Fortress;
  return MergeBoardIdent::Main;
}

MergeBoardIdent ItemDataUtils::GetBoard(ItemType itemType) {
  const auto item = DataItem::GetData(itemType);
  return item ? GetBoard(*item) : MergeBoardIdent::Main;
}

}  // namespace Vestra
