#pragma once

#include "local/city_answers/promotions/listed_promotion.h"

namespace Vestra {

// What the player collects in an event counts for his group, once he is in one.
void ScoreInEvent(LocalCity& city, const ListedPromotion& event, const platform::JsonArray& awards);

}  // namespace Vestra
