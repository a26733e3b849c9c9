/*
 * Rebuilds both lookups of quest upgrades from the loaded rows.
 */
#include "city/config/quests/quest_upgrades_db.h"

namespace Ostrel {

using platform::Raise;

void QuestUpgradesDB::DbInitialized(bool) {
  UpgradesData.clear();
  UpgradesDataByQuest.clear();
  for (const ConfigsLib::DbQuestUpgrade& row : Db) {
    if (UpgradesData.contains(row.StartBuildingId)) Raise("entity {} has two upgrades", row.StartBuildingId);
    if (UpgradesDataByQuest.contains(row.QuestId)) Raise("quest {} has two upgrades", row.QuestId);
    // Both keys were found free above, so neither assignment replaces the upgrade of an earlier
    // row.
    UpgradesData[row.StartBuildingId] = UpgradesDataByQuest[row.QuestId] = UpgradeData::Of(row);
  }
}

}  // namespace Ostrel
