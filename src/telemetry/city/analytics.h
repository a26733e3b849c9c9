#pragma once

#include <deque>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/results/singletons.h"
#include "platform/device/event_values.h"
#include "platform/loop/task.h"

namespace Ostrel {

class Entity;
class Exercise;
class Resource;
struct BaseNeeds;
enum class AdPlacementType;
enum class BankType;
enum class QuestType;

namespace NetworkRequests {
struct CashSpent;
enum class QuestCashSpendType;
enum class RateAppType;
enum class SuperBucksConfirmationEvent;
namespace BankWindowClick {
enum class Event;
}
}  // namespace NetworkRequests

namespace GameLoadEvent {
inline constexpr std::string_view Initialize = "v3_initialize";
inline constexpr std::string_view InitSessionStart = "v3_initsession_start";
inline constexpr std::string_view InitSessionComplete = "v3_initsession_complete";
inline constexpr std::string_view LoadResourceStart = "v3_load_resource_start";
inline constexpr std::string_view LoadDatabaseStart = "v3_load_database_start";
inline constexpr std::string_view LoadDatabaseComplete = "v3_load_database_complete";
inline constexpr std::string_view LoadLanguageComplete = "v3_load_language_complete";
inline constexpr std::string_view LoadResourceComplete = "v3_load_resource_complete";
inline constexpr std::string_view LoadComplete = "v3_load_complete";
}  // namespace GameLoadEvent

// What the city game tells about itself: to Facebook, for players who are logged in there, and to Firebase.
// It also keeps count of the days on which the player came.
class Analytics final : public Vestra::Singleton<Analytics> {
 public:
  using Parameters = platform::EventValues;

  // --- Whether anything is told. Developers and testers would spoil the figures.

  static inline bool DeveloperOption = false;  // tells everything, marked as "debug"
  static bool LogEnabled();
  static bool IsDebug();
  static bool IsTester();

  void Init();                                // at each start of the program
  std::optional<std::string> EventSessionId;  // of this start; none while nothing was told

  // --- How things are told

  // With the player's level and country and the program's version, except for those that are given.
  void MergeTrack(std::string_view trackName, Parameters parameters = {});
  // Once ever on this device, or once a day.
  void MergeSingleTrack(std::string_view trackName, Parameters parameters = {}, bool today = false);
  static bool CanSendTrack(std::string_view trackName, bool today = false);
  static void MarkSendTrack(std::string_view trackName, bool today = false);
  void TrackFacebookEvent(std::string_view trackName, const Parameters& parameters);
  // One a frame, in order, as soon as Firebase is ready. Texts go first, then whole numbers, then fractions.
  void TrackFirebaseEvent(std::string_view trackName, const Parameters& parameters = {});
  void SetUserId(std::string_view userId);
  void UpdateFirebaseTokenForUnistallTrackingOnAndroid(std::string_view) {}  // uninstalling is not followed

  // --- The start of the game. Its steps stand in GameLoadEvent.

  void MergeTrackForLoad(std::string_view trackName, std::string_view platformId, std::string_view playerId);
  void TrackLoginDays();  // the daily bonus was taken

  // --- Collections, packs and promotions

  void ClickBuyCollectTrack();
  void ClickBuyCollectItemTrack(int itemId);
  void BuyCollectItem(int itemId, int value);
  void TrackBuyLevelCashPack(int offerId, int from, int to);
  void ClickTakeTotalPayItem(int id);
  void ClickTotalPayGiftTrack();
  void TrackGetLotteryStampsAward(int awardId);
  void TrackBuyLotteryStamps(bool buyOnce, bool isFree);
  void TrackShowPromotiom(int promoId);
  void TrackShowNovicePromotion(int promoId, int actionId);
  void TrackPurchaseNoviceOffer(int promoId, int actionId, std::string_view timeLeft);
  void TrackBuyScratchCard(int promoId, bool isFree);
  void TrackFinishPromotionForce(int promotionId);
  void TrackUnlockPassCardLevel(int promotionId, int level);
  void TrackGetPassCardAward(int promotionId, bool isExtra, int passCardLevel);
  void TrackBuyExtraPassCard(int promotionId);
  void TrackSuperBacksBuy(int promotionId, int actionId);
  void TrackBuyOfferLimitReach(int promotionId, int actionId);

  // --- The city and its bank

