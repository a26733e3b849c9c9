#pragma once

#include <map>
#include <optional>

#include "city/config/resource.h"
#include "city/promotions/promotion_type.h"
#include "core/results/callback.h"
#include "core/time/timer_manager.h"
#include "platform/data/json_object.h"
#include "platform/loop/task.h"
#include "platform/stream/property.h"

namespace Ostrel {

class BaseTutorial;
class BundleSet;
class ClientVars;
class CustomTrigger;
class ICondition;
class ITrigger;
enum class ShowAwardType;
struct PromoStageData;
template <class T, class ClientVars>
class PrimitiveStorable;

// One promotion as the server lists it.
struct PromotionSource {
  int Id = 0;
  platform::JsonObject Data;
  PromotionStatus Status = PromotionStatus::waitToStart;
  std::optional<platform::JsonObject> Vars = {};

  platform::JsonObject Parameters() const { return Data["parameters"].AsObject(); }
  std::vector<int> AwardIds() const;
  // For the base of a kind that sells or hands out the "awards" itself.
  PromotionSource WithoutAwards() const;
};

// The whole numbers of a list; none when it is missing.
std::vector<int> IntsAt(const platform::JsonObject& json, std::string_view key);

// An offer, a gift or an event that runs for a while. It enters a status when one of that status's triggers
// fires and all of its conditions hold, and tells the server afterwards. The kinds add their own triggers and
// conditions in their constructors.
class Promotion : public platform::Counted {
 public:
  using ITimer = Vestra::TimerManager::ITimer;
  enum class Starts { ByItsWindow, ByItself };

  ~Promotion() override;

  // --- What the server says of it
  const PromotionType Type;
  const int Id;
  const std::vector<int> Awards;  // ids of actions, one for each stage
  Ostrel::ShowAwardType ShowAwardType;
  bool IsBackLog = false;
  int Priority = 0, RestartedCount = 0;  // they order the backlog
  int ShowPriority = 0;                  // the highest opens first
  bool Staged = false;
  bool Repeatable = false;  // the last stage comes again and again
  bool Againable = false;   // it is fetched anew when it has ended
  std::string PrefabsPrefix, IconKey, HeaderKey, NewsTextKey;
  std::string LinkedPromo;  // the PrefabsPrefix of one that its window leads to
  std::vector<std::string> TravelLocations;
  std::vector<int> RemoveItemsAtRestart, RemoveItemsAtEnd, RemoveItemsAtShowed;
  bool IsHasLaunchButton = true, IsAutoShowEnabled = true, AutoShowBanner = false, DailyShowWindow = false;

  const std::vector<int>& QuestsAwardItemIds() const { return usedItemIds; }
  bool IsAvailableInCurrentLocation() const;
  std::string ToString() const;  // "12:cash_sale:Spring"
  virtual void FillBundles(BundleSet& bundleSet) const;

  // As its kind; another one raises.
  template <class Kind>
  Kind& As() {
    auto* kind = dynamic_cast<Kind*>(this);
    if (!kind) RaiseWrongKind(typeid(Kind).name());
    return *kind;
  }

  // --- Its status
  PromotionStatus Status() const { return status; }
  bool IsActive() const { return PromotionStatusExt::IsActive(status); }
  bool HasEnded() const { return PromotionStatusExt::HasEnded(status); }
  platform::Event<> OnStatusChanged;
  platform::SignalStream StatusChangedObservable() { return ValuesOf(OnStatusChanged, *this); }
  platform::SignalStream Ends();  // at once when it has ended
  // Its status changes, or its time runs out and the player has to say whether it goes on.
  platform::SignalStream Stops();

  void StartTracking();  // once, when all promotions stand
  void Show();           // lets it out of the backlog
  void Start();          // does nothing for one that starts by itself
  void StartIfShown();

  // --- Its windows, which take a Ptr<Promotion> as their data
  virtual std::string ButtonPrefabPath() const = 0;
  virtual std::string WindowPrefabPath() const = 0;
  virtual std::string BannerPrefabPath() const { return {}; }
  virtual void ShowWindow();
  virtual void ShowBanner();

