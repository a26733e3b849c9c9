#pragma once

#include "local/city/city.h"

namespace Vestra {

void CountOffer(LocalCity& city, int actionId);  // the player has taken it once more

}  // namespace Vestra
