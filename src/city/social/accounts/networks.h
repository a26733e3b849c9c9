/*
 * Puts the accounts of the device behind ISocial, so that the social controller can treat them
 * alike. Each names its network, gives an id that may be missing, and logs in by a task that is
 * told whether to stay silent. Accounts other than Facebook have an empty list of friends to give,
 * which is not the same as the nothing that Facebook gives on an error.
 */
#pragma once

#include "city/social/accounts/achievements.h"
#include "city/social/social.h"

// The accounts of the device, as the city sees them.
namespace Ostrel {

class FacebookSocial final : public ISocial {
 public:
  static constexpr std::string_view AVATAR_NAME = "facebook";
  static void OpenCommunity();
  void InviteFriends();  // by a link: the network itself takes no invitations to games

  Socials Social() const override { return Socials::Facebook; }
  std::optional<std::string> Id() const override;
  platform::Ptr<LoadableSprite> Avatar() const override;
  std::optional<std::string> Name() const override { return name; }
  std::string PictureAddress() const;

  platform::Task<bool> LogIn(bool silent) override;
  platform::Task<std::optional<FriendList>> GetFriends() override;
  void LogOut() override;

 private:
  static constexpr int AVATAR_WIDTH = 256, AVATAR_HEIGHT = 256;
  platform::Task<bool> GetToken(bool silent);
  platform::Task<bool> ReadProfile();

  // Mutable because Avatar is const and makes the sprite at its first call.
  mutable platform::Ptr<LoadableSprite> avatar;
  // Filled by ReadProfile; before that, Name gives an empty text and not a missing one.
  std::string name;
};

// Its achievement calls go to the same client that LogIn authenticates.
class GPGSSocial final : public ISocial, public IAchievementPlatform {
 public:
  Socials Social() const override { return Socials::GooglePlayGameServices; }
  std::optional<std::string> Id() const override;
  platform::Task<bool> LogIn(bool silent) override;
  platform::Task<std::optional<FriendList>> GetFriends() override { co_return FriendList(); }
  void LogOut() override;

  platform::Task<bool> ReportProgress(std::string platformId, int percent) override;
  platform::Task<std::vector<State>> LoadAchievements() override;
  platform::Task<std::vector<std::string>> LoadDescriptions() override;
};

// For devices that have it.
class AppleSocial final : public ISocial {
 public:
  Socials Social() const override { return Socials::Apple; }
  std::optional<std::string> Id() const override;
  platform::Task<bool> LogIn(bool silent) override;
  platform::Task<std::optional<FriendList>> GetFriends() override { co_return FriendList(); }
  void LogOut() override;
  void Update() override;

 private:
  // Id reads the preferences at each call, so there is no second copy to keep in step.
  static constexpr std::string_view AppleUserIdKey = "AppleUserId";
  void OnMade() override;
  void ClearId();

  bool isUpdated = false;
};

// For developers: it is whoever they say.
class FakeSocial final : public ISocial {
 public:
  // These two decide whom the account claims to be, so they are to be set before it is used.
  Socials FakeSocialType = Socials::GooglePlayGameServices;
  std::string FakeId;

  Socials Social() const override { return FakeSocialType; }
  std::optional<std::string> Id() const override { return FakeId; }
  // Succeeds at once, silent or not.
  platform::Task<bool> LogIn(bool) override { co_return true; }
  platform::Task<std::optional<FriendList>> GetFriends() override { co_return FriendList(); }
};

}  // namespace Ostrel
