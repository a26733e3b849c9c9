#include "core/collections/sequences.h"
#include "core/time/time_util.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/story_waits.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "platform/content/terms.h"
#include "platform/draw/text/arabic.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"
#include "telemetry/analytics/events/quest_events.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/attention.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;
using Periodical = PeriodicalEventController;

namespace {

bool IsNowBetween(DateTime first, DateTime last) { return TimeUtil::IsInside(GetGameTime(), first, last); }

TimeSpan LeftOf(DateTime first, DateTime last) {
  return IsNowBetween(first, last) ? last - GetGameTime() : TimeSpan();
}

Ref<Periodical::Row> GetCurrentSeasonData() {
  for (Periodical::Row& row : GDEDataManager::GetAllItems<Periodical::Row>()) {
    if (IsNowBetween(FirstMomentOf(row.StartDate), LastSecondOf(row.EndDate))) return row;
  }
  return {};
}

// The same event comes again after years, and then begins anew. Its last pass may outlast it by some days.
bool WasPlayedInOtherYears(const Periodical::Row& event, DateTime lastPassEnd) {
  return lastPassEnd != DateTime() && !TimeUtil::IsInside(lastPassEnd, FirstMomentOf(event.StartDate),
                                                          LastSecondOf(event.EndDate).AddDays(7));
}

}  // namespace

// The shop asks for the event before anybody is told of the start.
void Periodical::OnMade() {
  Instance = *this;
  passLocal_->DeepCopyFrom(GetEventLocalData().GetPassInitialize());
  SetAllData();
}

void Periodical::Initialize() {
  for (const Row& event : GDEDataManager::GetAllItems<Row>()) {
    if (HasLastItem(event)) GrantPlant(event);
  }
  CheckEventComplete();
  CheckStart();
  Merge(_userData->Quest->Completed.Changes().GatherPerFrame(), TimeUtil::IntervalDay())
      .Subscribe(this, [this] {
        SetAllData();
        CheckStart();
      });
}

void Periodical::SetAllData() {
  seasonData = GetCurrentSeasonData();
  passes_ = seasonData ? GetPassDateList(*seasonData) : std::vector<PassDates>();
  passIndex_ = GetCurrentPassIndex(passes_, GetGameTime());
  TryResetLocalData(false);
  CheckRebalancing();
  EvaluateFlags();
}

void Periodical::EvaluateFlags() {
  const PassDates pass = DatesOf(passIndex_);
  const bool isEnabled = seasonData && _userData->Quest->Completed.Contains(seasonData->OpenQuest);
  const bool isPlayed = isEnabled && !pass.isSkipped;
  const bool isRunning = isPlayed && IsNowBetween(pass.start, pass.end);
  isEventEnabled_.Set(isEnabled);
  isPassEnabled_.Set(isRunning);
  // Nobody looks again before the next midnight, so the instant that two phases share is the later one's.
  isPassComingSoon_.Set(isPlayed && !isRunning && IsNowBetween(pass.comingSoon, pass.start));
  isPassEnd_.Set(isPlayed && IsPassExpireTime());
  isEventEnd_.Set(GetGameTime() > GetEventEndTime());
}

// --- The event

PeriodicalEventLocal& Periodical::GetEventLocalData() const { return *_userData->PeriodicalEventLocal; }
std::string Periodical::GetEventKey() const { return seasonData ? seasonData->Key : ""; }
int Periodical::GetEventCenterObjectIndex() const { return seasonData ? seasonData->CenterObjectIndex : 0; }

std::string Periodical::GetEventCenterObjectArea() const {
  return seasonData ? seasonData->CenterObjectArea : "BotanicalGarden";
}

Ref<Periodical::Row> Periodical::GetPlayedEventData() const {
  return GDEDataManager::Get<Row>(GetEventLocalData().EventKey.Get());
}

int Periodical::GetEventIndex(std::string_view key) {
  for (int index = 0; const Row& row : GDEDataManager::GetAllItems<Row>()) {
    if (row.Key == key) return index;
    ++index;
  }
  return 0;
}

