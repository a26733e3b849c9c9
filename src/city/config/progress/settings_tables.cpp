/*
 * Compares the bundle version of the profile with that of the loaded constants and logs the main
 * values.
 */
#include "city/config/progress/settings_tables.h"

#include "city/config/bundles/bundle_manager.h"

namespace Ostrel {

using namespace platform;

void ConstantsDB::DbInitialized(bool) {
  // Without a manager or a known version there is nothing to compare.
  const auto bundles = BundleManager::Instance ? BundleManager::Instance->BundlesVersion : std::nullopt;
  // A mismatch is just logged; the load goes on.
  if (bundles && *bundles != Db.BundlesVersion) {
    LogWarning("ConstantsDB: profile's bundle version ({}) != config's bundle version {}", *bundles,
               Db.BundlesVersion);
  }
  Log("ConstantsDB: DbInitialized: BundlesVersion: {}\nFriendHelpTimeSec: {}\nEnergyAdReward: {}\n",
      Db.BundlesVersion, Db.FriendHelpTimeSec, Db.EnergyAdReward);
}

}  // namespace Ostrel
