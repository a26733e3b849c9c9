#include "social/guilds/help_records.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(SetHelpMembers) { FIELDS(key, request_timestamp); }
DESCRIBE(GetRewardPacks) { FIELDS(key); }

}  // namespace Vestra
