#pragma once

#include <string_view>

#include "platform/object/enum.h"

namespace Ostrel {

// What the player of the city gets for watching an advertisement. The server knows the numbers, and awards
// the names in small letters.
ENUM(AdPlacementType, LuckyWheel XML("luckywheel"), Energy XML("energy"),
     Expedition_Energy XML("expeditionenergy"), DoubleAward_DailyBonus XML("doubleaward_dailybonus"),
     DoubleAward_Quest XML("doubleaward_quest"), AD_Award XML("ad_award"), AD_Accelerate XML("ad_accelerate"),
     AD_BANK_CASH XML("ad_bank_cash"), AD_BANK_MONEY XML("ad_bank_money"),
     AD_BANK_MATERIAL XML("ad_bank_material"));

namespace AdUtils {
std::string_view GetPlacementId(AdPlacementType type);  // the name for awards
}

}  // namespace Ostrel
