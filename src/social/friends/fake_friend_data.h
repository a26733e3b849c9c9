#pragma once

#include <vector>

#include "social/friends/friend_data.h"

namespace Vestra {

ENUM(FakeFriendStatus, None, Recommended, Request, Received, Reject, Friend);
ENUM(AppearTimingType, None, QuestCleared, LevelAchievement);
ENUM(AppearType, None, Recommended, Received);
ENUM(GrowType, None, EXPRatio);
ENUM(RemovableType, Always, Cant);
ENUM(SendGiftType, None, Number, SteadyPeriod, SteadyTime);
ENUM(FriendState, None, MyFriend, Unfriend);

// A friend who follows a script: when he turns up, how he grows, when he sends presents.
class FakeFriendData final : public platform::Implements<IFriendData> {
 public:
  static void Describe(platform::Description<FakeFriendData>);

  std::string CurrentName;  // or the end of the key under which it is translated
  int CurrentImage = 0;
  Vestra::AppearTimingType AppearTimingType = Vestra::AppearTimingType::LevelAchievement;
  int AppearTimingValue = 0;  // a quest or a level
  Vestra::AppearType AppearType = Vestra::AppearType::Recommended;
  Vestra::GrowType GrowType = Vestra::GrowType::EXPRatio;
  float GrowValue = 1;  // of the player's experience, or a fixed level
  Vestra::RemovableType RemovableType = Vestra::RemovableType::Always;
  Vestra::SendGiftType SendGiftType = Vestra::SendGiftType::SteadyPeriod;
  int SendGiftValue = 1;
  FakeFriendStatus Status = FakeFriendStatus::None;

  std::string Name;
  std::string UniqueID;
  int Level = 0;
  int ProfileImg = 0;
  std::int64_t LatestAccessTime = 0;
  InteractionTimes InteractionDatas;
  InteractionTimes InteractedDatas;
  InteractionCounts InteractionCount;
  Vestra::FriendState FriendState = Vestra::FriendState::None;
  int presentUID = 0;
  Vestra::FriendRequestType FriendRequestType = Vestra::FriendRequestType::None;

  platform::Ptr<FakeFriendData> Copy() const;  // nothing has happened yet with the copy

  const std::string& GetName() const override { return Name; }
  const std::string& GetUniqueID() const override { return UniqueID; }
  int GetProfileImg() const override { return ProfileImg; }
  bool CheckCanInteractionFriend(std::string_view key) const override {
    return FriendInteractions::CanDoAgain(InteractionDatas, key, 1);
  }
};

// All scripted friends there are. The player's own copies live in the save.
class FakeFriendsList final : public platform::Counted {
 public:
  static void Describe(platform::Description<FakeFriendsList>);
  static platform::Ptr<FakeFriendsList> GetInstance();  // names and ids are made anew

  std::vector<platform::Ptr<FakeFriendData>> FakeFriendDatas;

  platform::Ptr<FakeFriendData> GetFakeFriendData(std::string_view uniqueID) const;
};

}  // namespace Vestra
