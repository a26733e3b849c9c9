// How long a promotion runs.

#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/promotion_requests.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotion.h"
#include "city/promotions/triggers/triggers.h"
#include "core/time/time_manager.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

// A missing key gives the fallback, while a present 0 counts as a real time of zero seconds.
TimeSpan Promotion::ParseTime(const JsonObject& parameters, std::string_view key, TimeSpan otherwise) {
  const std::optional<int> seconds = parameters.GetInt(key);
  return seconds ? TimeSpan::Seconds(*seconds) : otherwise;
}

// Gathers the lines that WarnOfPastEnd later sends as one report.
void Promotion::Note(std::string_view line) { zuv13012LogBuilder.append(line) += '\n'; }

// Restores the clock from the server's data and the saved "endTime". The limit is read first,
// because PrepareEndTimeNow cuts a freshly counted end down to it.
void Promotion::ReadTiming(const PromotionSource& source) {
  const Vestra::TimeManager& clock = Vestra::TheTime();
  const DateTime now = DateTime::Now();
  Note(
      Format("ZUV-13012-2 PromoId = {} Type = {}\nServerNow = {} (Utc)\nUtcOffset = {} Status = {} "
             "ServerDiff {} ServerTimestamp = {}",
             Id, ToText(Type), ToText(clock.ServerNowUtc()), ToText(now.Offset()), ToText(status),
             ToText(clock.ServerDiff()), clock.ServerTimestamp));
  Note("DateTime.Now = " + ToText(now));
  const std::int64_t actual = source.Data.GetLong("actual", 0);
  Note(Format("actual = {}", actual));
  // An "actual" of 0, or none at all, means there is no limit.
  if (actual != 0) {
    endTimeLimit = clock.ServerTimestampToClientTime(actual);
    Note("endTimeLimit = " + ToText(*endTimeLimit));
  }

  // Without this parameter no timer is made here, even if a limit was read above.
  if (!source.Parameters().GetInt("time_pressing")) return;
  timePressing = ParseTime(source.Parameters(), "time_pressing");
  if (status == PromotionStatus::waitToStart) return;  // its days count from its showing
  if (!clientVars->ContainsVar("endTime")) {
    UpdateEndTimeAndStartTimer(*timePressing);
    return LogWarning(
        "promotion was without time_pressing value, now it got it - so preparing endTime right now");
  }
  const auto seconds = clientVars->GetVar<std::int64_t>("endTime");
  // The saved end is in the server's seconds and must be moved to the client's clock before it is
  // compared with now.
  const DateTime endTime = clock.ServerTimestampToClientTime(seconds);
  Note(Format("endTime = {}\n\nendTime2 = {}", seconds, ToText(endTime)));
  MakeFailTimer(endTime);
  timeOutSubject.Set(endTime <= now);
  // Comes after MakeFailTimer because it may cancel the very timer just made, when no further
  // stage needs it.
  if (status == PromotionStatus::canTakeAward) UpdateTimerForStatus();
}

// One clock runs through all stages.
void Promotion::UpdateTimerForStatus() {
  if (IsRunning()) {
    // A timer that already runs is left alone, so a new stage does not lengthen the time.
    if (!timePressing || failTimer) return;
    UpdateEndTimeAndStartTimer(*timePressing);
    return PrepareEndTimeTrigger();
  }
  const bool goesOn = Staged && !IsLastNonRepeatableStage();
  // The field is emptied before Cancel is called, so whatever the cancelling sets off finds no
  // timer here.
  if (failTimer && !goesOn) std::exchange(failTimer, nullptr)->Cancel();
}

// Counts the end from now, cuts it to the limit and saves it. An hour begun at 12:00 ends at
// 13:00, but at 12:30 if that is the limit. What is saved is the server's timestamp, what is
// returned is in the client's time.
DateTime Promotion::PrepareEndTimeNow(TimeSpan duration) {
  DateTime endTime = DateTime::Now() + duration;
  Note(
      Format("PrepareEndTimeNow: timePressing = {}\nPrepareEndTimeNow: DateTime.Now = {}\n"
             "PrepareEndTimeNow: endTime = {}",
             ToText(duration), ToText(DateTime::Now()), ToText(endTime)));
  if (endTimeLimit && *endTimeLimit < endTime) {
    endTime = *endTimeLimit;
    Note("PrepareEndTimeNow: endTime2 = " + ToText(endTime));
  }
  const std::int64_t seconds = Vestra::TheTime().ClientTimeToServerTimestampSec(endTime);
  Note(Format("PrepareEndTimeNow: serverTimestampSec = {}\nPrepareEndTimeNow: endTimeServer = {}", seconds,
              ToText(DateTime::FromUnixSeconds(static_cast<double>(seconds)))));
  clientVars->SaveVar("endTime", seconds);
  return endTime;
}

