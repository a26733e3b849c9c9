#pragma once

#include <cstdint>
#include <string>

#include "platform/object/enum.h"

namespace platform {

ENUM(AdPrecision, Unknown, Estimated, PublisherProvided, Precise);

struct AdValue {
  std::int64_t micros = 0;  // millionths of a US dollar
  AdPrecision precision = AdPrecision::Unknown;
};

// Published as soon as a film is on the screen: what its network pays for that.
struct AdPaid {
  AdValue value;
  std::string network;  // the network's class
};

}  // namespace platform
