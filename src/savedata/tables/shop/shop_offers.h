#pragma once

#include "savedata/tables/shop/data_shop.h"

namespace Vestra {
class ShopItemBoardLocal;
}

// What the shop offers this player now. All this reads the live save; the present offers of limited-time tabs
// are kept there too.
namespace Vestra::DataShop {

std::vector<BaseShopData> GetAppearedDatas();
std::vector<BaseShopData> GetOpenedTabDatas();  // of all tabs that are open, whatever the entries ask for
bool CheckCondition(const BaseShopData& data);  // what the entry itself asks for
// Takes out what is sold out, above the player's level, or for events of the lobby that do not run.
void KeepAvailable(std::vector<BaseShopData>& datas);
// Tabs of events that do not run are closed, and the general sale of events joins that of the running one.
void ApplyTabOpenCondition(std::vector<BaseShopData>& datas);
// The offers of a limited-time tab that the player may get, by their Index; and of these the one with that
// index, else the first one after it, else the first one.
std::vector<BaseShopData> OffersOf(const std::string& tab);
const BaseShopData& OfferFrom(const std::vector<BaseShopData>& offers, int index);

// The entry with the good and the price that it has now.
std::optional<BaseShopData> GetConvertedData(std::string_view shopKey);

// The slots of a sale sell goods that are drawn, each at its own price.
bool IsDrawn(const BaseShopData& row);
void TakeDrawnGood(BaseShopData& entry, const ShopItemBoardLocal& slot);

// The entry of something bought in the store; "Error" when there is none.
std::string InappKeyToKey(std::string_view inappkey);
// The first flash sale is free while the guide shows the shop.
PurchaseType GetPurchaseType(std::string_view key, PurchaseType otherwise, Currencies currency);

// What leads to the items that orders need and was not found yet, nearest first.
std::vector<std::string> GetQuestNeedSubItems();

}  // namespace Vestra::DataShop
