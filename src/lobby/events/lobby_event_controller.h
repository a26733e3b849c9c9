#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/constants/items.h"
#include "lobby/events/lobby_event_key.h"
#include "lobby/events/pass_track.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/math.h"
#include "platform/stream/stream.h"
#include "telemetry/analytics/events/story_events.h"

namespace Vestra {

class EnergyController;
class GDELobbyEventData;
class GDELobbyEventShopData;
class GDELobbyEventShopRewardData;
class GetEffectController;
class LobbyEventLocal;
class ProductBuffController;
class QuestController;
class RewardsInfoData;
class SceneDisposable;
class ScreenController;
class UIViewController;
class UserData;
struct BaseShopData;
struct PurchaseLobbyObjectMsg;

using AnalyticsController::EventPointEarnedCategory;
using AnalyticsController::EventPointSpentCategory;

// Free: no multiplier runs. FreePlus: one runs, and another film fits under its cap. Full: none fits.
ENUM(MultipleType, Cant, Free, FreePlus, Full);

// The seasons of the lobby: when they run for this player, their points, and the shop or the pass that the
// points are for. It changes the save, but never stores it. A key without a row is an event that never runs.
class LobbyEventController final : public platform::Implements<platform::IInitialize> {
 public:
  using Key = const LobbyEventKey&;
  using Row = GDELobbyEventData;
  using Rows = std::vector<platform::Ref<Row>>;
  using ShopRow = GDELobbyEventShopData;
  using ShopRows = std::vector<platform::Ref<ShopRow>>;
  using LevelRow = GDELobbyEventShopRewardData;

  static inline platform::Ref<LobbyEventController> Instance;
  LobbyEventController();
  void Initialize() override;

  // --- The schedule (rules/event_schedule.cpp)

  static Rows GetAllEventDatas();
  static platform::Ref<Row> GetEventData(Key key);
  static bool AfterFirstStartDate(const Row& row);  // the player came early enough to take part
  static bool AreCompleted(const std::vector<int>& quests);

  static bool CanEarnEventPoint();  // in any event
  static bool CanEarnEventPoint(Key key);
  static bool CanEarnEventPoint(const Row& row);
  static bool CanEarnEventPoint(LobbyEventType type, Key key);
  static bool CanEarnEventPoint(Key key, LobbyEventEarnType earnType);
  static std::optional<std::string> CanEarnEventPoint(LobbyEventType type);  // the first one of that type
  static bool CanUseEventPoint();
  static bool CanUseEventPoint(Key key);
  static bool AfterEvent(Key key) { return CanUseEventPoint(key); }

  static std::vector<std::string> GetCurrentEvents();  // that have points
  static std::vector<std::string> GetCurrentEvents(LobbyEventType mask);
  static std::vector<std::string> GetCurrentEvents(EventPointEarnedCategory source);
  static Rows GetCurrentEventDatas(LobbyEventType mask);
  static Rows GetCurrentEventDatas(EventPointEarnedCategory source);
  static Rows GetCurrentFlowerEvents();
  static Rows GetCurrentFlowerEventsForce() { return GetCurrentFlowerEvents(); }

  // The year 1 for an event that has not begun for the player. Asking may begin his own time in it,
  static platform::DateTime GetEventEndTime(Key key);
  static platform::DateTime GetEventEndTime();
  static platform::DateTime TryGetEventEndTime(Key key);  // but this never does.
  static platform::TimeSpan GetRemainTime(Key key);
  static platform::TimeSpan GetRemainTime();

  // These speak at once, when an order opens or is done, and at midnight, also when nothing has changed.
  platform::Stream<bool> ObservableCanEarnEventPoint() const;
  platform::Stream<bool> ObservableCanEarnEventPoint(Key key, LobbyEventEarnType earnType = {}) const;
  platform::Stream<bool> ObservableCanUseEventPoint() const;
  platform::Stream<bool> ObservableCanUseEventPoint(Key key) const;
  // These only at midnight, and whether or not the player has done the orders that an event asks for.
  static platform::Stream<bool> ObservableIsEventPointPeriod();
  static platform::Stream<bool> ObservableIsEventPeriod();

