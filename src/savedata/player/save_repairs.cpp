/*
 * Describes the record of repairs made to the save, a single flag.
 */
#include "savedata/player/save_repairs.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(PostProcessDataLocal) { FIELDS(WreckShipQuestRollback); }

}  // namespace Vestra
