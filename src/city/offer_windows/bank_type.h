#pragma once

#include "platform/object/enum.h"

namespace Ostrel {

// Where the bank opens.
ENUM(BankType, Cash, Coins, Material, Special, Resources);

}  // namespace Ostrel
