#pragma once

#include <string>

#include "platform/object/enum.h"
#include "platform/object/implements.h"
#include "platform/object/ordered_map.h"

namespace Vestra {

ENUM(FriendType, None, Real, Fake, Separator);
ENUM(FriendRequestType, None, RequestReceived, RequestSent);

// Times in ticks of the merge game's clock, and counts, by the kind of interaction.
using InteractionTimes = platform::OrderedMap<std::string, std::int64_t>;
using InteractionCounts = platform::OrderedMap<std::string, int>;

namespace FriendInteractions {
inline constexpr std::string_view Give = "PresentGive";
inline constexpr std::string_view Receive = "PresentReceive";

// The calendar days since then.
int DaysSince(std::int64_t ticks);
// So many days have gone by since the last time, or there was none.
bool CanDoAgain(const InteractionTimes& times, std::string_view key, int coolTimeDays);
}  // namespace FriendInteractions

// What the lists of friends show of real and scripted ones alike.
struct IFriendData {
  virtual const std::string& GetName() const = 0;
  virtual const std::string& GetUniqueID() const = 0;
  virtual int GetProfileImg() const = 0;
  // The player may do it (again) today.
  virtual bool CheckCanInteractionFriend(std::string_view key) const = 0;

 protected:
  ~IFriendData() = default;
};

// A friend, or somebody who asks or was asked to be one.
class FriendData final : public platform::Implements<IFriendData> {
 public:
  static void Describe(platform::Description<FriendData>);

  std::string Name;
  std::string UniqueID;
  int Level = 0;
  int ProfileImg = 0;
  std::int64_t LatestAccessTime = 0;
  InteractionTimes InteractionDatas;  // what the player did last
  InteractionTimes InteractedDatas;   // what the friend did last
  InteractionCounts InteractionCount;
  Vestra::FriendType FriendType = Vestra::FriendType::None;
  int presentUID = 0;
  Vestra::FriendRequestType FriendRequestType = Vestra::FriendRequestType::None;

  void Update(const FriendData& other);  // what may have changed meanwhile
  bool CheckInteraction(std::string_view key, int coolTimeDays) const;

  const std::string& GetName() const override { return Name; }
  const std::string& GetUniqueID() const override { return UniqueID; }
  int GetProfileImg() const override { return ProfileImg; }
  bool CheckCanInteractionFriend(std::string_view key) const override { return CheckInteraction(key, 1); }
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
