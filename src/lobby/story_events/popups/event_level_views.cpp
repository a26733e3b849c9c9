/*
 * Shows a story event's level, experience and remaining time from the controller's state. The end
 * popup pays through the controller and then either hides or, through ShowNewRun, replays its
 * texts and slider for the next run. The progress popup only reads, filling its views anew at each
 * showing. The button and the time text live on the board and follow two streams, the ticking of
 * the time and the changes of the event, so they need no calls from outside.
 */
#include "lobby/story_events/popups/event_level_views.h"

#include "core/time/time_util.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/widgets/rows.h"
#include "merge/presses.h"
#include "merge/shop/countdown.h"
#include "platform/object/described.h"
#include "savedata/events/event_data_local.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"
#include "telemetry/analytics/events/story_events.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;

DESCRIBE(EventLevelPopup) {
  BASE(BasePopup);
  FIELDS(_sliderExp, _textLevel, _textExp, _textDesc, _textRewardDesc, _textBtn, _rewards, _buttonGet);
  OPERATIONS(ShowNewRun);
}
DESCRIBE(EventProgressPopup) {
  BASE(BasePopup);
  FIELDS(_sliderExp, _textLevel, _textExp, _textReachMax, _textRewardDesc, _textReward, _bannerMax, _rewards,
         _rewards_Available);
}
DESCRIBE(EventProgressButton) {
  BASE(Component);
  FIELDS(Text_Level, Text_Time);
}
DESCRIBE(EventRemainTimeText) { BASE(Component); }

// A reward is an item or a currency: with ItemType::None the currency is used. The count is set
// last, for both kinds.
static void Fill(const RewardSlots& slots, const LevelRewards& rewards) {
  ShowEach(slots, rewards, [](ItemRewardView& slot, const LevelReward& reward) {
    reward.item != ItemType::None ? slot.SetData(reward.item) : slot.SetData(reward.currency, reward.count);
    slot.SetCount(reward.count);
  });
}

// --- The end

void EventLevelPopup::Construct() { _buttonGet->OnClick.Add(this, &EventLevelPopup::OnClickGetReward); }

void EventLevelPopup::OnStartShow() {
  BasePopup::OnStartShow();
  SetData();
}

void EventLevelPopup::OnStartHide() {
  BasePopup::OnStartHide();
  // Cuts a new-run presentation that is still waiting, so it cannot change texts or hide the popup
  // later on.
  if (_cts) _cts->Cut();
}

void EventLevelPopup::SetData() {
  const LocalEventController& event = *_localEventManager;
  // PresentNewRun switches the button off, so each showing has to switch it on again.
  _buttonGet->SetInteractable(true);
  ShowLevel();
  _sliderExp->SetValue(event.LevelUpPercent());
  const LevelRewards earned = event.GetRewardList();
  Fill(_rewards, earned);
  _textRewardDesc->Object().SetActive(earned.empty());
  SetDesc();
  if (event.Saved().CheckEventKey(LocalEvent::Lemon))
    AnalyticsController::LogEvent_RESTAURANT_END(event.Level().Get(), event.Saved().CurrentLemonActivityId);
}

void EventLevelPopup::ShowLevel() {
  const LocalEventController& event = *_localEventManager;
  _textLevel->SetText(std::to_string(event.Level().Get()));
  // Counts within the level, not in total: with Exp 130, StartExp 100 and NextExp 150 it reads
  // "30/50".
  _textExp->SetText(event.IsReachMaxLevel() ? "MAX"
                                            : Format("{}/{}", event.Exp().Get() - event.StartExp(),
                                                     event.NextExp() - event.StartExp()));
}

void EventLevelPopup::SetDesc() {
  // Level 1 is where a player starts, so only a level above it counts as earned.
  const bool hasEarned = _localEventManager->Level().Get() > 1;
  _textDesc->SetText(I2Format(hasEarned ? "UIEventLevel_EarnDescription" : "UIEventLevel_FailDescription"));
  _textBtn->SetText(I2Format(hasEarned ? "UIEventLevel_EarnBtn" : "UIEventLevel_FailBtn"));
}

void EventLevelPopup::OnClickGetReward() {
  // Tested before paying, so a tap when no reward is due neither pays nor hides.
  if (!_localEventManager->Saved().CheckGetReward()) return;
  _localEventManager->GetReward();
  PlayClick();
  PlaySfx(SFX::xu_dengji_xiangshang);
  EffectReward();
  Hide();
}

void EventLevelPopup::EffectReward() {
  for (const auto& slot : _rewards) {
    if (slot->IsActive()) slot->EffectReward();
    // The slot goes right after its effect has started, and unused slots go as well.
    slot->Object().SetActive(false);
  }
}

