#pragma once

#include "city/config/database/data_base_controller.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"

// Short ways to what every entity deals with. For the sources of the entities only.
namespace Ostrel::Surroundings {

inline void Send(platform::Ptr<Request> request) { NetworkController::Instance->SendRequest(request); }
inline void PlaySound(AudioClipType sound) { CityAudioController::Instance->PlaySound(sound); }

}  // namespace Ostrel::Surroundings
