#pragma once

#include "platform/data/json_object.h"

namespace Vestra {

// The town of a resident, as the server tells a visitor: everybody begins with the same one, and his level
// says how far he has come since. content/local/resident_towns.json has the plans of the quarters that he
// builds. A letter there is the top corner of a plot, and "plots" says what may stand on it; "-" is the rest
// of a plot, and "." stays free.
platform::JsonObject TownOfResident(const platform::JsonObject& resident);

}  // namespace Vestra
