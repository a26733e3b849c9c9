/*
 * Describes the settings, fills in default generators and joins the music and sound switches with
 * the town's. The defaults are set on construction and again after reading, so a save without them
 * gains them too.
 */
#include "savedata/player/settings_local.h"

#include "city/economy/client_settings.h"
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
    // An entry that is there stays, so a generator switched off isn't switched on again.
    if (!OptionNotification_SpawnerList.Contains(category))
      OptionNotification_SpawnerList.Set(category, true);
  }
}

// Where the two differ, one of them was switched off and the other never heard of it.
void SettingsLocal::ShareWith(Ostrel::ClientSettings& town) {
  if (town.Music() && !OptionBGM.Get()) town.SetMusic(false);
  if (town.Sound() && !OptionSoundEffect.Get()) town.SetSound(false);
  // Taken over last, since the comparison needs this game's own values.
  OptionBGM = town.ShareMusic();
  OptionSoundEffect = town.ShareSound();
}

}  // namespace Vestra
