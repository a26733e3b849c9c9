/*
 * Turns the JSON of a profile into the running set of managers that ProfileController holds. Plain
 * fields are taken first, then the managers are constructed in three batches (purse, city,
 * features), and a second pass starts them with Init and StartTracking calls, some of them
 * awaited. A manager that needs one from a later batch has to wait for that second pass. Test
 * groups and the payment group are read at the very beginning because later steps decide by them.
 */
#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/economy/actions_events_controller.h"
#include "city/economy/ad_controllers.h"
#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/economy/disaster_controller.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/fortune_wheel_controller.h"
#include "city/economy/inventory.h"
#include "city/economy/population.h"
#include "city/net/objects/player_data.h"
#include "city/net/objects/rows.h"
#include "city/offer_windows/billing_controller.h"
#include "city/profile/features/chests_manager.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/features/leaderboards.h"
#include "city/profile/features/news_controller.h"
#include "city/profile/features/share_link_controller.h"
#include "city/profile/features/skins_controller.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/consumers_manager.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_manager.h"
#include "city/quests/regular/regular_quest_manager.h"
#include "city/quests/sea_order_board/sea_order_board_controller.h"
#include "city/social/help_manager.h"
#include "city/social/mail/mail_managers.h"
#include "city/social/social_controller.h"
#include "city/tutorials/cutscenes/cut_scene_manager.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/text/html.h"
#include "core/time/time_manager.h"
#include "platform/data/json.h"
#include "platform/device/service_memory.h"
#include "platform/draw/text/tags.h"
#include "platform/object/random.h"
#include "savedata/player/purse_local.h"
#include "telemetry/analytics/player_properties.h"
#include "telemetry/crashlytics_helper.h"

