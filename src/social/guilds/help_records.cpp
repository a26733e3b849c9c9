/*
 * Names, for each record of helps and packages, the fields its description covers, in the order of
 * their declaration.
 */
#include "social/guilds/help_records.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(GetHelpMembers) { FIELDS(message_id, request_timestamp, sender_uid, nickname, user_pic); }
DESCRIBE(SetHelpMembers) { FIELDS(key, request_timestamp); }
DESCRIBE(GetRewardPacks) { FIELDS(key); }
DESCRIBE(PackageReqVerifyor) { FIELDS(packageKey, requestMessageKey); }

}  // namespace Vestra
