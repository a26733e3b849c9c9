#pragma once

#include <optional>
#include <vector>

#include "city/economy/client_settings.h"
#include "city/economy/level.h"
#include "city/profile/event_manager.h"
#include "core/constants/city_game.h"
#include "core/results/singletons.h"
#include "core/time/timer_manager.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/stream/property.h"

namespace Ostrel {

class ActionsEventsController;
class AdAccelerateController;
class AdAwardController;
class BankAdAwardController;
class BankAdMaterialAwardController;
class BankAdMoneyAwardController;
class BingoController;
class ChestsManager;
class ClientVars;
class CommunityGiftManager;
class ConsumersManager;
class CurrencyManager;
class CutSceneManager;
class DailyBonusController;
class DailyRoll;
class DayliExpeditionFreeEnergy;
class DisasterController;
class DoubleAwardQuestController;
class Energy;
class EntityController;
class ExpansionsManager;
class FortuneWheelController;
class GiftMessagesManager;
class GlobalQuestManager;
class HelpManager;
class Inventory;
class LeaderboardsController;
class LoadableSprite;
class LocationLocksController;
class NewsController;
class Population;
class PromotionsController;
class ProtectEnergy;
class QuestManager;
class RequestMessagesManager;
class RequestsManager;
class RegularRNDQuestManager;
class Resource;
class SceneIDGenerator;
class SeaOrderBoardController;
class ShareLinkController;
class SkinsController;
class SocialController;
class StickerbookController;
class WakeUpData;
struct PlayerInfoData;
struct ShowAdData;
enum class AwardType;

// The player of the city and all that he has, for one session.
class ProfileController final : public Vestra::SingletonBehaviour<ProfileController> {
 public:
  static void Describe(platform::Description<ProfileController>);
  ProfileController();

  static constexpr std::string_view AVATARS_PATH = "Sprite/Avatars/";
  static constexpr std::string_view MISSING_AVATAR_NAME = "default";
  static constexpr std::string_view MISSING_AVATAR_PATH = "Sprite/Avatars/default";

  // From the answer that has opened the session; one that lacks a needed part raises. The configuration must
  // be there.
  platform::Task<> Init(platform::JsonObject profile);
  platform::Event<> OnInit;

  // --- Who he is. The operations tell the server.

  std::optional<int> PlayerId;  // none before Init
  std::optional<platform::DateTime> CreationTime;
  bool IsNewPlayer = false, IsWinter = false, DevAccount = false;
  std::string Name, CityName;
  std::string Greeting;  // for those who visit the city
  std::string AvatarName;
  std::string MergeUdid;       // the merge game keeps its saves under this name
  std::string PaymentGroupId;  // chooses the bank's rates
  std::vector<TestGroup> TestGroups;

  void SetPlayerId(int playerId) { PlayerId = playerId; }
  void SetName(std::string name);
  void RenameCity(std::string newCityName);  // a blank one is ignored
  void SetGreeting(std::string greeting);
  void SetAvatarName(std::string name);
  void SetRandomAvatar() { SetAvatarName("profile_avatar_07"); }
  platform::Ptr<LoadableSprite> Avatar();
  // Of any player: one of the game's faces, or for "facebook" the picture at the address.
  static platform::Ptr<LoadableSprite> MakeAvatar(std::string_view name, int playerId, std::string url);
  platform::Event<std::string> OnCityRenamed;
  platform::Event<> OnAvatarChanged;

  std::string GetSeason(std::string_view location) const;  // the folder of its ground: "def/Winter/"
  static std::string GetCountry();
  // Developers can play as somebody whom an advertisement has brought.
  static inline std::string appsFlyerId, idfa;
  static const std::string& getAppsFlyerId() { return appsFlyerId; }
  static std::string getIDFA();

  // --- What he has

  int GetCurrencyCount(AwardType type) const;  // 0 before Init
  // To the balance, the level, the inventory, the skins or the stickerbook, as its type says. The server is
  // not told.
  void AddResource(const Resource& resource);
  void AddResources(const std::vector<platform::Ptr<Resource>>& resources);

  // The ten kinds that went into the warehouse last. The newest has the order 1.
  void AddLastWarehouseEntityId(int id);
  std::optional<int> GetLastWarehouseEntityIdOrder(int id) const;

  // Of entities that overlap, those that may be stored go into the warehouse.
  void FixIntersectedEntities();

  // --- The managers. These are there from the start.

  const platform::Ptr<Ostrel::EventManager> EventManager = platform::New<Ostrel::EventManager>();
  const platform::Ptr<Vestra::TimerManager> TimerManager = platform::New<Vestra::TimerManager>();
  const platform::Ptr<Ostrel::SocialController> SocialController;
  platform::Ptr<Ostrel::Level> Level = platform::New<Ostrel::Level>(1, 0);

