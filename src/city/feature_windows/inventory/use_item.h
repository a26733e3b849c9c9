#pragma once

#include "core/results/callback.h"
#include "platform/data/json_object.h"

namespace Ostrel {

// Takes one out of the inventory and tells the server. The callback comes when the city shows what it has
// done.
void UseInventoryItem(int itemId, Vestra::Callback<> onDone = {});

// Does in the city what an item has done on the server: an entry for each building that it has collected from
// or started.
namespace ParseUseItemCollect {
void execute(const platform::JsonArray& result);
}

}  // namespace Ostrel