Ref<Periodical::Row> Periodical::GetEventOf(ItemCategory plants) {
  for (Row& row : GDEDataManager::GetAllItems<Row>()) {
    if (row.ItemCategory == NameOf(plants)) return row;
  }
  return {};
}

DateTime Periodical::GetEventEndTime() const {
  return seasonData ? LastSecondOf(seasonData->EndDate) : DateTime();
}

TimeSpan Periodical::GetEventRemainTime() const {
  return seasonData ? LeftOf(FirstMomentOf(seasonData->StartDate), GetEventEndTime()) : TimeSpan();
}

// --- Its passes

PassDates Periodical::DatesOf(int passIndex) const {
  return passIndex < GetMaximumPassIndex() ? passes_.at(passIndex) : PassDates();
}

bool Periodical::IsPassExpireTime() const { return IsNowBetween(GetPassEndTime(), GetPassExpireTime()); }
TimeSpan Periodical::GetPassRemainTime() const { return LeftOf(GetPassStartTime(), GetPassEndTime()); }

DateTime Periodical::GetComingPassStartTime() const {
  return IsPassExpireTime() ? GetNextPassStartTime() : GetPassStartTime();
}

bool Periodical::IsPassEnabledTime(DateTime dateTime) const {
  return std::ranges::any_of(
      passes_, [&](const PassDates& pass) { return TimeUtil::IsInside(dateTime, pass.start, pass.end); });
}

std::string Periodical::DayOfWeekName(int day, bool isShortType) {
  static constexpr std::array names = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                       "Thursday", "Friday", "Saturday"};
  return AppUtils::I2Format(Format("DayOfWeek_{}{}", isShortType ? "Short_" : "", names.at(day)));
}

std::string Periodical::GetEventPassDayOfWeekStr(bool isShortType) const {
  if (!seasonData) return {};
  int day = seasonData->PassStartDayOfWeek;
  std::string days = DayOfWeekName(day, isShortType);
  while (day != seasonData->PassEndDayOfWeek % 7) {
    day = (day + 1) % 7;
    days = InReadingOrder({days, Terms::IsRightToLeft() ? "، " : ", ", DayOfWeekName(day, isShortType)});
  }
  return days;
}

std::string Periodical::PassID(std::string_view eventKey, int passIndex) const {
  const PassDates pass = DatesOf(passIndex);
  return Format("{}_V{:02}{:02}_{:02}{:02}", eventKey, pass.start.Month(), pass.start.Day(), pass.end.Month(),
                pass.end.Day());
}

// --- From one pass to the next

void Periodical::TryResetLocalData(bool force) {
  if (HasUnreceivedRewardInPastPasses() || !seasonData) return;
  PeriodicalEventLocal& saved = GetEventLocalData();
  const bool isNewEvent = saved.EventKey.Get() != seasonData->Key ||
                          WasPlayedInOtherYears(*seasonData, saved.LatestPayingPassEndTime);
  TryResetShopData(isNewEvent);
  const int earnedAhead = std::exchange(saved.ExpAhead, 0);
  if (isNewEvent) saved.GoOnTo(seasonData->Key);
  const bool isFirst = !std::exchange(isInitialized_, true);
  if (isFirst || isNewEvent || force || saved.LatestPlayingPassIndex != passIndex_) {
    passLocal_->DeepCopyFrom(saved.GetPass(passIndex_, GetPassEndTime()));
    passLocal_->Index.Set(passIndex_);  // a cleared record has lost it
    if (!isFirst) ReportFirstStep();
  }
  if (earnedAhead > 0) SetLocalPassDataExp(earnedAhead);
  CheckRebalancing();
}

void Periodical::TryResetShopData(bool isNewEvent) {
  const auto& tabs = _userData->Shop->ShopItems;
  const auto tab = tabs.find(DataShop::PeriodicalPassTabKey());
  const bool isNewPass = isNewEvent || GetEventLocalData().LatestPlayingPassIndex != passIndex_;
  if (!isNewPass || tab == tabs.end()) return;
  for (const auto& [key, item] : tab->second->Items) {
    const auto entry = DataShop::GetData(key);
    if (entry && entry->Has(SaleType::PeriodicalEventPass) &&
        Contains(entry->PeriodicalEventKeyList, seasonData->Key))
      _userData->Shop->SetPurchaseCount(key, 0);
  }
  tab->second->End = GetPassEndTime();
}

