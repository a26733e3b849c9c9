#pragma once

#include "platform/object/enum.h"

namespace platform {
class Renderer;
}

namespace Ostrel {

// The layers of the city map, from back to front.
ENUM(SortingLayers, Default, Railroad, Background, Ground, Flowers, Sidewalk, ExpansionsBorders, Road,
     delimiter_1, A1, A2, delimiter_a, B1, B2, delimiter_b, C1, C2, delimiter_2, ActionLayer, UFO,
     WorldCanvas);

void SortInto(platform::Renderer& renderer, SortingLayers layer, int order);

}  // namespace Ostrel