// How the player's managers are made and started. The order matters: each may ask those before it.
namespace Ostrel {

using namespace platform;

namespace {

// Asks TestGroups, so the answer holds only after JoinTestGroups has run. It is asked when the
// manager gets its data and again when its tracking starts, and both answers must agree.
bool GetsRegularQuests(const ProfileController& player) {
  return std::ranges::count(player.TestGroups, TestGroup::RegularRndQuestsOn) > 0;
}

}  // namespace

// The profile is taken by value because a coroutine keeps its own copy across each co_await.
// FinishInit still reads from it after several suspensions, when a caller's object might be gone.
Task<> ProfileController::Init(JsonObject profile) {
  const auto player = FromJson<PlayerInfoData>(profile["player"].ToJson());
  // Comes before the managers: PaymentGroupId and TestGroups, set here, are needed while
  // promotions and quests are being constructed.
  TakePlayer(player, profile);
  const auto ads = FromJson<ShowAdData>(profile["showAd"].ToJson());
  // Set before the promotions start tracking, since the daily sale asks BillingController whether
  // the player is a payer. Missing values count as 0.
  BillingController::Instance->PurchasesCount = profile.GetInt("paymentCount", 0);
  BillingController::Instance->PurchasesSum = profile.GetInt("paymentSum", 0);
  WakeUpData = New<Ostrel::WakeUpData>();
  CommunityGiftManager = New<Ostrel::CommunityGiftManager>();
  MakePurse(player, profile, ads);
  MakeCity(player, profile);
  MakeFeatures(profile, ads);
  // The call is made before the social controller is awaited and its result is awaited afterwards,
  // so the two can overlap. Both have finished when StartCity runs.
  const auto gifts = CommunityGiftManager->Init();
  co_await *SocialController->Init();
  co_await *gifts;

  StartCity();
  SeaOrderBoard = co_await SeaOrderBoardController::Create();
  StartTracking();
  co_await BingoController->Init();
  FinishInit(profile);
  // Gets the data as it came in the JSON, without what Init has chosen since, such as a random
  // avatar or city name.
  Vestra::AnalyticsController::UpdatePlayerInfo_EventAnalytics(player);
}

void ProfileController::TakePlayer(const PlayerInfoData& player, const JsonObject& profile) {
  IsNewPlayer = profile.GetBool("new_player", false);
  JoinTestGroups(profile.GetArray("testGroups").value_or(JsonArray()));
  PlayerId = player.PlayerId;
  MergeUdid = player.MergeUdid.value_or("");
  // A missing udid and an empty one are treated alike: both are replaced by a new one.
  if (MergeUdid.empty()) MergeUdid = NewGuid();
  Vestra::PurseLocal::Known = profile.GetObject("mergeChanges");
  Name = AsTyped(Vestra::HtmlDecode(player.Name.value_or("")));
  CityName = AsTyped(Vestra::HtmlDecode(player.CityName.value_or("")));
  Greeting = AsTyped(profile.GetText("greetingMessage"));
  AvatarName = player.AvatarName.value_or("");
  avatarUrl = player.ThumbUrl.value_or("");
  // Without a time in the data CreationTime keeps the value it had.
  if (player.CreationTime) {
    CreationTime = Vestra::TheTime().ServerTimestampToClientTime(*player.CreationTime);
  }
  IsWinter = player.IsWinter;
  PaymentGroupId = player.BankSegment;
  DevAccount = profile.GetBool("admin", false);

  // The first test looks at the optional itself, so a name that is present but empty does not lead
  // to a random avatar. The name "facebook" does when there is no url to go with it.
  if (!player.AvatarName || (AvatarName == "facebook" && avatarUrl.empty())) SetRandomAvatar();
  // Only new players without a city name get past this line. A new player who already has one
  // keeps it, together with the greeting from the JSON.
  if (!IsNewPlayer || !CityName.empty()) return;  // who quits during the first tutorial is new once more
  constexpr int cityNames = 20;
  // The name comes from numbered localization keys, so raising cityNames needs a text for each
  // added number.
  RenameCity(Localization::Loc(Format("#MOBILE_CITY_NAME_{}", RandomInt(1, cityNames + 1))));
  SetGreeting(Localization::Loc("#WELCOME_FRIEND_MESSAGE"));
}

// Appends to TestGroups without clearing it. Numbers are cast to the enum unchecked, so a group
// that has no enumerator is kept too and just matches none of the named ones.
void ProfileController::JoinTestGroups(const JsonArray& groups) {
  for (const JsonValue& number : groups) {
    ReadRow("testGroups", number, [&] {
      const TestGroup group = TestGroups.emplace_back(static_cast<TestGroup>(number.ToInt()));
      // Instance may be null; the group is then joined without a crash marker.
      if (const auto crashes = Vestra::CrashlyticsHelper::Instance)
        crashes->AddMarker("testgroup-" + ToText(group));
    });
  }
}

void ProfileController::MakePurse(const PlayerInfoData& player, const JsonObject& profile,
                                  const ShowAdData& ads) {
  ClientSettings = New<Ostrel::ClientSettings>(profile.GetObject("settings"));
  ClientVars = New<Ostrel::ClientVars>(profile.GetObject("clientVars"));
  Inventory = New<Ostrel::Inventory>(profile.GetObject("inventory"));
  CurrencyManager = New<Ostrel::CurrencyManager>(player);
  Level = New<Ostrel::Level>(player.Level, player.ExperienceOnLevel);
  const EnergyClientDB& windows = *TheDataBase().EnergyClientDB;
  // value() throws when the data is absent, here and for the pools below, so a profile without its
  // energies stops Init instead of starting with made-up ones.
  const EnergiesData& pools = player.Energies.value();
  // The two pools share one class and differ in award type, stored pool, ad data and the windows
  // from the config.
  Energy = New<Ostrel::Energy>(AwardType::energy, pools.Basic.value(), ads.Energy, windows.Basic());
  ExpeditionEnergy = New<Ostrel::Energy>(AwardType::expedition_energy, pools.Expedition.value(),
                                         ads.ExpeditionEnergy, windows.Expedition());
  ProtectEnergy = New<Ostrel::ProtectEnergy>(player.ProtectEnergy.value());
}

void ProfileController::MakeCity(const PlayerInfoData& player, const JsonObject& profile) {
  SceneIDGenerator = New<Ostrel::SceneIDGenerator>();
  EntityController = New<Ostrel::EntityController>(profile, false);
  HelpManager = New<Ostrel::HelpManager>();
  RequestsManager = New<Ostrel::RequestsManager>();
  Population = New<Ostrel::Population>(player);
  ExpansionsManager = New<Ostrel::ExpansionsManager>(profile);
  ConsumersManager = New<Ostrel::ConsumersManager>();
  GlobalQuestManager = New<Ostrel::GlobalQuestManager>();
  QuestManager = New<Ostrel::QuestManager>(profile.GetObject("quests"));
  // Made for players outside the group too, with nullopt for its data, because FinishInit hands
  // the manager to ConsumersManager without asking for the group.
  RegularRNDQuestManager = New<Ostrel::RegularRNDQuestManager>(
      GetsRegularQuests(*this) ? profile.GetObject("regularQuests") : std::nullopt);
  LocationsController = New<LocationLocksController>(profile);
  // Made before PromotionsController, since the bank sales ask it through TheProfile(), in their
  // own constructors, whether an action can still be used.
  ActionsEventsController =
      New<Ostrel::ActionsEventsController>(profile["promotions"].AsObject().GetObject("awards"));
  PromotionsController = New<Ostrel::PromotionsController>(profile["promotions"].AsObject());
  CutSceneManager = New<Ostrel::CutSceneManager>();
  DisasterController = New<Ostrel::DisasterController>();
}

void ProfileController::MakeFeatures(const JsonObject& profile, const ShowAdData& ads) {
  // Both message managers are made without providers. StartFriendships registers those once the
  // owners of the gifts and requests have had their Init.
  RequestMessagesManager = New<Ostrel::RequestMessagesManager>();
  GiftMessagesManager = New<Ostrel::GiftMessagesManager>();
  BingoController = New<Ostrel::BingoController>();
  ShareLinkController = New<Ostrel::ShareLinkController>();
  ChestsManager = New<Ostrel::ChestsManager>(profile["chests"].AsObject());
  NewsController = New<Ostrel::NewsController>(profile["news"].AsObject());
  SkinsController = New<Ostrel::SkinsController>(profile.GetArray("skins"));
  LeaderboardsController = New<Ostrel::LeaderboardsController>(profile["leaderboards"].AsArray());
  StickerbookController = New<Ostrel::StickerbookController>(profile.GetObject("stickerbook"));
  FortuneWheelController =
      New<Ostrel::FortuneWheelController>(profile.GetObject("luckyWheel"), ads.LuckyWheel);
  DailyBonusController = New<Ostrel::DailyBonusController>();
  DoubleAwardQuestController = New<Ostrel::DoubleAwardQuestController>(ads.Quest);
  AdAwardController = New<Ostrel::AdAwardController>(ads.AdAward);
  BankAdAwardController = New<Ostrel::BankAdAwardController>(ads.AdBankCash);
  BankAdMoneyAwardController = New<Ostrel::BankAdMoneyAwardController>(ads.AdBankMoney);
  BankAdMaterialAwardController = New<Ostrel::BankAdMaterialAwardController>(ads.AdBankMaterial);
  AdAccelerateController = New<Ostrel::AdAccelerateController>(ads.AdAccelerate);
}

// Runs after the social and gift tasks and before tracking, so quests and promotions begin to
// track with the entities already initialised.
void ProfileController::StartCity() {
  EntityController->Init();
  LeaderboardsController->Init();
  GlobalQuestManager->Init();
}

void ProfileController::StartTracking() {
  QuestManager->StartTracking();
  if (GetsRegularQuests(*this)) RegularRNDQuestManager->StartTracking();
  PromotionsController->StartTracking();
  // The promotions' news are set up before the unread count is taken; the other way round the
  // count could miss them.
  PromotionsController->InitNews();
  NewsController->UpdateUnreadCount();
  CutSceneManager->Init();
}

// WakeUpData and RequestsManager read the profile before their Gifts and Requests are registered.
// The community gifts need no such step here, as Init has already awaited them.
void ProfileController::StartFriendships(const JsonObject& profile) {
  WakeUpData->Init(profile);
  RequestsManager->Init(profile);
  GiftMessagesManager->RegisterProvider(CommunityGiftManager->Gifts);
  GiftMessagesManager->RegisterProvider(WakeUpData->Gifts);
  GiftMessagesManager->RegisterProvider(RequestsManager->Gifts);
  RequestMessagesManager->RegisterProvider(RequestsManager->Requests);
  HelpManager->Init(profile.GetObject("assistance"));
  SocialController->InitAchievementsController();
}

void ProfileController::FinishInit(const JsonObject& profile) {
  DisasterController->Init();
  ConsumersManager->AddConsumers({QuestManager, BingoController, RegularRNDQuestManager});
  StartFriendships(profile);
  FixIntersectedEntities();
  // Called before DailyRoll and the free expedition energy are set up below, so what runs in it
  // can't count on either.
  OnInit();
  TheTutorials().SetFirstStartTutorialFinished(!IsNewPlayer);
  ReadLastWarehouseEntityIds();
  // An absent object is read as an empty one. DailyRoll is made only when both the day and the
  // start time are there.
  const auto roll =
      FromJson<DailyRollAutoApi>(profile.GetObject("dailyRollAuto").value_or(JsonObject()).ToJson());
  if (roll.CurrentDay && roll.DailyRollStartTime) DailyRoll = New<Ostrel::DailyRoll>(roll);
  if (const auto free = profile.GetObject("dailyExpeditionEnergy")) {
    DayliExpeditionFreeEnergy =
        New<Ostrel::DayliExpeditionFreeEnergy>(FromJson<DayliExpeditionFreeEnergyAutoApi>(free->ToJson()));
  }
}

// The checks are needed because the object can be destroyed before Init has made these
// controllers. The base class comes last, once they are disposed of.
void ProfileController::OnDestroy() {
  if (LocationsController) LocationsController->Dispose();
  if (Population) Population->Dispose();
  if (FortuneWheelController) FortuneWheelController->Dispose();
  SingletonBehaviour::OnDestroy();
}

}  // namespace Ostrel