void Promotion::UpdateEndTimeAndStartTimer(TimeSpan duration) {
  const DateTime endTime = PrepareEndTimeNow(duration);
  if (failTimer) return failTimer->Restart(DateTime::UtcNow() + duration);
  MakeFailTimer(endTime);
}

void Promotion::MakeFailTimer(DateTime endTime) {
  failTimer = TheProfile().TimerManager->MakeTimer(endTime);
  failTimer->OnTimer.Add(this, &Promotion::ProcessTimeOut);
}

// One that can be prolonged waits for the player's choice instead. Who has not made it a day later has none.
void Promotion::PrepareEndTimeTrigger() {
  if (!failTimer) return;
  // This also holds before the end is reached. Only from a day past it is the trigger added, with
  // an end that already lies behind.
  if (CanProlongOnTimeout() && DateTime::Now() < failTimer->EndTime().AddDays(1)) return;
  Note("PrepareEndTimeTrigger: failTimer.EndTime = " + ToText(failTimer->EndTime()));
  AddTrigger(PromotionStatus::failed, New<TimeTrigger>(failTimer->EndTime()));
}

// Looks only at the time triggers of the failed status. One whose end has already passed sends the
// gathered log as a warning; come_back is exempt.
void Promotion::WarnOfPastEnd() {
  Note("StartTrackingStatus(failed): DateTime.Now = " + ToText(DateTime::Now()));
  if (Type == PromotionType::come_back) return;
  for (const Ptr<ITrigger>& trigger : triggers[PromotionStatus::failed]) {
    const auto* time = dynamic_cast<const TimeTrigger*>(trigger.Get());
    if (time && time->EndTime <= DateTime::Now()) Vestra::Report::Warn(zuv13012LogBuilder);
  }
}

// Needs timePressing, which it dereferences for a full new stretch. The timeout is withdrawn
// before the clock is set again, and OnRestart runs after the request has been sent.
void Promotion::Restart() {
  if (!timePressing) Raise("The promotion {} has no time that could begin anew", ToString());
  RemoveAllOf(RemoveItemsAtRestart);
  timeOutSubject.Set(false);
  UpdateEndTimeAndStartTimer(*timePressing);
  NetworkController::Instance->SendRequest(NetworkRequests::Promotion::RestartPromotionRequest(Id));
  OnRestart();
}

// StartWith makes the check run once on subscribing, so a promotion that has already ended signals
// at once instead of waiting for a change that may not come.
SignalStream Promotion::Ends() {
  return StatusChangedObservable().StartWith(Nothing()).Filter(
      [self = Ref(*this)](Nothing) { return self->HasEnded(); });
}

// Signals on every change of status, and on a timeout only if the player may prolong. Setting the
// timeout back to false, as Restart and Prolong do, passes the filter by unnoticed.
SignalStream Promotion::Stops() {
  const auto isHisChoice = [self = Ref(*this)](bool isOut) { return isOut && self->CanProlongOnTimeout(); };
  return Merge(StatusChangedObservable(), timeOutSubject.Changes().Filter(isHisChoice).Signal());
}

// Payment comes first, then the request, and only its answer sets the clock, by the server's
// TimeLeft and not by timePressing. Each answer also brings the price and time of the next
// prolongation.
void Promotion::Prolong() {
  const auto onProlonged = [this](const NetworkRequests::Promotion::Prolonged& answer) {
    OnProlong();
    ProlongTime = answer.NextProlongationTime;
    ProlongCostSuperbacks = answer.NextProlongationPriceSuperbacks;
    UpdateEndTimeAndStartTimer(answer.TimeLeft);
  };
  const CurrencyManager::Paid onPaid(this, [this, onProlonged](PayResult result) {
    if (result != PayResult::Success) return;
    timeOutSubject.Set(false);
    NetworkController::Instance
        ->ObserveRequest<NetworkRequests::Promotion::Prolonged>(
            NetworkRequests::Promotion::ProlongPromotionRequest(Id))
        .Subscribe(this, onProlonged);
  });
  // Ends() calls the payment off if the promotion ends while it is still open.
  TheCurrencies().TryToUseResources({New<Resource>(AwardType::cash, ProlongCostSuperbacks)}, onPaid,
                                    {.CancelObservable = Ends()});
}

}  // namespace Ostrel
