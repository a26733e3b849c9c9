#pragma once

#include "backend/social/friend_payloads.h"
#include "platform/loop/time.h"
#include "platform/object/counted.h"

namespace Vestra {

// A player as the backend's social functions know him.
class UserModel : public platform::Counted {
 public:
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

  // As a UserModel or one of its subclasses.
  template <class T = UserModel>
  static platform::Ptr<T> FromNakamaUser(const FriendPayload::User& user) {
    const auto model = platform::New<T>();
    model->Take(user);
    return model;
  }

 private:
  void Take(const FriendPayload::User& user);
};

}  // namespace Vestra
