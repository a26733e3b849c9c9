#pragma once

#include <optional>
#include <vector>

#include "city/config/entities/entity_data.h"
#include "city/profile/locations/location_locks.h"

// What the city's shop offers to the player here and now.
namespace Ostrel::ShopRules {

using Offers = std::vector<platform::Ptr<EntityData>>;

// The first thing that keeps him from buying.
enum class Hindrance {
  LocationLocked,
  NotUnlocked,
  Unique,
  Population,
  WrongLocation,
  CountLimitButStored,
  CountLimit,
  LandLimitButStored,
  AllLandTooLittle,
  NeedsLand,
  NoBlueprints,
  None,
};
Hindrance HindranceOf(const EntityData& entity);

bool IsListed(const EntityData& entity);  // on its page, though he may not be able to buy it yet
Offers GetEntities(ShopPage page);        // what he can buy comes first
bool IsNew(const EntityData& entity);     // it came with this version, and he has not seen it yet

std::optional<LocationLockObject> LockOfThisLocation();
bool MayStandHere(const EntityData& entity);

}  // namespace Ostrel::ShopRules
