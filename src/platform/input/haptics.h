#pragma once

namespace platform {

enum class Haptic { Selection, Success };

// A short tremble of the device; nothing where it has none. The caller knows whether the player wants it.
void PlayHaptic(Haptic haptic);

}  // namespace platform
