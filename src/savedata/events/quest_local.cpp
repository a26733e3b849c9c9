#include "savedata/events/quest_local.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(QuestLocal) { FIELDS(Opened, Completed, BookmarkKey, PaidAreas); }

}  // namespace Vestra
