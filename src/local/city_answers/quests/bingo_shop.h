#pragma once

#include "local/city/city.h"

namespace Vestra {

// What the bingo shop that a purchase names asks for this entity, and gives with it: its "price" and its
// "onBuyItems", either of which may be missing. Empty for a purchase that is none of such a shop.
platform::JsonObject BingoShopTermsOf(LocalCity& city, const platform::JsonObject& purchase);

}  // namespace Vestra
