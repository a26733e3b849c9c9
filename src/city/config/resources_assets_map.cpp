/*
 * Names the one field by which a ResourcesAssetsMap is described.
 */
#include "city/config/resources_assets_map.h"

#include "platform/object/described.h"

namespace Ostrel {

DESCRIBE(ResourcesAssetsMap) { FIELDS(Names); }

}  // namespace Ostrel
