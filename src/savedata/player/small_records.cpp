/*
 * Describes two small records of the save, each with one field.
 */
#include "savedata/player/small_records.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(PostProcessDataLocal) { FIELDS(WreckShipQuestRollback); }
DESCRIBE(TollwickDataLocal) { FIELDS(ShownUrls); }

}  // namespace Vestra
