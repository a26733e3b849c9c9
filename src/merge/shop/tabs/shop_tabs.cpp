#include "merge/shop/tabs/shop_tabs.h"

#include "core/collections/sequences.h"
#include "savedata/tables/shop/shop_offers.h"

namespace Vestra {

using namespace platform;

std::vector<BaseShopData*> ShopSection::Entries() {
  std::vector<BaseShopData*> entries;
  for (Row& row : rows) {
    for (int i = 0; i < row.Count(); ++i) {
      if (row[i]) entries.push_back(&*row[i]);
    }
  }
  return entries;
}

std::string ShopSection::KeyOf(std::string_view tabID) {
  return std::string(tabID.contains(DataShop::EventSale) ? DataShop::EventSale : tabID);
}

static std::vector<std::string> TabOrderFor(ShopFrom from) {
  static constexpr std::pair<ShopFrom, std::string_view> orders[] = {
      {ShopFrom::MissionGameEvent, "TabOrder_Event"},
      {ShopFrom::MissionGameFlower, "TabOrder_Flower"},
      {ShopFrom::MissionGameCityMan, "TabOrder_CityMan"},
      {ShopFrom::MissionGameSeason, "TabOrder_Winter21"},
      {ShopFrom::MissionGameFortress, "TabOrder_Fortress"},
  };
  const auto found = std::ranges::find(orders, from, [](const auto& order) { return order.first; });
  const std::string_view name = found == std::end(orders) ? "TabOrder" : found->second;
  const auto setting = GDEDataManager::Get<GDEShop_BaseData>(name);
  if (!setting) Raise("the shop has no setting {}", name);
  return setting->Var_1;
}

std::vector<ShopSection> ShopSection::AllFor(ShopFrom from) {
  const std::vector<BaseShopData> onSale = DataShop::GetAppearedDatas();
  std::vector<ShopSection> sections;
  for (const std::string& key : TabOrderFor(from)) {
    EnhancedScrollerCellDataSet<Slot> packed(RowUnits);
    for (const BaseShopData& entry : onSale) {
      if (KeyOf(entry.TabID) == key) packed.SetLastOrAdd(entry, entry.ShopItemSize);
    }
    if (packed.Count() == 0) continue;
    ShopSection& section = sections.emplace_back(key);
    for (int i = 0; i < packed.Count(); ++i) section.rows.push_back(std::move(packed[i]));
  }
  return sections;
}

void ShopSection::PutShortRowsFirst() { std::ranges::stable_sort(rows, {}, &Row::Count); }

// --- Measures

namespace {

struct TabMeasures {
  float row;  // as the cell lays it out, and as the bank counts it
  float bankExtra;
  float popupRow, popupExtra;
};

TabMeasures MeasuresOf(const BaseShopData& first) {
  const std::string& tab = first.TabID;
  if (Contains(DataShop::LimitedTimeTabKeys_WithRemainTime(), tab)) return {487, 99, 487, 49};
  if (tab == DataShop::LimitedTimeSpecial) return {507, 99, 693, 49};

  const bool isPlain = tab == DataShop::EventSpecialSale || tab == DataShop::Coins ||
                       tab == DataShop::Diamonds || Contains(DataShop::SeasonPassTabKeys(), tab);
  if (isPlain || first.Has(SaleType::LimitedRepeat)) return {409, 99, 475, 49};

  const bool isOfEvent = first.Has(SaleType::EventSale);
  const float popupRow = isOfEvent ? 475 : 414;
  if (tab == DataShop::Boxes) return {409, 99, popupRow, 49};
  if (tab == DataShop::DailyDeals || tab == DataShop::Energy) return {409, 162, popupRow, 139};
  if (tab == DataShop::PeriodicalPass && !isOfEvent) return {553, 162, 553, 139};
  if (isOfEvent) return {409, tab == DataShop::PeriodicalPass ? 162.f : 214.f, 475, 139};
  if (Contains(DataShop::FlashSaleTabKeys(), tab)) return {409, 248, 414, 248};
  return {};
}

float Stacked(std::size_t rows, float height, float gap) {
  return static_cast<float>(rows) * (height + gap) - gap;
}

}  // namespace

float ShopSection::RowHeight() const { return MeasuresOf(First()).row; }
float ShopSection::BankExtraHeight() const { return MeasuresOf(First()).bankExtra; }

float ShopSection::HeightInPopup() const {
  constexpr float TabTitleSize = 100, ItemPaddingSize = 20;
  const TabMeasures measures = MeasuresOf(First());
  return TabTitleSize + measures.popupExtra + Stacked(rows.size(), measures.popupRow, ItemPaddingSize);
}

float ShopSection::HeightInBank() const {
  constexpr float TabTitleSize = 48;
  return TabTitleSize + BankExtraHeight() + Stacked(rows.size(), RowHeight(), RowGap);
}

}  // namespace Vestra
