#pragma once

#include <optional>
#include <vector>

#include "city/economy/client_settings.h"
#include "city/economy/level.h"
#include "city/social/social_controller.h"
#include "core/constants/city_game.h"
#include "core/results/singletons.h"
#include "core/time/timer_manager.h"
#include "platform/loop/time.h"
#include "platform/stream/property.h"

namespace Ostrel {

class CurrencyManager;
class Energy;
class Inventory;
class ProtectEnergy;
class Resource;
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
  std::vector<TestGroup> TestGroups;

  const platform::Ptr<Vestra::TimerManager> TimerManager = platform::New<Vestra::TimerManager>();
  platform::Ptr<Ostrel::Level> Level = platform::New<Ostrel::Level>(1, 0);

  // To the balance, the level or the inventory, as its type says.
  void AddResource(const Resource& resource);
  void AddResources(const std::vector<platform::Ptr<Resource>>& resources);

  // Empty before Init.
  platform::Ptr<Ostrel::ClientSettings> ClientSettings;
  platform::Ptr<Ostrel::Inventory> Inventory;
  platform::Ptr<Ostrel::CurrencyManager> CurrencyManager;
  platform::Ptr<Ostrel::Energy> Energy, ExpeditionEnergy;
  platform::Ptr<Ostrel::ProtectEnergy> ProtectEnergy;

  const platform::Ptr<Ostrel::SocialController> SocialController = platform::New<Ostrel::SocialController>();

 private:
  void OnUpdate() override { TimerManager->Update(); }
  void OpenPurse(const PlayerInfoData& player, const platform::JsonObject& profile);
  void TakePlayer(const PlayerInfoData& player);
  void JoinTestGroups(const platform::JsonArray& groups);
};

}  // namespace Ostrel
