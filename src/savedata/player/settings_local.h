#pragma once

#include <string>

#include "core/constants/items.h"
#include "platform/stream/collections.h"
#include "platform/stream/property.h"

namespace Ostrel {
class ClientSettings;
}

namespace Vestra {

// What the player has chosen in the settings.
class SettingsLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<SettingsLocal>);
  SettingsLocal() { AddDefaultSpawners(); }

  // From now on each game's settings switch the music and the sounds of both.
  void ShareWith(Ostrel::ClientSettings& town);

  using Switch = platform::Property<bool>;
  Switch OptionSoundEffect{true};
  Switch OptionBGM{true};
  Switch OptionHaptic{true};
  std::string SelectedLanguage;     // empty: the device's
  Switch OptionNotification{true};  // without it the others do nothing
  Switch OptionNotification_Chest{true};
  Switch OptionNotification_DailyDeals{true};
  Switch OptionNotification_Energy{true};
  // The generators that tell when they are ready. Those that are missing are silent.
  platform::ReactiveMap<ItemCategory, bool> OptionNotification_SpawnerList;

 private:
  void AddDefaultSpawners();
};

}  // namespace Vestra
