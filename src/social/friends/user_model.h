#pragma once

#include "backend/social/friend_payloads.h"
#include "platform/loop/time.h"
#include "platform/object/counted.h"

namespace platform {
struct BackendUser;
}

namespace Vestra {

// A player as the backend's social functions know him.
class UserModel : public platform::Counted {
 public:
  static void Describe(platform::Description<UserModel>);
  class Friend;
  class Player;

  std::string Id;
  int Level = 0;
  platform::DateTime SaveTimestamp;  // in local time
  std::string Tag;                   // by which others find him; empty until he has a profile
  std::string Name;                  // of the account
  std::string CampName;              // shown to others
  std::string RazezavirirId;
  std::string ProfilePicUrl;
  int TortoisePower = 0, TortoisesDiscovered = 0, Score = 0, StarCount = 0;
  std::string BestLevelId;
  bool Disabled = false;
  int ProfileImage = 0;
  int HelpedCount = 0;
  std::string RequestMessageKey;
  std::string GardenContent;

  const std::string& UserMetaName() const { return _userMetaName.empty() ? CampName : _userMetaName; }
  void SetUserMetaName(std::string name) { _userMetaName = std::move(name); }
  FriendPayload::Stats GetStats() const {
    return {BestLevelId, TortoisePower, TortoisesDiscovered, Score, StarCount};
  }
  std::string ToString() const { return "Id: " + Id + ", Tag: " + Tag + ", Name: " + Name; }
  virtual bool ShouldAppear(bool /*editMode*/) const { return true; }

  // As a UserModel or one of its subclasses.
  template <class T = UserModel>
  static platform::Ptr<T> FromNakamaUser(const FriendPayload::User& user) {
    const auto model = platform::New<T>();
    model->Take(user);
    return model;
  }
  template <class T = UserModel>
  static platform::Ptr<T> FromApiUser(const platform::BackendUser& user) {
    return FromNakamaUser<T>(PayloadOf(user));
  }

 private:
  static FriendPayload::User PayloadOf(const platform::BackendUser& user);
  void Take(const FriendPayload::User& user);

  std::string _userMetaName;
};

class UserModel::Friend final : public UserModel {
 public:
  enum PlayerProfileType { DEFAULT, NPC };

  Friend() = default;
  explicit Friend(const UserModel& user);

  bool IsHidden = false, IsBlocked = false;
  int ProfileType = DEFAULT;
  std::string Source;
  int Status = 0;

  bool ShouldAppear(bool editMode) const override {
    return !Disabled && !editMode && !IsHidden && !IsBlocked;
  }
};

// The player himself. Times are Unix seconds.
class UserModel::Player final : public UserModel {
 public:
  int RewardsClaimed = 0;
  int InvitesSent = 0;  // since the last reward
  std::int64_t InviteResetTimestamp = 0, GiftResetTimestamp = 0;
  std::vector<std::string> GiftRecipients;  // until that reset

  int GiftsSent() const { return static_cast<int>(GiftRecipients.size()); }
  bool IsCreated() const { return !Tag.empty(); }
};

}  // namespace Vestra
