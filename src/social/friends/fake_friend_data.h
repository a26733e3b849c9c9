#pragma once

#include <vector>

#include "platform/stream/stream.h"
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
class FakeFriendData final : public IFriendData {
 public:
  static void Describe(platform::Description<FakeFriendData>);

  FakeFriendData() { FriendType = Vestra::FriendType::Fake; }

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
  Vestra::FriendState FriendState = Vestra::FriendState::None;

  platform::Ptr<FakeFriendData> Copy() const;  // nothing has happened yet with the copy

  void TranslateName();
  FakeFriendStatus GetFakeFriendStatus() const;  // that of his copy in the save
  void SetFakeFriendStatus(FakeFriendStatus status);
  bool CheckCanAppear() const;
  void TryAppear();
  bool CheckCanSendGift() const override;
  void TrySendGift();

  int GetCurrentExp() const;
  int GetCurrentLevel() const override;
  bool CheckCanRemove() const override { return RemovableType == Vestra::RemovableType::Always; }
  bool CheckInteraction(std::string_view key, int coolTimeDays) const override {
    return FriendInteractions::CanDoAgain(InteractionDatas, key, coolTimeDays);
  }
};

// The status of a scripted friend was set.
struct FakeFriendsUpdate {
  FakeFriendStatus targetStatus = FakeFriendStatus::None;

  static void Publish(FakeFriendStatus status);
  static platform::Stream<platform::Nothing> Receive(FakeFriendStatus status);  // once a frame
};

// All scripted friends there are. The player's own copies live in the save.
class FakeFriendsList final : public platform::Counted {
 public:
  static void Describe(platform::Description<FakeFriendsList>);
  static platform::Ptr<FakeFriendsList> GetInstance();  // names and ids are made anew

  std::vector<platform::Ptr<FakeFriendData>> FakeFriendDatas;

  platform::Ptr<FakeFriendData> GetFakeFriendData(std::string_view uniqueID) const;
  void StartAppear();
  std::vector<platform::Ptr<FakeFriendData>> GetRecommendedList() const;
  void AddDebugFakeFriends(int id);
};

}  // namespace Vestra