  void TrackOneKeyCompleteQuest();
  void TrackOpenCashBank();
  void TrackCash(int value, std::string_view itemName, Parameters parameters);
  void BuyCoin(int coinId);
  void TrackUnlockExpansionsLevel(int expansionId, int unlockLevel, int costCash);
  void TrackLevel(int level);
  void TrackTutorialCompletion();
  void TrackCroppedText(std::string_view keyOrText, std::string_view scenePath, int croppedCount,
                        std::string_view language);

  // A purchase in the store is done.
  void TrackPurchase(std::string_view productId, double price, std::string_view currencyCode);

  // --- For the server's own records: they go with the next batch

  using WindowEvent = NetworkRequests::BankWindowClick::Event;
  using CashSpendType = NetworkRequests::QuestCashSpendType;

  void TrackBilling(std::string_view product_id, int step_id, std::string_view result);
  void TrackSuperbucksConfirmation(NetworkRequests::SuperBucksConfirmationEvent type, int price);
  void TrackNoQuestsLeft(int questId);
  void TrackBankWindow(WindowEvent trackEvent, BankType bankType, bool promoActive);
  void TrackWindow(std::string_view windowType, WindowEvent trackEvent);
  void TrackMultipleNotEnoughWindow(WindowEvent trackEvent,
                                    const std::vector<platform::Ptr<Resource>>& resources);
  void TrackRateApp(NetworkRequests::RateAppType type);
  void TrackZoneUnlocked(std::string_view locationId, int zoneId);

  // What diamonds were spent on.
  void TrackBuyBankMaterial(int cash, int entityId);
  void TrackBuyBankMoney(int cash, int entityId);
  void TrackBuyEnergyRecharge(int cash, int entityId);
  void TrackBuyUnlock(int cash, int entityId);
  void TrackBuyExpansion(int cash, int entityId);
  void TrackBuyProductionSlot(int cash, int entityId, int promotionId);
  void TrackBuyQuestSpeedUp(int cash, QuestType questType, int promotionId);
  void TrackBuySeaJourneysItemToDemolishObstacle(int itemId, int cashPrice);
  void TrackBuySeaOrderMissingItems(int price);
  void TrackBuyCraftIngredient(const Resource& resource, int craftBuildingId);
  void TrackBuyExercise(const Exercise& exercise, int cash, QuestType questType, int questId,
                        int exerciseIndex, int promotionId, std::optional<int> boosterId);
  // Told once for each task that the purchase serves.
  void TrackBuyItem(int cash, const std::vector<BaseNeeds>& needs);
  void TrackBuyBuilding(const Entity& entity, const std::vector<platform::Ptr<Resource>>& price);
  void TrackBuyProductionSpeedUp(int entitySceneId, int cash);

  // --- Advertisements

  void TrackShowAd(AdPlacementType placementType);
  void RecordWatchAd(AdPlacementType placementType);
  void TrackLoadAdFailed(std::string_view adsClassName, std::string_view msg);

  // --- The days of the player

  static std::string GetTodayString();  // 2024-01-31
  static platform::DateTime ConvertTime(const std::string& text);
  static platform::DateTime FirstLaunchDay();
  static platform::DateTime FirstLaunchMoment();
  static int InstallAppDays();  // the first day is 1
  static bool IsFirstDay() { return InstallAppDays() == 1; }
  static bool IsWithin24H();
  static int GetTotalPlayGameDays(int beforeDay);  // days with a launch, until so long after the first
  static int ContinuousLoginDays();
  static int TotalLoginDays();
  static int LoginIntervalDays();     // since the last log-in
  static int PurchaseIntervalDays();  // since the last purchase; 0 without one
  static void MarkLastPurchase();

 private:
  struct FirebaseRequest {
    std::string trackName;
    Parameters parameters;
  };

  void TrackWithPeople(std::string_view trackName, Parameters parameters = {});
  void TrackPromotion(std::string_view trackName, int promotionId, Parameters more = {});
  static Parameters Interval(int days);
  void AppLaunchMoment();
  void TellDaysSinceInstall();
  static void RecordFirstLaunchTime();
  static void SetLaunchRecord();
  static int CountWatchedAd();  // of today, with this one
  platform::Task<> SendFirebaseQueue();

  std::deque<FirebaseRequest> firebaseQueue_;
  bool isSending_ = false;
};

}  // namespace Ostrel
