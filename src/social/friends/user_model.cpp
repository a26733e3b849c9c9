#include "social/friends/user_model.h"

#include "core/time/time_util.h"

namespace Vestra {

void UserModel::Take(const FriendPayload::User& user) {
  const FriendPayload::UserMetadata& known = user.metadata;
  Id = user.id;
  Name = CampName = user.username;
  ProfilePicUrl = user.avatar_url;
  Level = known.level;
  SaveTimestamp = DateTimeAssistant::UnixTimeToDateTime(known.save_timestamp * 1000);
  Tag = known.tag;
  RazezavirirId = known.razezavirir_id;
  BestLevelId = known.best_level;
  TortoisePower = known.tortoise_power;
  TortoisesDiscovered = known.tortoises_discovered;
  Score = known.score;
  StarCount = known.stars;
  Disabled = known.disabled;
  ProfileImage = known.profile_image;
  HelpedCount = known.helped_count;
  RequestMessageKey = known.request_message_key;
}

}  // namespace Vestra
