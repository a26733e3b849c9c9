#include "backend/social/guild_records.h"

#include "backend/social/chat_extensions.h"
#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(GuildMetadata) { FIELDS(logo, min_level, guild_score); }
DESCRIBE(GuildData) { FIELDS(guild_id, name, type, user_count, desc, join_status, meta); }
DESCRIBE(GuildInfoMemberListData) {
  FIELDS(nickname, level, assist_count, helped_count, request_message_key, uid, type, user_pic);
}
DESCRIBE(GuildNotificationData) {
  FIELDS(Id, Code, Sender_Id, Sender_Name, Send_Time, Content, Sender_Profile_Image);
}
DESCRIBE(AbstractResponse) { FIELDS(error_code, msg); }
DESCRIBE(CreateGuildResponse) {
  BASE(AbstractResponse);
  FIELDS(guild_id);
}
DESCRIBE(ModifyGuildResponse) {
  BASE(AbstractResponse);
  FIELDS(data);
}
DESCRIBE(GuildInfoResponse) {
  BASE(AbstractResponse);
  FIELDS(data, member_list);
}
DESCRIBE(GuildNotificationsResponse) {
  BASE(AbstractResponse);
  FIELDS(Data);
}
DESCRIBE(CreateGuildRequest) { FIELDS(name, desc, open, meta); }
DESCRIBE(GuildInfoRequest) { FIELDS(guild_id); }

std::int64_t GuildNotificationData::Key() const { return ChatExtensions::MillisecondsOf(Send_Time); }

}  // namespace Vestra