  bool WindowShowed = false, RepeatableTooltipShown = false;
  std::string CurrentDate;  // of the load before this one
  bool firstLogin = false;  // of today
  bool redIconShowed = false;
  void MarkWindowAsShowed();
  void MarkRedIconAsShowed();
  void MarkRepeatableTooltipShown();

  virtual void InitNews();
  bool IsNewsRead() const;
  void NewsRead();

  // --- Awards and stages, in promotion_awards.cpp. A claim while another is under way raises.
  int Stage = 0, StageRepeatCount = 0;
  bool IsLastStage() const { return std::ssize(Awards) == Stage + 1; }
  bool IsLastNonRepeatableStage() const { return IsLastStage() && !Repeatable; }
  int GetCurrentAward() const { return Awards.at(Stage); }
  platform::Event<> startNewStage;
  platform::SignalStream StartNewStageObservable() { return ValuesOf(startNewStage, *this); }

  bool GettingAward = false;
  platform::Event<> OnStartGettingAward, OnCompleteGettingAward;
  void GetAward() { GetAward(ShowAwardType); }
  void GetAward(Ostrel::ShowAwardType showType);

  // Outside the order of the stages. The callback hears the award's id.
  std::vector<int> ClaimedAwards;
  bool IsAwardClaimed(int awardId) const;
  void GetAwardWithoutStage(int awardId, Vestra::Callback<int> callback);
  void GetAwardSWithoutStage(int awardId, Ostrel::ShowAwardType showType, Vestra::Callback<int> callback);

  // --- Its time, in promotion_timing.cpp
  virtual platform::Ptr<ITimer> Timer() const { return failTimer; }  // empty without time pressure
  bool IsTimeOut() const { return timeOutSubject.Get(); }
  platform::Stream<bool> IsTimeOutObservable() const { return timeOutSubject.Values(); }

  platform::TimeSpan ProlongTime;
  int ProlongCostSuperbacks = 0;
  bool CanProlongOnTimeout() const { return ProlongTime != platform::TimeSpan(); }
  void Prolong();  // for diamonds
  platform::TimeSpan RestartTime() const { return timePressing.value_or(platform::TimeSpan()); }
  void Restart();

  static platform::TimeSpan ParseTime(const platform::JsonObject& parameters, std::string_view key,
                                      platform::TimeSpan otherwise = {});

 protected:
  // What is missing in the source raises.
  Promotion(PromotionType type, const PromotionSource& source, Starts starts = Starts::ByItsWindow);

  void AddTrigger(PromotionStatus target, platform::Ptr<ITrigger> trigger);
  platform::Ptr<CustomTrigger> AddCustomTrigger(PromotionStatus target);
  void AddCondition(PromotionStatus target, platform::Ptr<ICondition> condition);

  // `initial`: it has just entered the status. Otherwise it was loaded with it, and tracking begins.
  virtual void SetState(PromotionStatus, bool /*initial*/) {}
  virtual void SendStateToServer(PromotionStatus state);
  // Adds what makes the present stage claimable: when tracking begins, and (true) after each claim.
  virtual void OnNewStage(bool onNewStage);
  virtual void BeginGetAward(int /*awardId*/) {}
  // Its time is over: what he has reached or paid for and not taken is his, before the server ends it.
  // ClaimDueAwards() and GiveDue() are for this.
  virtual platform::Task<> ClaimDue();
  // What he pays brings more than its own goods: ClaimDue() is asked again when no purchase is open any more.
  virtual bool CountsPayments() const { return false; }
  void ClaimDueAwards(const std::vector<int>& awardIds);
  // Granted by the server; a window tells of them.
  static void GiveDue(const Resources& awards, std::string_view text = "#PROMOTION_DUE_GIFTS");
  // Its time is over, and he has taken part: a window tells how far he came, in a text with a number.
  platform::Task<> SayGoodbye(std::string text, int reached);
  virtual void OnRestart() {}
  virtual void OnProlong() {}

