/*
 * Describes the record of offers seen, a list of their addresses.
 */
#include "savedata/player/tollwick_data_local.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(TollwickDataLocal) { FIELDS(ShownUrls); }

}  // namespace Vestra
