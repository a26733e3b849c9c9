#pragma once

#include "platform/object/enum.h"

namespace Ostrel {

// What floats over an entity. Each has the template of its name below Prefabs/Tooltips.
ENUM(TooltipType, money, zzz, slider, building, questBuilding, cooldownBuilding, star, material, cup, timer,
     fire, flood, destroy, disabled, heart, ticket, coupon, advertisement, stickerbook, newQuest, checkmark,
     customForEntity, productionQueueComplete, buildingLocked);

}  // namespace Ostrel
