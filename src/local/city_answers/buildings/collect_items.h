#pragma once

#include "local/city/city.h"

namespace Vestra {

// What a used item does to the player's buildings, with an entry for each. Most items do nothing to them.
platform::JsonArray WorkOnBuildings(LocalCity& city, int itemId, const platform::JsonArray& burning,
                                    const platform::JsonObject& bonuses);
bool WorksOnBuildings(int itemId);

}  // namespace Vestra
