#include "social/friends/friend_data.h"

#include "core/helpers/debug.h"
#include "platform/object/described.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

DESCRIBE(FriendData) {
  FIELDS(Name, UniqueID, Level, ProfileImg, LatestAccessTime, InteractionDatas, InteractedDatas,
         InteractionCount);
  FIELDS(FriendType, presentUID, FriendRequestType);
}
DESCRIBE(FriendInteractionData) { FIELDS(InteractionDatas); }

int FriendInteractions::DaysSince(std::int64_t ticks) {
  return static_cast<int>(AppUtils::GetFlooredDiffDays(DateTime(ticks)));
}

bool FriendInteractions::CanDoAgain(const InteractionTimes& times, std::string_view key, int coolTimeDays) {
  const auto found = times.find(key);
  return found == times.end() || found->second == 0 || DaysSince(found->second) >= coolTimeDays;
}

void FriendData::Update(const FriendData& other) {
  Name = other.Name;
  UniqueID = other.UniqueID;
  Level = other.Level;
  LatestAccessTime = other.LatestAccessTime;
}

bool FriendData::CheckInteraction(std::string_view key, int coolTimeDays) const {
  const auto found = InteractionDatas.find(key);
  if (found == InteractionDatas.end() || found->second == 0) return true;
  Debug::LogErrorFormat("[Friend_log] CheckInteraction: {} _ {}", UniqueID,
                        FriendInteractions::DaysSince(found->second));
  return FriendInteractions::CanDoAgain(InteractionDatas, key, coolTimeDays);
}

void FriendInteractionData::AddInteraction(const std::string& key) {
  InteractionDatas[key] = AppUtils::GetGameTime().Ticks();
}

std::int64_t FriendInteractionData::GetInteraction(std::string_view key) const {
  const auto found = InteractionDatas.find(key);
  return found == InteractionDatas.end() ? 0 : found->second;
}

bool FriendInteractionData::CheckCanRemove(std::string_view key) const {
  return FriendInteractions::CanDoAgain(InteractionDatas, key, 1);
}

}  // namespace Vestra
