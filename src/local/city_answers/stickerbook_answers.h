#pragma once

#include "local/city/city.h"

namespace Vestra {

// The player earns the stickers for finishing such a building. Gives the ids of those that he did not have.
platform::JsonArray GrantBuildingStickers(LocalCity& city, int entityId);

}  // namespace Vestra
