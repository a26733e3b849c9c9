/*
 * Runs the player's season out of the saved SeasonPass record, which holds its name, times,
 * experience and ticket. A timer signal drives CheckSeason, which mends the times, begins a season
 * when its row allows it and then sets the valid flag that the rest of the class relies on. The
 * static methods at the end keep no state here: they answer for other passes by key, from the
 * lobby event records and the periodical controller.
 */
#include "lobby/passes/season/season_pass_controller.h"

#include <algorithm>

#include "core/reactive/uni_rx_assistant.h"
#include "core/time/time_util.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/story_waits.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "lobby/passes/season/season_pass_quest_controller.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/invalidate.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/items/item_data_utils.h"
#include "scene/wrong_clock.h"
#include "ui/screens/attention.h"

namespace Vestra {

using namespace platform;

SeasonPassLocal& SeasonPassController::Saved() const { return *_userData->SeasonPass; }

void SeasonPassController::Initialize() {
  TimeUtil::IntervalRemainTime().Subscribe(this, [this] { CheckSeason(); });
  if (!_userData->DialogueData->IsCompletedOneTime(FirstDialogue)) PlayFirstDialogue().OwnedBy(this);
}

// One whose start lies ahead waits for its season, and that of another year gives way to it.
void SeasonPassController::MendStart(const GDESeasonPassData& data) {
  SeasonPassLocal& pass = Saved();
  const DateTime now = TimeUtil::Now(), begun = pass.StartTime.Get();
  const bool isOfThisYear = TimeUtil::IsInside(begun, data.GetStartDate(), data.GetEndDate());
  if (data.Name != pass.Name || !isOfThisYear || now < data.GetStartDate()) return;
  const auto [start, end] = AppUtils::BegunByNow({begun, pass.EndTime.Get()}, pass.StartTimesAhead);
  // The times are written only when the start has moved, so an ordinary check leaves them alone.
  if (start == begun) return;
  pass.StartTime.Set(start);
  pass.EndTime.Set(end);
}

void SeasonPassController::CheckSeason() {
  const auto row = SeasonPassData::GetData();
  // The order matters: mended times and a new season have to be in the record before the valid
  // flag is worked out from it.
  if (row) MendStart(*row);
  // The name keeps a season from starting over at every check, also after EndSeason, which leaves
  // it in place. A row with another name replaces the saved season even while that still runs.
  if (row && row->Name != Saved().Name && _userData->Quest->Completed.Contains(row->ConditionQuest) &&
      TimeUtil::IsInside(TimeUtil::Now(), row->GetStartDate(), row->GetEndDate()))
    SetSeason(*row);
  _seasonPassDateValid.Set(TimeUtil::IsInside(TimeUtil::Now(), Saved().StartTime.Get(), GetEndTime()));
  constexpr auto board = MergeBoardIdent::Season;
  // BringHome waits while the player still stands on the season's board. Once he has left, it is
  // called at every check for as long as no season is valid.
  if (!_seasonPassDateValid.Get() && boards_->BoardIdent().Get() != board) boards_->BringHome(board);
}

Task<> SeasonPassController::PlayFirstDialogue() {
  co_await Until([this] { return _seasonPassDateValid.Get(); });
  co_await Attention::Turn();
  co_await StartDialogue(FirstDialogue);
}

bool SeasonPassController::IsShowLobbyIcon() const {
  // Each unlocked step counts for one gift, or two with the ticket. After the season, with 5 steps
  // unlocked and 5 gifts taken, 5 < 5 hides the icon, while with the ticket 5 < 10 keeps it.
  const int taken = static_cast<int>(Saved().GetRewardStep.Size() + Saved().GetRewardStepVip.Size());
  return _seasonPassDateValid.Get() || taken < Saved().UnlockStep.Get() * (IsVip().Get() ? 2 : 1);
}

bool SeasonPassController::IsOutlived(ItemType item) const {
  return !_seasonPassDateValid.Get() && ItemDataUtils::GetBoard(item) == MergeBoardIdent::Season;
}

const Property<bool>& SeasonPassController::IsVip() const { return Saved().IsVip; }
const Property<int>& SeasonPassController::CurrentExp() const { return Saved().Exp; }
DateTime SeasonPassController::GetEndTime() const { return Saved().EndTime.Get(); }

TimeSpan SeasonPassController::GetRemainTime() const {
  const DateTime now = TimeUtil::Now();
  return TimeUtil::IsInside(now, Saved().StartTime.Get(), GetEndTime()) ? GetEndTime() - now : TimeSpan();
}

void SeasonPassController::SetSeason(const GDESeasonPassData& data) {
  const DateTime now = TimeUtil::Now();
  // Read before the other SetSeason clears the record, and written back after it. Only a ticket
  // held while the record has no name is carried over; that of a named season is dropped.
  const bool hasTicket = Saved().Name.empty() && Saved().IsVip.Get();  // for the next one
  // The length counts from this moment: with ProgressDay 30, a season begun on 20 January ends on
  // 19 February, even if the row's own end date comes sooner.
  SetSeason(data.Name, now, now.AddDays(data.ProgressDay));
  Saved().IsVip.Set(hasTicket);
}

void SeasonPassController::SetSeason(std::string name, DateTime start, DateTime end) {
  Saved().Clear();
  Saved().Name = std::move(name);
  Saved().StartTime.Set(start);
  Saved().EndTime.Set(end);
  // An unset end stands for no season, so neither orders nor a board are made. Otherwise
  // CheckDefault has to follow Clear, because it passes over orders that the record already holds.
  if (end == DateTime()) return;
  _questManager->CheckDefault();
  constexpr auto board = MergeBoardIdent::Season;
  _userData->DictBoardLocals.Set(board, Record(MergeBoardLocal::CreateBoard(board)));
}

void SeasonPassController::EndSeason() {
  // An unset end stays unset. The valid flag follows only at the next CheckSeason.
  if (GetEndTime() != DateTime()) Saved().EndTime.Set(TimeUtil::Now());
}

void SeasonPassController::AddExp(int exp) { Saved().Exp.Set(Saved().Exp.Get() + exp); }

void SeasonPassController::SetVip() {
  Saved().IsVip.Set(true);
  _stepManager->AcceptReward(PassTrack::Purchase.step, true);
  _energyManager->ProlongEnergyIncMax(Saved().StartTime.Get(), GetEndTime());
  _energyManager->FullCharge();
  _productBuffManager->ProlongBuff(Saved().StartTime.Get(), GetEndTime(), 0.2f);
  Invalidate::Publish(Invalidate::TargetType::All);
}

// --- Other passes

static Ptr<LobbyEventData> RecordOfEvent(const std::string& key) {
  // Keys without a row never reach TryAddLobbyEventData, and callers take the empty pointer to
  // mean that there is no such pass.
  if (!LobbyEventController::GetEventData(key)) return {};
  return TheSave().LobbyEventLocal->TryAddLobbyEventData(key);
}

SeasonPassController::PassEventType SeasonPassController::GetPassType(std::string_view dataKey) {
  if (GDEDataManager::Get<GDELobbyEventData>(dataKey)) return PassEventType::LobbyEvent;
  if (GDEDataManager::Get<GDEPeriodicalEventData>(dataKey)) return PassEventType::PeriodicalEvent;
  return PassEventType::None;
}

DateTime SeasonPassController::GetPassStartTime(const std::string& dataKey) {
  const PassEventType type = GetPassType(dataKey);
  if (type == PassEventType::LobbyEvent && UserData::Instance) {
    // Uses the plain lookup, not RecordOfEvent, so that asking for a start adds no record. A lobby
    // event without one falls through to the unset time below.
    if (const auto saved = TheSave().LobbyEventLocal->GetLobbyEventData(dataKey))
      return saved->EventStartTime;
  }
  const auto periodical = PeriodicalEventController::Instance;
  return type == PassEventType::PeriodicalEvent && periodical ? periodical->GetPassStartTime() : DateTime();
}

std::optional<Property<int>> SeasonPassController::GetPassEXP(const std::string& key) {
  if (!RecordOfEvent(key)) return {};
  return TheSave().LobbyEventLocal->GetEventPoint(key);
}

bool SeasonPassController::IsPassVip(const std::string& key) {
  return LobbyEventController::Instance->IsVip(key);
}

SignalStream SeasonPassController::GetObservablePassReceived(const std::string& key) {
  const auto track = RecordOfEvent(key) ? LobbyEventController::Instance->GetPassTrack(key) : std::nullopt;
  if (!track) return Silent();
  using UniRxAssistant::ObserveChange;
  return Merge(ObserveChange(track->received), ObserveChange(track->receivedVip));
}

bool SeasonPassController::CanGetReward(const std::string& key, int step, bool isVip, bool checkIsVip) {
  auto track = RecordOfEvent(key) ? LobbyEventController::Instance->GetPassTrack(key) : std::nullopt;
  // Without checkIsVip the track is judged as if the ticket were held, which tells what a buyer
  // could take.
  if (track && !checkIsVip) track->isVip = true;
  return track && track->CanReceive({step, isVip});
}

SeasonPassStepState SeasonPassController::GetStepState(const std::string& dataKey, int step) {
  return LobbyEventController::Instance->GetStepState(dataKey, step);
}

bool SeasonPassController::AcceptReward(const std::string& dataKey, int step, bool isVip) {
  return LobbyEventController::Instance->AcceptReward(dataKey, step, isVip);
}

}  // namespace Vestra