void EventLevelPopup::ShowNewRun() {
  // An earlier presentation is cut first, or two of them would move the slider and hide the popup.
  if (_cts) _cts->Cut();
  _cts = PresentNewRun().OwnedBy(this);
}

// Waits a second with the button off, then shows the level anew and moves the slider for 0.25 s,
// so it hides about 1.25 s after the start. Level and experience are read after the wait, so the
// controller must hold the new run by then.
Task<> EventLevelPopup::PresentNewRun() {
  _buttonGet->SetInteractable(false);
  co_await Seconds(1);
  _textDesc->SetText(I2Format("UIEventLevel_StartNewDescription"));
  ShowLevel();
  const Tween filling = Animate(this, _sliderExp->Value(), _localEventManager->LevelUpPercent(), 0.25f,
                                [this](float share) { _sliderExp->SetValue(share); });
  co_await filling.Ended();
  Hide();
}

// --- On the way

std::string EventProgressPopup::Shortened(int exp) {
  // Dividing by 1000.0 keeps the decimal: 1500 gives "1.5k", where whole numbers would give 1. The
  // switch is at 1000 itself, which reads "1.0k".
  return exp < 1000 ? std::to_string(exp) : Format("{:.1f}k", exp / 1000.0);
}

void EventProgressPopup::OnStartShow() {
  BasePopup::OnStartShow();
  SetData();
}

void EventProgressPopup::SetData() {
  const LocalEventController& event = *_localEventManager;
  const bool isMax = event.IsReachMaxLevel();
  _bannerMax->SetActive(isMax);
  _textReward->Object().SetActive(!isMax);
  _textReachMax->Object().SetActive(isMax);
  _textLevel->SetText(std::to_string(event.Level().Get()));
  // Totals here, unlike the end popup: Exp 1500 with NextExp 2000 reads "1.5k/2.0k".
  _textExp->SetText(isMax ? "MAX" : Shortened(event.Exp().Get()) + "/" + Shortened(event.NextExp()));
  _sliderExp->SetValue(event.LevelUpPercent());
  // On the last level there is no next one to ask for, so the slots are filled from an empty list.
  Fill(_rewards_Available, isMax ? LevelRewards() : event.GetRewardList(event.Level().Get() + 1));
  const LevelRewards earned = event.GetRewardList();
  Fill(_rewards, earned);
  _textRewardDesc->Object().SetActive(earned.empty());
}

void EventProgressButton::OnInjected() {
  events_->Level().Subscribe(this, [this](int level) { Text_Level->SetText(std::to_string(level)); });
  Object().Find<Button>()->OnClick.Add(this, [] { UIViewController::ShowView("EventProgress"); });
  // The button comes and goes with the board as well as with the event. These subscriptions must
  // go on while the object is inactive, since CheckObj is what switches it on again.
  Merge(_boardManager->BoardIdent().Values().Signal(), events_->observableCheckEvent())
      .Subscribe(this, &EventProgressButton::CheckObj);
  Merge(TimeUtil::IntervalRemainTime(), events_->observableCheckEvent())
      .Subscribe(this, &EventProgressButton::SetRemainTime);
}

void EventProgressButton::CheckObj() {
  Object().SetActive(events_->Saved().CheckEventKey(LocalEvent::Lemon) &&
                     EnumAssistant::IsEventBoard(_boardManager->BoardIdent().Get()));
}

void EventProgressButton::SetRemainTime() {
  const bool runs = events_->Saved().IsProgress();
  Text_Time->Object().SetActive(runs);
  if (runs) Text_Time->SetText(RemainTimeText(events_->GetLeftTime()));
}

std::string EventRemainTimeText::TextFor(TimeSpan left) {
  // The comparisons are strict and the casts cut off fractions: 60 hours give "2d 12h", exactly 24
  // hours still "24h 00m", and 90 seconds "01m 30s".
  if (left > TimeSpan::Days(1))
    return Format("{}d {:02}h", static_cast<int>(left.TotalDays()), left.HoursPart());
  if (left > TimeSpan::Hours(1))
    return Format("{}h {:02}m", static_cast<int>(left.TotalHours()), left.MinutesPart());
  return Format("{:02}m {:02}s", static_cast<int>(left.TotalMinutes()), left.SecondsPart());
}

void EventRemainTimeText::OnInjected() {
  Merge(TimeUtil::IntervalRemainTime(), events_->observableCheckEvent()).Subscribe(this, [this] {
    // Worked out from the saved end and the game time at each signal, not from the controller's
    // own countdown. With zero or less left, the text is not touched.
    const TimeSpan left = events_->Saved().EndTime.Get() - AppUtils::GetGameTime();
    if (left > TimeSpan()) Object().Find<Text>()->SetText(TextFor(left));
  });
}

}  // namespace Vestra
