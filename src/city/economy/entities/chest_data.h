#pragma once

#include "city/config/resource.h"

namespace Ostrel {

// What a chest costs, and what may be in it.
class ChestData final : public platform::Counted {
 public:
  explicit ChestData(const platform::JsonObject& chestInfo) : Id(chestInfo.GetNonNullInt("id")) {
    for (const platform::JsonValue& range : chestInfo["availableAwards"].AsArray())
      AvailableAwards.push_back(ResourceRate::FromJsonObject(range.AsObject()));
    if (const auto price = chestInfo.GetArray("price")) Price = Resource::DeserializeFromJsonArray(*price);
  }

  int Id;
  std::vector<ResourceRate> AvailableAwards;
  std::optional<Resources> Price;
};

}  // namespace Ostrel
