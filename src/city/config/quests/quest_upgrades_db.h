#pragma once

#include "city/config/database/config_db_handler.h"
#include "city/config/quests/upgrade_data.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

// The buildings that quests turn into others.
class QuestUpgradesDB final : public ConfigDbHandler<ConfigsLib::DbQuestUpgrades> {
 public:
  platform::OrderedMap<int, UpgradeData> UpgradesData;  // by the building that it begins with
  platform::OrderedMap<int, UpgradeData> UpgradesDataByQuest;

 protected:
  void DbInitialized(bool validate) override;
};

}  // namespace Ostrel
