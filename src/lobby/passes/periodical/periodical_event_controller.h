#pragma once

#include "core/constants/items.h"
#include "lobby/events/pass_track.h"
#include "lobby/passes/periodical/pass_calendar.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/task.h"
#include "platform/object/math.h"
#include "platform/stream/property.h"
#include "savedata/events/periodical_event_local.h"

namespace Vestra {

class ItemCollectionController;
class UserData;

// The season of the botanical garden: for a year a new pass each week, whose gifts lead to a rare plant.
// It changes the save, but never stores it.
class PeriodicalEventController final : public platform::Implements<platform::IInitialize> {
 public:
  using Row = GDEPeriodicalEventData;
  using Flag = const platform::Property<bool>&;
  static inline platform::Ref<PeriodicalEventController> Instance;
  static constexpr std::string_view PassView = "EventPass_Botanical_0", BookView = "PlantBook";
  static constexpr int GardenQuest = 72660;  // from then on the plant has a place

  void Initialize() override;

  // --- The schedule (periodical_schedule.cpp)

  Flag IsEventEnabled() const { return isEventEnabled_; }
  Flag IsPassEnabled() const { return isPassEnabled_; }
  Flag IsPassComingSoon() const { return isPassComingSoon_; }
  Flag IsPassEnd() const { return isPassEnd_; }
  Flag IsEventEnd() const { return isEventEnd_; }

  platform::Ref<Row> GetEventData() const { return seasonData; }  // none between two events
  platform::Ref<Row> GetPlayedEventData() const;                  // that the save belongs to
  bool IsEventValid() const { return static_cast<bool>(seasonData); }
  std::string GetEventKey() const;
  static int GetEventIndex(std::string_view key);  // its page in the book
  static platform::Ref<Row> GetEventOf(ItemCategory plants);
  PeriodicalEventLocal& GetEventLocalData() const;
  std::string GetEventCenterObjectArea() const;
  int GetEventCenterObjectIndex() const;

  int GetPassIndex() const { return passIndex_; }
  int GetMaximumPassIndex() const { return static_cast<int>(passes_.size()); }
  platform::DateTime GetPassStartTime() const { return DatesOf(passIndex_).start; }
  platform::DateTime GetPassEndTime() const { return DatesOf(passIndex_).end; }
  platform::DateTime GetPassExpireTime() const { return DatesOf(passIndex_).expire; }
  platform::DateTime GetNextPassStartTime() const { return DatesOf(passIndex_ + 1).start; }
  platform::DateTime GetComingPassStartTime() const;  // of this one, or after its end of the next
  platform::DateTime GetEventEndTime() const;
  bool IsPassExpireTime() const;
  bool IsPassEnabledTime(platform::DateTime dateTime) const;  // also of a skipped one
  platform::TimeSpan GetEventRemainTime() const;
  platform::TimeSpan GetPassRemainTime() const;
  std::string GetEventPassDayOfWeekStr(bool isShortType) const;
  static std::string DayOfWeekName(int day, bool isShortType = false);
  std::string PassID(std::string_view eventKey, int passIndex) const;  // for the analytics

  void TryResetLocalData(bool force);  // on to the present pass, unless the last one has gifts left
  bool CheckShowPassEndPopup();        // true: there are such gifts, and their popup is on its way
  bool IsEventEndPopupEnable() const;

  // --- The pass that is played, or waits to be settled (periodical_progress.cpp)

  PassTrack Track() const;
  std::string GetSeasonPassDataKeyFromUserData() const;  // of its steps
  std::string GetSeasonPassDataKeyFromUserData(int passIndex) const;
  const PeriodicalEventPassLocal& GetEventPassLocalData() const { return *passLocal_; }
  const platform::Property<int>& GetPassEXP() const { return passLocal_->Exp; }
  void AddPassEXP(int exp);
  void AddPassEXP(int exp, const platform::Vector3& fromPos);  // and shows it
  void SetLocalPassDataExp(int num) { passLocal_->Exp.Set(GetPassEXP().Get() + num); }
  int GetPassStep(std::string_view dataKey) const;
  platform::Stream<int> GetObservableCurrentPassStep() const;
  bool IsPassCompleted() const;
  int GetEventPassParticipatedCount() const;

  SeasonPassStepState GetStepState(int step) const;
  bool HasUnreceivedReward() const;
  bool CanGetReward(int step, bool isVip) const { return Track().CanReceive({step, isVip}); }
  bool IsAlreadyAcceptReward(int step, bool isVip) const { return Track().IsReceived({step, isVip}); }
  bool AcceptReward(int step, bool isVip);
  platform::SignalStream GetObservablePassReceived() const;

  bool HasUnreceivedRewardInPastPasses() const;
  UnreceivedPassRewards GetAllUnreceivedPassRewards() const;
  void TryStartPastPassRewards();

  bool IsPassVip() const { return passLocal_->IsVip.Get(); }
  std::string GetPassShopKey() const;
  bool IsInventoryAddable() const;
  bool IsInventoryPassShopKey(std::string_view key) const;
  bool IsVipPurchasable(std::string_view shopKey) const;
  void CheckVipPurchase(std::string_view shopKey);
  void SetVip(bool addInventory);
  void AddInventoryAmount();

  // --- The rare plant

  bool HasLastItem(const Row& event) const;
  bool IsEventComplete() const { return GetEventLocalData().EventCompletedPassIndex != -1; }
  void CheckEventComplete();
  void AddPeriodicalEventCollection(ItemType type);              // the player has got such an item
  static platform::Task<> LeadToPlant(std::string lobbyObject);  // to its place in the garden, to choose it

 private:
  void OnMade() override;
  PassDates DatesOf(int passIndex) const;
  void SetAllData();
  void EvaluateFlags();
  void TryResetShopData(bool isNewEvent);
  void CheckRebalancing();
  void CheckStart();
  void ReportFirstStep();
  int StartDialogueGroup() const;
  platform::Task<> TryShowDialogue();
  platform::Task<> ShowPassEndPopup();
  bool IsPlayedPassOver() const;
  bool GrantPlant(const Row& event);
  platform::Task<> PresentPlant(platform::Ref<Row> event);

  platform::Need<UserData> _userData;
  platform::Need<ItemCollectionController> _itemCollectionManager;

  platform::Ref<Row> seasonData;
  std::vector<PassDates> passes_;
  int passIndex_ = 0;
  // Views listen to this one for good; it writes through to the saved record of the pass that is played.
  platform::Ptr<PeriodicalEventPassLocal> passLocal_ = platform::New<PeriodicalEventPassLocal>();
  bool isInitialized_ = false, awaitsDialogue_ = false;
  platform::Property<bool> isEventEnabled_, isPassEnabled_, isPassComingSoon_, isPassEnd_, isEventEnd_;
};

}  // namespace Vestra
