#pragma once

#include "platform/object/enum.h"

namespace Ostrel {

// Where a player can be logged in. The default is the city's own server.
ENUM(Socials, Facebook, GameCenter, GooglePlayGameServices, Default, Apple);

}  // namespace Ostrel
