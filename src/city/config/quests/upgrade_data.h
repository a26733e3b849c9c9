#pragma once

#include <optional>

#include "city/config/configs_lib/quest_tables.h"

namespace Ostrel {

// A building that turns into another one.
struct UpgradeData {
  int FromEntityId = 0, ToEntityId = 0;
  std::optional<int> QuestId;  // that does it
  Ostrel::UpgradeType UpgradeType = Ostrel::UpgradeType::end;

  static UpgradeData Of(const ConfigsLib::DbQuestUpgrade& row) {
    return {row.StartBuildingId, row.FinishBuildingId, row.QuestId, row.Type};
  }
};

}  // namespace Ostrel
