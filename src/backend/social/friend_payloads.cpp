/*
 * Lists the fields of each social payload for conversion from and to JSON. The names serve as the
 * JSON keys, so renaming a member changes what is exchanged with the backend.
 */
#include "backend/social/friend_payloads.h"

#include "platform/object/described.h"

namespace Vestra::FriendPayload {

DESCRIBE(UserMetadata) {
  FIELDS(level, save_timestamp, tag, best_level, razezavirir_id, user_name, garden_content, profile_image,
         helped_count, request_message_key, tortoise_power, tortoises_discovered, score, stars, disabled);
}
DESCRIBE(User) { FIELDS(id, username, display_name, avatar_url, metadata); }
DESCRIBE(Stats) { FIELDS(best_level, tortoise_power, tortoises_discovered, score, stars); }
DESCRIBE(Gifts) { FIELDS(recipients, reset_timestamp); }
DESCRIBE(Invites) { FIELDS(rewards_claimed, invites_sent, reset_timestamp); }
// The second key is the singular `invite`, though it holds an Invites; the struct Invite is a
// separate payload with a timestamp.
DESCRIBE(Metadata) { FIELDS(gifts, invite); }
DESCRIBE(Invite) { FIELDS(timestamp); }
DESCRIBE(Gift) { FIELDS(gift_id, reg_timestamp, expire_timestamp); }
DESCRIBE(UpdateInfoResponse) { FIELDS(tag); }
DESCRIBE(CheckUserNameResponse) { FIELDS(clean_word); }

}  // namespace Vestra::FriendPayload