  // Empty before Init, which makes them in this order.
  platform::Ptr<Ostrel::WakeUpData> WakeUpData;
  platform::Ptr<Ostrel::CommunityGiftManager> CommunityGiftManager;
  platform::Ptr<Ostrel::ClientSettings> ClientSettings;
  platform::Ptr<Ostrel::ClientVars> ClientVars;
  platform::Ptr<Ostrel::Inventory> Inventory;
  platform::Ptr<Ostrel::CurrencyManager> CurrencyManager;
  platform::Ptr<Ostrel::Energy> Energy, ExpeditionEnergy;
  platform::Ptr<Ostrel::ProtectEnergy> ProtectEnergy;
  platform::Ptr<Ostrel::SceneIDGenerator> SceneIDGenerator;
  platform::Ptr<Ostrel::EntityController> EntityController;
  platform::Ptr<Ostrel::HelpManager> HelpManager;
  platform::Ptr<Ostrel::RequestsManager> RequestsManager;
  platform::Ptr<Ostrel::Population> Population;
  platform::Ptr<Ostrel::ExpansionsManager> ExpansionsManager;
  platform::Ptr<Ostrel::ConsumersManager> ConsumersManager;
  platform::Ptr<Ostrel::GlobalQuestManager> GlobalQuestManager;
  platform::Ptr<Ostrel::QuestManager> QuestManager;
  platform::Ptr<Ostrel::RegularRNDQuestManager> RegularRNDQuestManager;
  platform::Ptr<LocationLocksController> LocationsController;
  platform::Ptr<Ostrel::ActionsEventsController> ActionsEventsController;
  platform::Ptr<Ostrel::PromotionsController> PromotionsController;
  platform::Ptr<Ostrel::CutSceneManager> CutSceneManager;
  platform::Ptr<Ostrel::DisasterController> DisasterController;
  platform::Ptr<Ostrel::RequestMessagesManager> RequestMessagesManager;
  platform::Ptr<Ostrel::GiftMessagesManager> GiftMessagesManager;
  platform::Ptr<Ostrel::BingoController> BingoController;
  platform::Ptr<Ostrel::ShareLinkController> ShareLinkController;
  platform::Ptr<Ostrel::ChestsManager> ChestsManager;
  platform::Ptr<Ostrel::NewsController> NewsController;
  platform::Ptr<Ostrel::SkinsController> SkinsController;
  platform::Ptr<Ostrel::LeaderboardsController> LeaderboardsController;
  platform::Ptr<Ostrel::StickerbookController> StickerbookController;
  platform::Ptr<Ostrel::FortuneWheelController> FortuneWheelController;
  platform::Ptr<Ostrel::DailyBonusController> DailyBonusController;
  platform::Ptr<Ostrel::DoubleAwardQuestController> DoubleAwardQuestController;
  platform::Ptr<Ostrel::AdAwardController> AdAwardController;
  platform::Ptr<Ostrel::BankAdAwardController> BankAdAwardController;
  platform::Ptr<Ostrel::BankAdMoneyAwardController> BankAdMoneyAwardController;
  platform::Ptr<Ostrel::BankAdMaterialAwardController> BankAdMaterialAwardController;
  platform::Ptr<Ostrel::AdAccelerateController> AdAccelerateController;
  platform::Ptr<SeaOrderBoardController> SeaOrderBoard;
  // These stay empty when the server offers no such thing today.
  platform::Ptr<Ostrel::DailyRoll> DailyRoll;
  platform::Ptr<Ostrel::DayliExpeditionFreeEnergy> DayliExpeditionFreeEnergy;

 private:
  void OnUpdate() override;
  void OnDestroy() override;

  void TakePlayer(const PlayerInfoData& player, const platform::JsonObject& profile);
  void JoinTestGroups(const platform::JsonArray& groups);
  void MakePurse(const PlayerInfoData& player, const platform::JsonObject& profile, const ShowAdData& ads);
  void MakeCity(const PlayerInfoData& player, const platform::JsonObject& profile);
  void MakeFeatures(const platform::JsonObject& profile, const ShowAdData& ads);
  void StartCity();
  void StartTracking();
  void StartFriendships(const platform::JsonObject& profile);
  void FinishInit(const platform::JsonObject& profile);
  void ReadLastWarehouseEntityIds();

  std::string avatarUrl;
  platform::Ptr<LoadableSprite> avatar;
  std::vector<int> lastWarehouseEntityIds;  // the oldest first
};

ProfileController& TheProfile();

}  // namespace Ostrel
