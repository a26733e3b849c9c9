#pragma once

#include "platform/object/enum.h"

namespace Ostrel {

// How much of the HUD is seen. The window in front decides.
ENUM(HudState, OnlyTop, Show, OnlyTopNoExp, Hide);

}  // namespace Ostrel