  // --- From year to year (rules/event_years.cpp)

  void ShowLateGifts();  // what was left of last year's seasons, and is the player's since this start

  // --- Points (rules/event_points.cpp)

  using Source = EventPointEarnedCategory;
  using Place = platform::Vector3;

  int GetEventPoint(Key key) const;
  void AddEventPoint(Key key, int value, int questID, const Place& fromPos, Source source);
  void AddCurrentEventPoint(int value, int questID, const Place& fromPos, Source source);
  void AddCurrentEventPoint(int value, Key targetEvent, const Place& fromPos, Source source);
  // An event's own flower has a price of its own in that event.
  void AddCurrentFlowerEventPoint(int value, int count, ItemType itemType, int questID, const Place& fromPos,
                                  Source source);
  void AddCurrentFriendEventPoint(int presents, const Place& fromPos);
  // What comes with a purchase: the shop adds it, and its popup shows and reports it.
  void JustAddCurrentEventPoint(std::string_view productID, int value);
  void ShowEventPointAddFX(int value, std::string_view productID, const Place& fromPos, Source source);
  bool UseEventPoint(Key key, int value, std::string_view shopItem, EventPointSpentCategory category);

  static bool IsApplyMultiple(std::string_view productID);
  static bool CanMultiplePoint();  // a multiplier is on offer in these days
  static bool CanMultiplePoint(Key key);
  MultipleType GetCurrentMultipleType(Key key) const;
  platform::DateTime GetMultipleEndTime(Key key) const;

  // The running event whose own flower this is: its FlowerItemPoint and FlowerStickerIcon hold.
  static platform::Ref<Row> IsBoosterFlower(ItemType itemType);

  // --- The shop (rules/event_shop.cpp)

  INNER_ENUM(ProgressType, None, Progress, UpdatePreview, OpenScheduled, Locked);
  using Group = std::string_view;
  // How much of its opening the player has seen: the dialogue, and then the calendar unlocking it.
  static constexpr int GroupAnnounced = 1, GroupUnlocked = 2;

  void SetEventShopGroups();  // dates the groups of an event that has just begun
  ProgressType GetProgressType(Key key, Group group) const;
  std::optional<std::string> GetFirstGroupKey(Key key) const;
  std::optional<std::string> GetPreviousGroupKey(Key key, Group group) const;
  bool HasBoughtEnoughForNext(Key key, Group group) const;
  std::vector<std::string> GetNeedToOpenFXShopGroups(Key key) const;  // announced, but not yet unlocked

  static ShopRows GetShopList();
  static ShopRows GetShopList(Key key, Group group);  // without its header
  static ShopRows GetShopGroupList(Key key);          // the headers
  static platform::Ref<ShopRow> GetShopGroupData(Key key, Group group);
  static std::string GetCurrencyName(Key key);

  bool HasPurchased(Key key, const std::vector<std::string>& shopKeys) const;
  bool IsShopItemLocked(Key key, const std::string& shopKey) const;
  bool IsShopItemPurchasable(Key key, const std::string& shopKey) const;  // it is not sold out
  int GetPurchasableCount(Key key, const std::string& shopKey) const;
  bool IsFreeTutorialShopItem(std::string_view shopKey) const;
  ShopRows GetPurchasableShopList(Key key, Group group) const;  // with the points that the player has
  bool HasPurchasableShop(Key key) const;
  int GetPurchasableLobbyObjectCount(Key key, Group group) const;

