#pragma once

#include "local/city/city.h"

namespace Vestra {

// Makes up a quest of what the player can produce: {"exercises", "awards", "state"}, and the recipe's
// "timeouts" and "canRemove". Where it can, it asks for nothing that the others ask for. A recipe says:
//
//   "tasks"        the types that it may have: CollectItems (alone, when this is missing), MakeProduction,
//                  HaveMoney, CollectGoods
//   "mostTasks"    1 when it is missing
//   "minutes"      of production that a task takes at most, but for a single unit; 10 when it is missing
//   "seconds"      that the quest lasts; no unit takes longer
//   "items"        the ids to be asked for, instead of all that he can make
//   "awards"       for each task; a count grows by its "perLevel"
//   "extraAwards"  one of them comes on top
platform::JsonObject MakeQuest(const LocalCity& city, const platform::JsonObject& recipe,
                               const platform::JsonArray& others);

// Lowers what a citizen wants to see saved, when that is more than is asked for today.
void KeepSavingsInReach(const LocalCity& city, const platform::JsonObject& quest);

}  // namespace Vestra
