#pragma once

#include <optional>

#include "savedata/tables/shop/data_shop.h"

// What the buttons, banners and popups of packs ask alike.
namespace Vestra::PackRules {

bool AreQuestsDone(const BaseShopData& pack);
// False only for a pack of several parts of which nothing can be bought any more.
bool HasSomethingLeft(const BaseShopData& pack);
bool CanBuyFollowUp(const BaseShopData& pack);  // also when it has none
bool IsAvailable(const BaseShopData& pack);     // for a banner
std::vector<BaseShopData> PartsOnSale(const BaseShopData& pack);
bool IsBonusReceived(const BaseShopData& pack);
void PayBonuses();  // for all packs of which the last part has been bought

platform::DateTime EndTimeOf(const BaseShopData& pack);
const BaseShopData* FollowUpInPlaceOf(const BaseShopData& pack);  // null before its own time is over
std::optional<LobbyEvent> EventOf(const BaseShopData& pack);      // whose shop opens it
platform::DateTime ShopEndOf(LobbyEvent event);                   // unset without such an event

}  // namespace Vestra::PackRules
