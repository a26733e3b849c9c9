#include "savedata/tables/shop/data_shop.h"

#include <algorithm>
#include <charconv>

#include "core/collections/sequences.h"
#include "core/helpers/debug.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/shop/shop_currency.h"
#include "platform/text/text_map.h"
#include "savedata/tables/rows/events.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

// --- One entry

BaseShopData::BaseShopData(const GDEShopData& row)
    : ShopColumns(row), ShopPriceColumns(row), ShopItemSize(1) {
  Complete();
}

BaseShopData::BaseShopData(const GDEShop_InAppData& row)
    : ShopColumns(row), ShopStoreColumns(row), IsInStore(true) {
  Complete();
  if (LobbyEventShopOpened.size() < 3) return;
  LobbyEventShopOpenedEventKey = LobbyEventShopOpened[0];
  LobbyEventShopOpenedShopKey = LobbyEventShopOpened[1];
  const std::string& count = LobbyEventShopOpened[2];
  const char* const end = count.data() + count.size();
  if (std::from_chars(count.data(), end, LobbyEventShopOpenedPurchasedCount).ptr != end || count.empty()) {
    Raise("\"{}\" is no number", count);
  }
}

void BaseShopData::Complete() {
  SetSaleTypes(saleTypeNames);
  SetPurchaseType(purchaseTypeName);
  SetHeight();
  SetDates();
}

void BaseShopData::SetSaleTypes(const std::vector<std::string>& names) {
  SaleTypes.clear();
  for (const std::string& name : names) {
    SaleType type = SaleType::None;
    if (!FromName(name, type) || type == SaleType::None) Raise("there is no sale type \"{}\"", name);
    SaleTypes.push_back(type);
  }
}

void BaseShopData::SetPurchaseType(std::string_view name) {
  using enum Vestra::PurchaseType;
  const auto currency = ShopCurrency::Of(name);
  PurchaseType = currency         ? currency->type
                 : name == "Free" ? Free
                 : name == "IA"   ? InApp
                 : name == "AD"   ? AD
                                  : None;
}

void BaseShopData::SetHeight() {
  static constexpr std::pair<std::string_view, float> sizes[] = {{"ShopLimitedTimeItemView", 3},
                                                                 {"ShopItemViewExpandBoard", 3},
                                                                 {"ShopItemViewExpandEventBoard", 3},
                                                                 {"ShopItemViewEnergyBooster", 2},
                                                                 {"ShopItemView2", 1.5f}};
  if (PrefabName.empty()) PrefabName = "ShopItemView";
  const auto found = std::ranges::find(sizes, PrefabName, [](const auto& size) { return size.first; });
  if (found != std::end(sizes)) ShopItemSize = found->second;
}

void BaseShopData::SetDates() {
  for (std::size_t i = 0; i < std::min(StartDate.size(), EndDate.size()); ++i) {
    StartDateParse.push_back(FirstMomentOf(StartDate[i]));
    EndDateParse.push_back(LastSecondOf(EndDate[i]));
  }
}

bool BaseShopData::Has(SaleType type) const { return Contains(SaleTypes, type); }

bool BaseShopData::IsAvailableDate() const {
  if (StartDate.empty()) return true;
  const DateTime now = AppUtils::GetGameTime();
  for (std::size_t i = 0; i < StartDateParse.size(); ++i) {
    if (StartDateParse[i] <= now && now <= EndDateParse[i]) return true;
  }
  return false;
}

// --- All of them

namespace {

struct Catalogue {
  std::vector<BaseShopData> entries;  // those of the store come last
  std::size_t withoutStore = 0;
  TextMap<std::size_t> byKey;  // the first one of several

  template <class Row>
  void Add() {
    for (const Row& row : GDEDataManager::GetAllItems<Row>()) {
      try {
        entries.emplace_back(row);
        byKey.emplace(row.Key, entries.size() - 1);
      } catch (const Error& error) {
        Debug::LogErrorFormat("the shop goes on without {}: {}", row.Key, error.what());
      }
    }
  }
};

Catalogue MakeCatalogue() {
  Catalogue catalogue;
  catalogue.Add<GDEShopData>();
  catalogue.withoutStore = catalogue.entries.size();
  catalogue.Add<GDEShop_InAppData>();
  return catalogue;
}

const Catalogue& TheCatalogue() { return FromTables<&MakeCatalogue>(); }

template <class Match>
Ref<GDEShop_InAppData> FindProduct(Match match) {
  for (GDEShop_InAppData& row : DataShop::GetShopInAppDatas()) {
    if (match(row.InAppKey)) return row;
  }
  return {};
}

}  // namespace

