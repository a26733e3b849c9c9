#include "savedata/tables/shop/flash_sale.h"

#include <algorithm>

#include "platform/object/errors.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/rows/shop.h"
#include "scene/chance.h"

namespace Vestra {

using namespace platform;

namespace {

using SaleRows = std::vector<Ref<GDEFlashSaleData>>;

// Goods that were drawn already come again only when there are no others.
template <class Test>
SaleRows Candidates(std::string_view tabID, const DataShop::DrawnGoods& drawn, Test test) {
  SaleRows rows, others;
  for (GDEFlashSaleData& row : GDEDataManager::GetAllItems<GDEFlashSaleData>()) {
    const int level = TheSave().Level.Get();
    const bool isInWindow =
        row.AppearMaxLevel == 0 || (row.AppearStartLevel <= level && level <= row.AppearMaxLevel);
    if (row.TabID != tabID || !isInWindow || !test(row)) continue;
    rows.push_back(row);
    if (!drawn.contains(row.ItemKey)) others.push_back(row);
  }
  if (rows.empty()) Raise("there is nothing for the flash sale {}", tabID);
  return others.empty() ? rows : others;
}

// The first good that can be sold for coins is; chance decides for the later ones.
DataShop::FlashSalePick Price(const GDEFlashSaleData& row, const DataShop::DrawnGoods& drawn) {
  constexpr int weight = 5;
  const bool hasCoinGood =
      std::ranges::any_of(drawn, [](const auto& good) { return good.second == Currencies::Coin; });
  const int coins = row.CoinCost > 0 ? weight : 0;
  const int diamonds = row.DiamondCost >= 1 && (row.CoinCost <= 0 || hasCoinGood) ? weight : 0;
  if (AppUtils::RandomWeightedList(std::vector{coins, diamonds}) == 0) {
    return {row.ItemKey, Currencies::Coin, row.CoinCost};
  }
  return {row.ItemKey, Currencies::Diamond, row.DiamondCost};
}

}  // namespace

DataShop::FlashSalePick DataShop::GetRandomItemKey(std::string_view tabID, const DrawnGoods& notOverlapped) {
  const SaleRows rows = Candidates(tabID, notOverlapped, [](const auto&) { return true; });
  return Price(*AppUtils::RandomItem(rows), notOverlapped);
}

DataShop::FlashSalePick DataShop::GetNextGroupItemKey(std::string_view tabID, std::string_view currentKey,
                                                      int groupIndex, const DrawnGoods& notOverlapped) {
  const SaleRows rows = Candidates(tabID, notOverlapped,
                                   [groupIndex](const auto& row) { return row.GroupIndex == groupIndex; });
  const auto current =
      std::ranges::find_if(rows, [&](const auto& row) { return row->ItemKey == currentKey; });
  const bool isLast = current == rows.end() || current + 1 == rows.end();
  return Price(isLast ? *rows.front() : **(current + 1), notOverlapped);
}

}  // namespace Vestra
