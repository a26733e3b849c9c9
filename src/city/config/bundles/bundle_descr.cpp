/*
 * Names the fields by which the map of bundles is read from JSON.
 */
#include "city/config/bundles/bundle_descr.h"

#include "platform/object/described.h"

namespace Ostrel {

DESCRIBE(BundleDescr) { FIELDS(Name, Hash, Size, DirectDeps, AllDeps, AddressNames); }
DESCRIBE(BundlesAssetsMap) { FIELDS(BundleDescrs); }

}  // namespace Ostrel