std::vector<std::string> DataShop::LimitedTimeTabKeys() {
  return {"LimitedTime",        "LimitedTimeSpecial",  "FlowerLimitedTime",
          "CityManLimitedTime", "Winter21LimitedTime", "FortressLimitedTime"};
}
std::vector<std::string> DataShop::LimitedTimeTabKeys_WithRemainTime() {
  std::vector<std::string> tabs = LimitedTimeTabKeys();
  std::erase(tabs, LimitedTimeSpecial);
  return tabs;
}
std::vector<ShopTabID> DataShop::LimitedTimeTabs() {
  std::vector<ShopTabID> tabs;
  for (const std::string& key : LimitedTimeTabKeys()) FromName(key, tabs.emplace_back());
  return tabs;
}
std::vector<std::string> DataShop::FlashSaleTabKeys() {
  return {"FlashSale", "FlowerSeedFlash", "Winter21Flash"};
}
std::vector<std::string> DataShop::SeasonPassFlashSaleTabKeys() { return {"Winter21Flash"}; }
std::vector<std::string> DataShop::SeasonPassTabKeys() {
  return {"SeasonPass", "SpringPass22", "EasterPass22"};
}
std::string DataShop::PeriodicalPassTabKey() { return std::string(PeriodicalPass); }

bool DataShop::IsEventSaleTab(std::string_view tab) { return tab.contains(EventSale) && tab != EventSale; }
bool DataShop::IsLimitedTimeTab(const std::string& tab) { return Contains(LimitedTimeTabKeys(), tab); }

void DataShop::SetAllDatas() { TheCatalogue(); }

const BaseShopData* DataShop::GetData(std::string_view key) {
  const Catalogue& catalogue = TheCatalogue();
  const auto found = catalogue.byKey.find(key);
  return found == catalogue.byKey.end() ? nullptr : &catalogue.entries[found->second];
}

const BaseShopData& DataShop::EntryOf(std::string_view key) {
  const BaseShopData* const entry = GetData(key);
  if (!entry) Raise("the shop has no entry {}", key);
  return *entry;
}

const std::vector<BaseShopData>& DataShop::GetAllDatas() { return TheCatalogue().entries; }

std::vector<BaseShopData> DataShop::GetAllShopDatas() {
  const Catalogue& catalogue = TheCatalogue();
  return {catalogue.entries.begin(), catalogue.entries.begin() + catalogue.withoutStore};
}

TableRows<GDEShop_InAppData> DataShop::GetShopInAppDatas() { return {}; }

Ref<GDEShop_InAppData> DataShop::GetDataByProductId(std::string_view productId) {
  return FindProduct([productId](const std::string& key) { return key == productId; });
}

std::string_view DataShop::GetShopDetailPopup(std::string_view key) {
  static constexpr std::pair<std::string_view, std::string_view> views[] = {
      {"EnergyBooster_0", "BuyEnergyBooster"},
      {"WinterSeasonPass_0", "SeasonPassPurchase"},
      {"SpringSeasonPass_0", "EventPassPurchase_Spring_0"},
      {"EasterSeasonPass_0", "EventPassPurchase_Easter_0"},
      {"PeriodicalPass_Normal_0", "EventPassPurchase_Botanical_0"},
      {"PeriodicalPass_Normal_1", "EventPassPurchase_Botanical_0"},
      {"PeriodicalPass_Inventory_0", "EventPassPurchase_Botanical_0"},
      {"PeriodicalPass_Inventory_1", "EventPassPurchase_Botanical_0"},
      {"PeriodicalPass_Complete_0", "EventPassPurchase_Botanical_0"},
      {"PeriodicalPass_Complete_1", "EventPassPurchase_Botanical_0"},
  };
  const auto found = std::ranges::find(views, key, [](const auto& view) { return view.first; });
  return found == std::end(views) ? std::string_view() : found->second;
}

MergeBoardIdent DataShop::GetBoardType(std::string_view tabID) {
  for (const GDELocalEventData& event : GDEDataManager::GetAllItems<GDELocalEventData>()) {
    if (event.ShopTabKey == tabID) return LocalEventController::GetBoardIdent(event.Key);
  }
  if (tabID == FlowerSeedFlash) return MergeBoardIdent::FlowerGarden;
  if (tabID == Winter21Flash) return MergeBoardIdent::Season;
  return MergeBoardIdent::Main;
}

std::string DataShop::GetBoardID(MergeBoardIdent board) {
  const auto event = GDEDataManager::Get<GDELocalEventData>(LocalEventController::GetEventKey(board));
  return event ? event->ShopTabKey : std::string();
}

PurchaseType DataShop::GetPurchaseType(PurchaseType otherwise, Currencies currency) {
  const auto shopCurrency = ShopCurrency::Of(currency);
  return shopCurrency ? shopCurrency->type : otherwise;
}

Currencies DataShop::GetCurrencies(Currencies otherwise, PurchaseType purchaseType) {
  const auto shopCurrency = ShopCurrency::Of(purchaseType);
  return shopCurrency ? shopCurrency->currency : otherwise;
}

Ref<GDEShop_InAppData> ShopInAppData::GetDataByProductId(std::string_view product_id) {
  return FindProduct([product_id](const std::string& key) { return key.ends_with(product_id); });
}

float ShopInAppData::TotalUSD(const std::vector<std::string>& product_ids) {
  float total = 0;
  for (const std::string& id : product_ids) {
    const auto row = id.empty() ? nullptr : GetDataByProductId(id);
    if (row) total += row->InAppUSD;
  }
  return total;
}

}  // namespace Vestra
