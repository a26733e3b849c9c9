#pragma once

#include "local/city.h"

namespace Vestra {

void CountOffer(LocalCity& city, int actionId);  // the player has taken it once more

}  // namespace Vestra
