#pragma once

#include <climits>

#include "platform/data/json_object.h"
#include "platform/object/counted.h"

namespace Ostrel {

class ClientVars;
class ITrigger;

// Whole numbers from one to another, both included.
struct TriggerRange {
  std::int64_t Least = INT_MIN, Most = INT_MAX;

  // {"from": {"value": 3, "compare": ">"}, "to": {"value": 9, "compare": "<="}}. A bound that is missing, or
  // that compares in any other way, lets every number pass.
  static TriggerRange Read(const std::optional<platform::JsonObject>& range);
  bool Contains(int number) const { return number >= Least && number <= Most; }
};

// One of a promotion's "triggers"; those that count do so in its variables. None for an unknown "type". What
// its "event" lacks raises.
platform::Ptr<ITrigger> ParseTrigger(const platform::JsonObject& description, ClientVars& vars);

}  // namespace Ostrel
