/*
 * Holds what the rows of friends have in common: who they are, when something was last done with
 * them and how often. Times are kept in ticks by the kind of interaction, and a missing entry and
 * a zero both mean never. CanDoAgain turns them into cooldowns, which real friends, scripted
 * friends and the daily records share, while the counts feed the familiarity.
 */
#include "social/friends/friend_data.h"

#include <cmath>

#include "core/helpers/debug.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/social/friends_data_local.h"
#include "scene/game_time.h"
#include "social/friends/user_model.h"

namespace Vestra {

using namespace platform;

DESCRIBE(IFriendData) {
  FIELDS(Name, UniqueID, Level, ProfileImg, LatestAccessTime, InteractionDatas, InteractedDatas,
         InteractionCount);
  FIELDS(User, FriendType, presentUID, FriendRequestType);
}
DESCRIBE(FriendData) { BASE(IFriendData); }
DESCRIBE(FriendInteractionData) { FIELDS(InteractionDatas); }

int FriendInteractions::DaysSince(std::int64_t ticks) {
  return static_cast<int>(std::abs(AppUtils::GetFlooredDiffDays(DateTime(ticks))));
}

bool FriendInteractions::CanDoAgain(const InteractionTimes& times, std::string_view key, int coolTimeDays) {
  const auto found = times.find(key);
  // With a cooldown of 1, something done today has to wait and something done yesterday may be
  // repeated.
  return found == times.end() || found->second == 0 || DaysSince(found->second) >= coolTimeDays;
}

void IFriendData::Update(const IFriendData& other) {
  Name = other.Name;
  UniqueID = other.UniqueID;
  Level = other.Level;
  LatestAccessTime = other.LatestAccessTime;
  // A source without a user model does not wipe the one already known. Picture, times and counts
  // stay as well.
  if (other.User) User = other.User;
}

void IFriendData::AddInteraction(std::string_view key, bool checker) {
  // The zero resets the cooldown, but the count of earlier times stays.
  InteractionDatas[std::string(key)] = checker ? AppUtils::GetGameTime().Ticks() : 0;
  if (checker) AddInteractionCount(key, 1);
}

int IFriendData::GetInteractionCount(std::string_view key) const {
  const auto found = InteractionCount.find(key);
  return found == InteractionCount.end() ? 0 : found->second;
}

int IFriendData::GetFamiliarity() const {
  // Three presents are worth 1 + 2 + 3 = 6. With three given and two received the familiarity is 6
  // + 3 = 9.
  const auto sumUpTo = [](int presents) { return presents * (presents + 1) / 2; };
  return sumUpTo(GetInteractionCount(FriendInteractions::Give)) +
         sumUpTo(GetInteractionCount(FriendInteractions::Receive));
}

FriendSeparatorData::FriendSeparatorData(std::string name, Vestra::FriendRequestType requestType) {
  Name = std::move(name);
  FriendType = Vestra::FriendType::Separator;
  FriendRequestType = requestType;
}

FriendData::FriendData(Ptr<UserModel> user) {
  User = std::move(user);
  // Reads the member, since the parameter was emptied by the move. The user must not be null.
  Name = User->Name;
  UniqueID = User->Id;
  Level = User->Level;
  LatestAccessTime = User->SaveTimestamp.Ticks();
  presentUID = -1;
}

void FriendData::AddInteraction(std::string_view key, bool checker) {
  // Has to come first: the log below reads the entry without checking that it exists.
  IFriendData::AddInteraction(key, checker);
  Debug::LogFormat("[Friend_log] AddInteraction: {} _ {} - {}", UniqueID, key,
                   InteractionDatas.find(key)->second);
  if (key == FriendInteractions::Give) TheSave().FriendsData->AddInteraction(UniqueID, std::string(key));
}

bool FriendData::CheckInteraction(std::string_view key, int coolTimeDays) const {
  const auto found = InteractionDatas.find(key);
  // Answers early what CanDoAgain would also allow, so that the log has a real time to count from.
  if (found == InteractionDatas.end() || found->second == 0) return true;
  Debug::LogFormat("[Friend_log] CheckInteraction: {} _ {}", UniqueID,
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
  // The record may go once the interaction is at least a day old or was never made.
  return FriendInteractions::CanDoAgain(InteractionDatas, key, 1);
}

}  // namespace Vestra
