#pragma once

#include <optional>
#include <string>
#include <vector>

#include "city/config/resource_type.h"
#include "platform/loop/time.h"

namespace Ostrel {

class EntityData;

// What a kind of building brings at a time, as cards and panels tell it.
struct EntityYield {
  static EntityYield Of(const EntityData& kind);  // nothing of decorations, nor where the player has a choice
  static EntityYield OfFirstProduction(const EntityData& kind);

  std::string ForTimeText() const;  // "for 2 hours"

  std::vector<ResourceRate> Rates;
  std::optional<platform::TimeSpan> Time;
};

std::optional<std::string> DecorBonusText(const EntityData& kind);

}  // namespace Ostrel
