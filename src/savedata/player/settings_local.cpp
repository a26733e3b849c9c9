#include "savedata/player/settings_local.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(SettingsLocal) {
  FIELDS(OptionSoundEffect, OptionBGM, OptionHaptic, SelectedLanguage, OptionNotification,
         OptionNotification_Chest);
  FIELDS(OptionNotification_DailyDeals, OptionNotification_Energy, OptionNotification_SpawnerList);
  AFTER_READING(AddDefaultSpawners);
}

void SettingsLocal::AddDefaultSpawners() {
  for (const ItemCategory category : {ItemCategory::huayuan_gongjuxiang, ItemCategory::bolirongqi}) {
    if (!OptionNotification_SpawnerList.Contains(category))
      OptionNotification_SpawnerList.Set(category, true);
  }
}

}  // namespace Vestra