// The next pass is easier for a player who has twice not come far, or who has the plant.
void Periodical::CheckRebalancing() {
  constexpr int lowStep = 7;
  const PeriodicalEventLocal& saved = GetEventLocalData();
  if (!seasonData || saved.EventKey.Get() != seasonData->Key || saved.LatestPlayingPassIndex != passIndex_)
    return;
  int examined = 0, low = 0;
  for (int index = passIndex_; index >= 0 && examined < 2; --index) {
    const auto pass = saved.PassData.find(index);
    if (pass == saved.PassData.end()) continue;
    ++examined;
    const std::string steps = GetSeasonPassDataKeyFromUserData(index);
    low += LobbyEventPassStepData::GetDataByExp(steps, pass->second->Exp.Get())->Step <= lowStep;
  }
  passLocal_->IsRebalancingReserved.Set(low == 2 || HasLastItem(*seasonData));
}

void Periodical::ReportFirstStep() {
  if (passLocal_->CheckPassStart.Get() || !isEventEnabled_.Get()) return;
  passLocal_->CheckPassStart.Set(true);
  AnalyticsController::LogAppEvent_PeriodicalEventPassStep(GetEventKey());
}

void Periodical::CheckStart() {
  if (!isPassEnabled_.Get()) {
    if (!passLocal_->CheckStart.Get() || passLocal_->CheckEnd.Get()) return;
    passLocal_->CheckEnd.Set(true);
    return AnalyticsController::LogEvent_SEASON_PASS_END(GetEventKey());
  }
  if (!GetEventLocalData().CheckStart.Get() && !std::exchange(awaitsDialogue_, true))
    TryShowDialogue().OwnedBy(this);
  if (!passLocal_->CheckStart.Get()) {
    passLocal_->CheckStart.Set(true);
    AnalyticsController::LogEvent_SEASON_PASS_STARTED(GetEventKey());
  }
  ReportFirstStep();
}

Task<> Periodical::TryShowDialogue() {
  co_await Attention::Turn();
  awaitsDialogue_ = false;
  GetEventLocalData().CheckStart.Set(true);
  co_await StartDialogue(StartDialogueGroup());
}

// The magnolia's story picks up where the player has left the summer's.
int Periodical::StartDialogueGroup() const {
  if (!seasonData) return 202205120;
  if (seasonData->Key != "Botanical_1") return seasonData->StartDialogue;
  const LobbyEventKey summer = LobbyEvent::Summer_0;
  const auto record = _userData->LobbyEventLocal->GetLobbyEventData(summer);
  if (!record || record->PassDialogue == 0) return 2022081003;
  if (LobbyEventController::CanEarnEventPoint(summer)) return 2022072701;
  const int unbought = LobbyEventController::Instance->GetPurchasableLobbyObjectCount(summer, "Terrarium");
  return unbought == 0 ? 2022072700 : seasonData->StartDialogue;
}

bool Periodical::CheckShowPassEndPopup() {
  if (!HasUnreceivedRewardInPastPasses()) return false;
  ShowPassEndPopup().OwnedBy(this);
  return true;
}

Task<> Periodical::ShowPassEndPopup() {
  co_await Seconds(1);
  co_await WaitForQuestOnMap();
  co_await WaitForDialogue();
  if (!HasUnreceivedRewardInPastPasses() || UIViewController::CheckView(PassView)) co_return;
  UIViewController::ShowView(PassView, GetEventLocalData().EventKey.Get(),
                             SeasonStepGuideViewType::AfterEvent);
}

bool Periodical::IsEventEndPopupEnable() const {
  return GetEventPassParticipatedCount() > 0 && isEventEnd_.Get() && !GetEventLocalData().IsEndPopupShown;
}

}  // namespace Vestra
