#pragma once

#include <string>
#include <vector>

#include "platform/object/counted.h"
#include "platform/object/enum.h"
#include "platform/object/ordered_map.h"

namespace Vestra {

class UserModel;

ENUM(FriendType, None, Real, Fake, Separator);
ENUM(FriendRequestType, None, RequestReceived, RequestSent);

// Times in ticks of the merge game's clock, and counts, by the kind of interaction.
using InteractionTimes = platform::OrderedMap<std::string, std::int64_t>;
using InteractionCounts = platform::OrderedMap<std::string, int>;

namespace FriendInteractions {
inline constexpr std::string_view Give = "PresentGive";
inline constexpr std::string_view Receive = "PresentReceive";

// The calendar days since then. From a clock that was ahead they count as many: nobody waits for that date.
int DaysSince(std::int64_t ticks);
// So many days have gone by since the last time, or there was none.
bool CanDoAgain(const InteractionTimes& times, std::string_view key, int coolTimeDays);
}  // namespace FriendInteractions

// A row in the lists of friends. What the kinds of rows do not answer for themselves is the answer of a
// title.
class IFriendData : public platform::Counted {
 public:
  static void Describe(platform::Description<IFriendData>);

  std::string Name;
  std::string UniqueID;
  int Level = 0;
  int ProfileImg = 0;
  std::int64_t LatestAccessTime = 0;
  platform::Ptr<UserModel> User;      // only real players have one
  InteractionTimes InteractionDatas;  // what the player did last
  InteractionTimes InteractedDatas;   // what the friend did last
  InteractionCounts InteractionCount;
  Vestra::FriendType FriendType = Vestra::FriendType::None;
  int presentUID = 0;
  Vestra::FriendRequestType FriendRequestType = Vestra::FriendRequestType::None;

  void Update(const IFriendData& other);  // what may have changed meanwhile
  virtual int GetCurrentLevel() const { return Level; }
  virtual bool CheckCanRemove() const { return false; }
  bool CheckCanRemoveFriend() const { return FriendType != Vestra::FriendType::Separator; }  // in general

  // --- Presents
  virtual bool CheckInteraction(std::string_view /*key*/, int /*coolTimeDays*/) const { return false; }
  // The player may do it (again) today.
  bool CheckCanInteractionFriend(std::string_view key) const { return CheckInteraction(key, 1); }
  virtual void AddInteraction(std::string_view key, bool checker);  // false: it counts as never done
  int GetInteractionCount(std::string_view key) const;
  void AddInteractionCount(std::string_view key, int count) { InteractionCount[std::string(key)] += count; }
  virtual int GetFamiliarity() const;  // each present counts one more than the one before
  virtual bool CheckCanSendGift() const { return false; }
};

// A friend, or somebody who asks or was asked to be one.
class FriendData final : public IFriendData {
 public:
  static void Describe(platform::Description<FriendData>);

  FriendData() = default;
  explicit FriendData(platform::Ptr<UserModel> user);

  bool CheckCanRemove() const override { return true; }
  bool CheckInteraction(std::string_view key, int coolTimeDays) const override;
  void AddInteraction(std::string_view key, bool checker) override;
  int GetFamiliarity() const override { return std::min(IFriendData::GetFamiliarity(), 99'999); }
  bool CheckCanSendGift() const override { return true; }
};

namespace UserModelExtension {
template <class User>
std::vector<platform::Ptr<FriendData>> ConvertData(const std::vector<platform::Ptr<User>>& users) {
  std::vector<platform::Ptr<FriendData>> friends;
  for (const auto& user : users) friends.push_back(platform::New<FriendData>(user));
  return friends;
}
}  // namespace UserModelExtension

// The title above the requests of one kind.
class FriendSeparatorData final : public IFriendData {
 public:
  FriendSeparatorData(std::string name, Vestra::FriendRequestType requestType);
};

// What the player did with one friend today. It outlives the friendship.
class FriendInteractionData final : public platform::Counted {
 public:
  static void Describe(platform::Description<FriendInteractionData>);

  InteractionTimes InteractionDatas;

  void AddInteraction(const std::string& key);
  std::int64_t GetInteraction(std::string_view key) const;  // 0 when there is none
  bool CheckCanRemove(std::string_view key) const;          // not done today
};

}  // namespace Vestra
