#pragma once

#include <optional>
#include <vector>

#include "core/constants/city_game.h"
#include "core/results/singletons.h"
#include "platform/loop/time.h"
#include "platform/stream/property.h"

namespace Ostrel {

// The player of the city and all that he has, for one session.
class ProfileController final : public Vestra::SingletonBehaviour<ProfileController> {
 public:
  static void Describe(platform::Description<ProfileController>);

  std::optional<int> PlayerId;  // none before a session is open
  void SetPlayerId(int playerId) { PlayerId = playerId; }

  std::optional<platform::DateTime> CreationTime;
  std::string CityName;
  std::string Greeting;  // for those who visit the city
  std::string AvatarName;
  std::string MergeUdid;  // the merge game keeps its saves under this name
  platform::Property<int> Level{1};
  std::vector<TestGroup> TestGroups;
};

}  // namespace Ostrel
