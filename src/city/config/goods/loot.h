#pragma once

#include "city/config/resource.h"

namespace Ostrel {

// Something that drops, perhaps.
class Loot {
 public:
  static Loot Create(const ConfigsLib::DbResource& row);
  static std::vector<Loot> CreateAll(const std::vector<ConfigsLib::DbResource>& rows);
  Loot(platform::Ptr<Ostrel::Resource> resource, float rate, std::optional<platform::DateTime> start,
       std::optional<platform::DateTime> finish)
      : Resource(std::move(resource)), Rate(rate), DateStartUtc(start), DateFinishUtc(finish) {}

  platform::Ptr<Ostrel::Resource> Resource;
  float Rate;         // the chance, 0 to 1
  bool Need = false;  // an item that only drops while something asks for it
  std::optional<platform::DateTime> DateStartUtc, DateFinishUtc;

  bool IsOffered(platform::DateTime utc) const {
    return !(DateStartUtc > utc) && (!DateFinishUtc || *DateFinishUtc >= utc);
  }
};

}  // namespace Ostrel
