#include "social/friends/user_model.h"

#include "core/time/time_util.h"
#include "platform/data/json.h"
#include "platform/draw/text/tags.h"
#include "platform/net/backend_client.h"

namespace Vestra {

using namespace platform;

DESCRIBE(UserModel) {
  FIELDS(Id, Level, SaveTimestamp, Tag, Name, CampName, RazezavirirId, ProfilePicUrl, TortoisePower);
  FIELDS(TortoisesDiscovered, Score, StarCount, BestLevelId, Disabled, _userMetaName, GardenContent);
  FIELDS(ProfileImage, HelpedCount, RequestMessageKey);
}

UserModel::Friend::Friend(const UserModel& user) { FromJson(ToJson(user), static_cast<UserModel&>(*this)); }

FriendPayload::User UserModel::PayloadOf(const BackendUser& user) {
  FriendPayload::User payload{user.id, user.username, user.displayName, user.avatarUrl, {}};
  if (!user.metadata.empty()) FromJson(user.metadata, payload.metadata);
  return payload;
}

void UserModel::Take(const FriendPayload::User& user) {
  const FriendPayload::UserMetadata& known = user.metadata;
  Id = user.id;
  Name = CampName = AsTyped(user.username);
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
