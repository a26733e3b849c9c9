#pragma once

#include <optional>
#include <vector>

#include "city/economy/client_settings.h"
#include "city/social/social_controller.h"
#include "core/constants/city_game.h"
#include "core/results/singletons.h"
#include "platform/loop/time.h"
#include "platform/stream/property.h"

namespace Ostrel {

class Inventory;
struct PlayerInfoData;

// The player of the city and all that he has, for one session.
class ProfileController final : public Vestra::SingletonBehaviour<ProfileController> {
 public:
  static void Describe(platform::Description<ProfileController>);

  // From the answer that has opened the session; one that lacks a needed part raises. The configuration must
  // be there.
  void Init(const platform::JsonObject& profile);

  std::optional<int> PlayerId;  // none before Init
  void SetPlayerId(int playerId) { PlayerId = playerId; }

  std::optional<platform::DateTime> CreationTime;
  bool IsNewPlayer = false;
  // Developers can play as somebody whom an advertisement has brought.
  static inline std::string appsFlyerId;
  static const std::string& getAppsFlyerId() { return appsFlyerId; }

  std::string CityName;
  std::string Greeting;  // for those who visit the city
  std::string AvatarName;
  std::string MergeUdid;  // the merge game keeps its saves under this name
  platform::Property<int> Level{1};
  std::vector<TestGroup> TestGroups;

  // Empty before Init.
  platform::Ptr<Ostrel::ClientSettings> ClientSettings;
  platform::Ptr<Ostrel::Inventory> Inventory;

  const platform::Ptr<Ostrel::SocialController> SocialController = platform::New<Ostrel::SocialController>();

 private:
  void TakePlayer(const PlayerInfoData& player);
  void JoinTestGroups(const platform::JsonArray& groups);
};

}  // namespace Ostrel
