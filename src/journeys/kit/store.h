#pragma once

#include "journeys/player.h"

// How the device's store answers the next purchase. Without any of these the player pays.
namespace Journeys {

inline void WillCancel(Player& player) {
  player.services->script->Plan("store.buy", {platform::ServiceAnswer::Fail, "UserCancelled"});
}

inline void WillBeDeclined(Player& player) {
  player.services->script->Plan("store.buy", {platform::ServiceAnswer::Fail, "PaymentDeclined"});
}

inline void WillPayAfter(Player& player, float seconds) {
  player.services->script->Plan("store.buy", {.seconds = seconds});
}

}  // namespace Journeys
