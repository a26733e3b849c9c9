#pragma once

#include <string>

#include "platform/object/enum.h"

// What the guild's chat tells about helps and packages.
namespace Vestra {

// A request for energy that the player has answered.
struct SetHelpMembers {
  static void Describe(platform::Description<SetHelpMembers>);
  std::string key;  // of the request's message
  std::int64_t request_timestamp = 0;
};

// A package of which the player has taken his share.
struct GetRewardPacks {
  static void Describe(platform::Description<GetRewardPacks>);
  std::string key;  // of the purchase's message
};

}  // namespace Vestra
