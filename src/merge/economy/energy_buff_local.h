#pragma once

#include "core/time/steady_clock.h"
#include "platform/object/enum.h"
#include "platform/stream/property.h"

namespace Vestra {

// The times during which energy is endless, by a clock of their own, or its maximum raised. Unset dates mean
// never.
class EnergyBuffLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<EnergyBuffLocal>);

  platform::Property<platform::DateTime> huoli_wuqiongStart;
  platform::Property<platform::DateTime> huoli_wuqiongEnd;
  platform::Property<platform::DateTime> EnergyIncMaxCountStart;
  platform::Property<platform::DateTime> EnergyIncMaxCountEnd;
  SteadyClock Clock;
};

// A faster production for a time.
class ProductBuffLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<ProductBuffLocal>);

  platform::Property<platform::DateTime> ProductBuffStart;
  platform::Property<platform::DateTime> ProductBuffEnd;
  platform::Property<float> BuffPer;
};

}  // namespace Vestra
