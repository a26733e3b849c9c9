#pragma once

#include "platform/stream/property.h"

namespace Vestra {

// Every currency, level and counter of the saves is one of these.
using ObscuredIntReactiveProperty = platform::Property<int>;
using ObscuredFloatReactiveProperty = platform::Property<float>;

}  // namespace Vestra
