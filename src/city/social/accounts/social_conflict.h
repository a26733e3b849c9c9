#pragma once

#include "city/social/social.h"

namespace Ostrel {

enum class PlayerDecision { Left, Right, Nothing };  // what he has now, what the account has, or neither

// An account that the player has logged in with leads to another city.
class SocialConflict final : public platform::Counted {
 public:
  SocialConflict(int playerId, platform::JsonObject profileData, platform::Ptr<ISocial> social)
      : PlayerId(playerId), ProfileData(std::move(profileData)), Socials{std::move(social)} {}

  const int PlayerId;
  const platform::JsonObject ProfileData;       // enough of that city to know it by
  std::vector<platform::Ptr<ISocial>> Socials;  // the first has found it

  void Merge(const SocialConflict& conflict);
  void LogOut();
  platform::Task<> AttachProfilesOurs();
  platform::Task<> AttachProfilesTheirs();
  std::string ToString() const;
};

}  // namespace Ostrel
