#pragma once

#include "platform/object/counted.h"

namespace Ostrel {

// Owns several subscriptions that end together, before the one who made them does.
struct Subscriptions final : platform::Counted {};

}  // namespace Ostrel
