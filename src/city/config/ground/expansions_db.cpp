/*
 * Answers what a piece of land costs, from three price tables and a list of exceptions that
 * DbInitialized refills. A piece with its own price has that one; any other is priced by how many
 * pieces are already bought, whichever piece it is.
 */
#include "city/config/ground/expansions_db.h"

#include <algorithm>

#include "core/collections/sequences.h"

namespace Ostrel {

using namespace platform;
using ConfigsLib::DbExpansions;

bool ExpansionsDB::IsExceptionExpansion(int id) const { return Vestra::Contains(ExeptionExpansions, id); }

Ptr<ExpansionReqData> ExpansionsDB::FindExpansionCostData(int expansionId,
                                                          const std::vector<int>& unlockedExpansions) const {
  if (const auto extra = ExtraExpansionsData.Find(expansionId)) return extra;
  // Unlocked {4, 7, 9} with 7 an exception counts 2, so the next piece takes the basic row with id
  // 3. Extra pieces count too, unless they are listed as exceptions.
  const auto bought =
      std::ranges::count_if(unlockedExpansions, [&](int id) { return !IsExceptionExpansion(id); });
  return BaseExpansionsData.Find(static_cast<int>(bought) + 1);
}

ExpansionReqData& ExpansionsDB::GetExpansionCostData(int expansionId,
                                                     const std::vector<int>& unlockedExpansions) const {
  const Ptr<ExpansionReqData> price = FindExpansionCostData(expansionId, unlockedExpansions);
  if (!price) Raise("no price is left for the expansion {}", expansionId);
  // The table still holds the object after the local pointer goes, so the reference lasts until
  // the prices are cleared.
  return *price;
}

int ExpansionsDB::GetExpansionUnlockLevelCostData(int level) const {
  const auto price = ExpansionsLevelData.Find(level);
  // Zero stays a real price, hence -1 for a missing one.
  return price ? price->Cash : -1;
}

void ExpansionsDB::DbInitialized(bool) {
  const auto build = [](ExpansionPrices& prices, const DbExpansions::DbList& list) {
    prices.clear();
    for (const auto& row : list.Expansions)
      prices.Add(row.Id, New<ExpansionReqData>(row.Id, row.Cash, row.Money, row.Level));
  };
  build(BaseExpansionsData, Given(Db.Basic, "basic"));
  build(ExtraExpansionsData, Given(Db.Extra, "extra"));
  ExeptionExpansions = Given(Db.Exceptions, "exceptions");
  ExpansionsLevelData.clear();
  for (const auto& row : Given(Db.UnlockLevel, "unlockLevel").LevelConfig)
    ExpansionsLevelData.Add(row.LevelId, New<ExpansionReqData>(row.LevelId, row.Cash, 0, row.LevelId));
}

}  // namespace Ostrel
