#pragma once

#include <optional>
#include <vector>

#include "city/social/socials.h"
#include "platform/data/json_object.h"
#include "platform/loop/task.h"

namespace Ostrel {

class Friend;
class LoadableSprite;
using FriendList = std::vector<platform::Ptr<Friend>>;

// One log-in to one network.
class ISocial : public platform::Counted {
 public:
  virtual Socials Social() const = 0;
  // The player as the network knows him.
  virtual std::optional<std::string> Id() const { return {}; }
  virtual platform::Ptr<LoadableSprite> Avatar() const { return {}; }
  virtual std::optional<std::string> Name() const { return {}; }

  virtual platform::Task<bool> LogIn(bool silent) = 0;  // a silent one fails where it would have to ask
  virtual platform::Task<std::optional<FriendList>> GetFriends() = 0;  // none when it failed
  virtual void LogOut() {}
  virtual void Update() {}

  std::string ToBaseString() const;  // for logs
};

// The friends whom the city's own server keeps. Everybody is logged in there.
class DefaultSocial final : public ISocial {
 public:
  Socials Social() const override { return Socials::Default; }
  platform::Task<bool> LogIn(bool) override { co_return true; }
  platform::Task<std::optional<FriendList>> GetFriends() override;

  // Appends those who have asked, have been asked or are recommended, unless the list has them.
  static void ParseRecommendedFriends(FriendList& list, const platform::JsonObject& answer);
};

namespace SocialHelper {
void CreateFriends(FriendList& friends, const platform::JsonObject& response);
}

}  // namespace Ostrel
