#pragma once

#include "platform/object/enum.h"

namespace Ostrel {

// All that the city gives and takes. Requests name the kinds.
ENUM(AwardType, money, material, experience, cash, energy, recharge, item, levelup, needItem, friendEnergy,
     chest, skin, collection_score, expedition_energy, expedition_recharge, protectEnergy, unknown);

}  // namespace Ostrel