  // Decorations bought in a group raise its level.
  int GetShopPurchaseCount(Key key, Group group) const;
  static std::vector<platform::Ref<LevelRow>> GetShopRewardLevelDatas(Key key, Group group);
  std::pair<int, int> GetShopRewardLevelCurrent(Key key, Group group) const;  // bought, and needed for all
  int GetShopRewardMaxLevel(Key key, Group group) const;                      // the second of these
  float GetShopRewardLevelRatio(Key key, Group group) const;
  int GetCurrentShopRewardLevel(Key key, Group group) const;
  int GetCurrentShopRewardMaxLevel(Key key, Group group) const;
  std::pair<int, int> GetCurrentShopRewardCurrentLevel(Key key, Group group) const;  // these two
  platform::Ref<LevelRow> IsShopRewardLevel(Key key, Group group) const;  // reached by the last purchase

  // --- What opens by itself (rules/event_openings.cpp)

  platform::Task<> TryShowShopGroupOpenFX(LobbyEvent event);  // the dialogues of all new groups
  void TryShowNextShopGroupOpenFX(LobbyEvent event, Group currentGroup);
  platform::Task<> StartShowShopGroupOpenFXAsync(LobbyEvent event, std::string group, bool showPopup);
  void TryOpenShopPackage(const PurchaseLobbyObjectMsg& purchase, bool isImmediate);
  void TryOpenShopPackage(const BaseShopData& package, bool isImmediate);
  bool IsLobbyEventShopOpened(const BaseShopData& package) const;  // enough was bought for it
  bool IsLobbyEventShopOpened(std::string_view shopKey) const;

  // --- The pass (rules/event_pass.cpp)

  std::optional<PassTrack> GetPassTrack(Key key) const;  // none until the player has touched such an event
  static int GetMaxStep(Key key);
  bool IsMaxStep(Key key) const;
  SeasonPassStepState GetStepState(Key key, int step) const;
  bool IsVip(Key key) const;
  void SetPassVip(Key key);
  bool IsAlreadyAcceptReward(Key key, int step, bool isVip);
  bool AcceptReward(Key key, int step, bool isVip);
  // The highest such step. The second counts what only a VIP could take, also for others.
  std::optional<int> HaveUnreceivedRewardsWithoutVip(Key key) const;
  std::optional<int> HaveUnreceivedRewards(Key key) const;
  bool IsPassReminderDue(Key key) const;  // of an event that is over: there is something to take or to buy
  void TryStartPastPassRewards(Key key);
  std::vector<RewardData> AcceptEveryRewards(Key key);  // reached or not
  UnreceivedPassRewards GetAllUnreceivedPassRewards(Key key) const;

 private:
  LobbyEventLocal& Saved() const;
  static bool IsStarted(const Row& row);
  platform::SignalStream Occasions() const;
  void CorrectEndTime(const Row& row);

  void BeginYears();
  void BeginYear(const Row& row, std::vector<RewardData>& gifts);
  void PayLastYear(const Row& row, std::vector<RewardData>& gifts);
  void BeginMarket(std::vector<RewardData>& gifts);

  bool IsMultiplying(Key key) const;
  int Multiplied(Key key, int value) const;

  void ScheduleGroups(const Row& event);
  bool CanBuyNow(Key key, const ShopRow& item) const;
  std::vector<platform::Ref<LevelRow>> LevelsInPlay(Key key, Group group) const;

  void WatchOpenings();
  bool IsUnannounced(Key key, Group group) const;
  platform::Task<> Announce(LobbyEvent event, std::string group);
  platform::Task<> AnnounceGroupsInTurn(LobbyEvent event);
  std::string GroupOf(const BaseShopData& package) const;
  platform::Task<> OfferPackage(std::string shopKey, bool isImmediate);

  platform::Ptr<RewardsInfoData> lateGifts_;

  platform::Need<UserData> _userData;
  platform::Need<QuestController> _questManager;
  platform::Need<GetEffectController> _getEffectManager;
  platform::Need<UIViewController> _uiViewManager;
  platform::Need<ScreenController> _screenManager;
  platform::Need<EnergyController> _energyManager;
  platform::Need<ProductBuffController> _productBuffManager;
  platform::Need<SceneDisposable> _disposable;
};

}  // namespace Vestra