  void CallOnStartGettingAwardAction() { OnStartGettingAward(); }
  void CallOnCompleteGettingAwardAction() { OnCompleteGettingAward(); }
  void RemoveItemsAtShowedIfNeed();
  static void RemoveAllOf(const std::vector<int>& itemIds);  // the server is not told
  PrimitiveStorable<bool, ClientVars> CreateStorable(std::string key) const;

  // The usual places of its templates.
  std::string MainWindowPath(std::string_view prefix) const;
  std::string SideButtonPath(std::string_view prefix) const;
  std::string ContentPath(std::string_view resource) const;

  const platform::Ptr<ClientVars> clientVars;  // its own; what is saved goes to the server
  std::vector<PromoStageData> stagesData;

 private:
  [[noreturn]] void RaiseWrongKind(const char* wanted) const;
  void ReadStages(const platform::JsonObject& data);
  void ReadListing(const platform::JsonObject& data);
  void ReadParameters(const platform::JsonObject& parameters);
  void ReadVars();
  void ParseTriggers(const platform::JsonArray& list);
  std::string RedIconId() const;
  bool IsRunning() const { return status == PromotionStatus::showed || status == PromotionStatus::started; }
  bool HasNews() const { return !NewsTextKey.empty() && IsActive(); }
  void Queue(std::string_view path);
  platform::Task<> SaveWhenShowed(std::string path);

  void MakeTriggersAndConditions();
  void TrackNextStatus();
  platform::Task<> Fail();
  void StartTrackingStatus(PromotionStatus target);
  void OnTriggered(PromotionStatus target);
  void SetStatus(PromotionStatus next);

  bool EndsWithThisAward() const;
  void Claim(int awardId, bool stop, Ostrel::ShowAwardType showType, Vestra::Callback<> onGranted);
  void OnStageAwardGot();
  void ResetRoundPromotion();
  void GiveStartGifts();

  void ReadTiming(const PromotionSource& source);
  void UpdateTimerForStatus();
  platform::DateTime PrepareEndTimeNow(platform::TimeSpan duration);
  void UpdateEndTimeAndStartTimer(platform::TimeSpan duration);
  void MakeFailTimer(platform::DateTime endTime);
  void PrepareEndTimeTrigger();
  void ProcessTimeOut() { timeOutSubject.Set(true); }
  void WarnOfPastEnd();
  void Note(std::string_view line);

  PromotionStatus status;
  int statusChanges_ = 0;  // a handler of one change can bring about the next
  std::map<PromotionStatus, std::vector<platform::Ptr<ITrigger>>> triggers;
  std::map<PromotionStatus, std::vector<platform::Ptr<ICondition>>> conditions;
  platform::Ptr<CustomTrigger> startTrigger, showTrigger, awardGotTrigger;

  bool showInExpeditions = false, isStartGiftsGiven = false, hasRemoveItemsAtShowed = false;
  Resources startGifts;
  std::vector<int> usedItemIds;

  std::optional<platform::DateTime> endTimeLimit;
  std::optional<platform::TimeSpan> timePressing;
  platform::Ptr<ITimer> failTimer;
  platform::Property<bool> timeOutSubject;
  std::string zuv13012LogBuilder;  // its timing, for when it turns out to be over too early
};

// --- What some kinds are besides

struct IPromotionWithEntityOffer {
  virtual bool HasEntityOffer(int entityId) const = 0;

 protected:
  ~IPromotionWithEntityOffer() = default;
};

struct IPromotionWithCurrency {
  virtual bool HaveCurrencyTutorial(const std::vector<int>& itemIds) const = 0;
  virtual platform::Ptr<BaseTutorial> GetCurrencyTutorial(int itemId) = 0;  // shows where it comes from

 protected:
  ~IPromotionWithCurrency() = default;
};

struct IPromotionProgress {
  platform::Event<> OnProgress;

 protected:
  virtual ~IPromotionProgress() = default;
};

// Its items go with it.
class BaseRemoveAtEndPromotion : public Promotion {
 protected:
  using Promotion::Promotion;
  void SetState(PromotionStatus state, bool) override {
    if (PromotionStatusExt::HasEnded(state)) RemoveAllOf(RemoveItemsAtEnd);
  }
};

}  // namespace Ostrel
