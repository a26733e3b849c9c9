#include "city/economy/client_settings.h"

#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "platform/object/places.h"

namespace Ostrel {

using namespace platform;

ClientSettings::ClientSettings(const std::optional<JsonObject>& profile) {
  if (!profile) return;
  // Only numbers count as switches.
  music = profile->GetInt("music", 0) != 0;
  sound = profile->GetInt("sound", 0) != 0;
  superBucksConfirmation = profile->GetInt("payConfirm", 0) != 0;
  quality = profile->GetInt("quality", 0);
}

void ClientSettings::Set(bool& setting, bool on, Event<bool>& changed) {
  setting = on;
  Save();
  changed(on);
}

void ClientSettings::Save() const {
  CityServer().SaveSettigns(sound, music, quality, superBucksConfirmation);
}

std::string ClientSettings::ToString() const {
  return Fill("sound:{0}music:{1}quality:{2}superBucksConfirmation:{3}", sound, music, quality,
              superBucksConfirmation);
}

ClientSettings& TheClientSettings() { return *ProfileController::Instance->ClientSettings; }

}  // namespace Ostrel
