/*
 * Takes the player's switches from the profile and afterwards sends each change to the server. A
 * setter changes its property, whose subscription saves first and then raises the public event.
 * Save always sends all four values together, not just the one that changed.
 */
#include "city/economy/client_settings.h"

#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "platform/object/places.h"

namespace Ostrel {

using namespace platform;

ClientSettings::ClientSettings(const std::optional<JsonObject>& profile) {
  // Without a profile music and sound stay on. With one, a missing key reads as 0 and switches
  // them off.
  if (profile) {
    // Only numbers count as switches.
    music.Set(profile->GetInt("music", 0) != 0);
    sound.Set(profile->GetInt("sound", 0) != 0);
    superBucksConfirmation.Set(profile->GetInt("payConfirm", 0) != 0);
    quality = profile->GetInt("quality", 0);
  }
  // Subscribed after the values are read, so the Set calls above do not trigger a save. The lambda
  // copies the pointer to the event, as the pair itself ends with the loop.
  for (const auto& [setting, changed] : {std::pair(&music, &OnMusicChange),
                                         {&sound, &OnSoundChange},
                                         {&superBucksConfirmation, &OnSuperBucksConfirmationChange}}) {
    setting->Changes().Subscribe(this, [this, changed](bool on) {
      Save();
      (*changed)(on);
    });
  }
}

void ClientSettings::Save() const {
  CityServer().SaveSettigns(Sound(), Music(), quality, SuperBucksConfirmation());
}

std::string ClientSettings::ToString() const {
  return Fill("sound:{0}music:{1}quality:{2}superBucksConfirmation:{3}", Sound(), Music(), quality,
              SuperBucksConfirmation());
}

ClientSettings& TheClientSettings() { return *ProfileController::Instance->ClientSettings; }

}  // namespace Ostrel
