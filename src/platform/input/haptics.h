#pragma once

namespace platform {

enum class Haptic { Selection, Success };

// A short tremble of the device; nothing where it has none. The games ask for it by Device::Vibrate.
void PlayHaptic(Haptic haptic);

}  // namespace platform
