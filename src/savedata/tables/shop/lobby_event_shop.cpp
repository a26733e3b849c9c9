#include "savedata/tables/shop/lobby_event_shop.h"

#include "core/resources/atlas_config.h"
#include "platform/object/described.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;

namespace {

// Only these three stand for themselves; all others are items.
Currencies CurrencyOf(std::string_view itemKey) {
  Currencies currency = Currencies::None;
  if (CurrenciesData::CheckCurrency(itemKey)) FromName(itemKey, currency);
  return currency;
}

ItemType ItemOf(std::string_view itemKey) {
  ItemType type = ItemType::None;
  FromName(itemKey, type);
  return type;
}

}  // namespace

DataLobbyEventShop::DataLobbyEventShop(const GDELobbyEventShopData& row)
    : Key(row.Key),
      ItemKey(row.ItemKey.empty() ? std::string() : row.ItemKey.front()),
      ItemCount(row.ItemCount.empty() ? 0 : row.ItemCount.front()),
      Cost(row.Cost),
      NeedCompleteQuest(row.NeedCompleteQuest),
      NeedPurchaseItems(row.NeedPurchaseItems),
      purchasableCount_(row.PurchasableCount),
      resetType_(row.ResetType),
      lobbyObject_(row.LobbyObject.Get()) {}

std::string DataLobbyEventShop::GetNameKey() const {
  if (lobbyObject_) return lobbyObject_->NameKey;
  if (ItemKey.empty()) return {};
  const std::string_view currency = CurrenciesData::GetLocalizeKey(CurrencyOf(ItemKey));
  return currency.empty() ? DataItem::GetNameLocKey(ItemOf(ItemKey)) : std::string(currency);
}

Ptr<Sprite> DataLobbyEventShop::GetSprite() const {
  if (lobbyObject_) return AtlasConfig::Instance->GetLobbyObject(lobbyObject_->IconKey);
  if (ItemKey == CurrenciesData::huoli_wuqiong) return CurrenciesData::Gethuoli_wuqiongIcon();
  const Currencies currency = CurrencyOf(ItemKey);
  return currency == Currencies::None ? AtlasConfig::Instance->GetItemIcon(ItemOf(ItemKey))
                                      : CurrenciesData::GetCurrencyIcon(currency, ItemCount);
}

ItemRewardViewType DataLobbyEventShop::GetItemRewardViewType() const {
  if (lobbyObject_) return ItemRewardViewType::LobbyObject;
  return CurrencyOf(ItemKey) == Currencies::None ? ItemRewardViewType::Item : ItemRewardViewType::Currency;
}

}  // namespace Vestra
