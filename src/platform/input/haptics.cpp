/*
 * Opens the first haptic device on the first call and keeps the result, even a null one, so that a
 * failure is not tried again.
 */
#include "platform/input/haptics.h"

#include <SDL.h>

namespace platform {

namespace {

SDL_Haptic* Device() {
  static SDL_Haptic* const device = [] -> SDL_Haptic* {
    if (SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0 || SDL_NumHaptics() == 0) return nullptr;
    SDL_Haptic* const opened = SDL_HapticOpen(0);
    return opened && SDL_HapticRumbleInit(opened) == 0 ? opened : nullptr;
  }();
  return device;
}

}  // namespace

void PlayHaptic(Haptic haptic) {
  if (!Device()) return;
  const bool isSuccess = haptic == Haptic::Success;
  // Strength goes from 0 to 1, the duration is in milliseconds.
  SDL_HapticRumblePlay(Device(), isSuccess ? 0.8f : 0.4f, isSuccess ? 120 : 20);
}

}  // namespace platform
