#pragma once

#include <optional>
#include <vector>

#include "city/config/configs_lib/enums.h"
#include "local/city/city.h"

namespace Vestra {

// Tasks that the player pays for instead of doing them. The game names the price: it knows how far he has
// got, which it tells only when a task is done. By the tables and by what the player holds, the server knows
// the least that it can be, and takes no less.
struct SkippedTask {
  Ostrel::ExerciseType type;
  int itemId, need;
  std::optional<int> cash;        // of the whole task, if the tables say so
  std::optional<float> unitCost;  // as it was when the quest began
};

constexpr int dearestTask = 10'000'000;  // far beyond any

bool TakesItems(Ostrel::ExerciseType type);  // that the player has gathered
int LeastPriceOf(const LocalCity& city, const SkippedTask& task);
std::optional<float> UnitCostOf(const platform::JsonObject& task);
double UnitCostToKeep(double given, const SkippedTask& task);

// The price that is asked, or the least one.
int PriceToSkip(int asked, int least);
// All tasks of a quest at once, which a promotion can make cheaper.
int LeastPriceOfAll(LocalCity& city, int sumOfTasks);
// One of them alone. It may be the one that makes up for how the prices of the others were rounded.
int LeastPriceOfOne(LocalCity& city, int price, int others);

void PayWithPass(const LocalCity& city, int itemId);  // skips one task

}  // namespace Vestra
