#pragma once

#include "merge/shop/tabs/shop_tabs.h"

namespace Vestra {

// Brings what the save holds of a tab up to date: a new day, new goods of a sale, the next offer. The entries
// change with it. Gives the end of the tab's present period; unset when it has none.
platform::DateTime UpdateTabData(ShopSection& tab);

}  // namespace Vestra
