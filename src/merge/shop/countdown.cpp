/*
 * Shows the time left until an end and calls back when it is reached. Start replaces the previous
 * run, ticks once at once and then on the shared interval; each tick rewrites the text and
 * compares the end with the game time.
 */
#include "merge/shop/countdown.h"

#include <algorithm>

#include "core/time/time_util.h"
#include "scene/duration_texts.h"
#include "scene/game_time.h"
#include "scene/text_binding.h"

namespace Vestra {

using namespace platform;

std::string RemainTimeText(TimeSpan left, TimeForm form) {
  const auto seconds = static_cast<std::int64_t>(std::max(left, TimeSpan()).TotalSeconds());
  // Counts the second in progress as whole: 251.4 seconds left are written as 252, so 4m 12s.
  if (form == TimeForm::Seconds) return AppUtils::GetTwoDuration_Sec(static_cast<double>(seconds + 1));
  if (form == TimeForm::Clock && left < TimeSpan::Days(1))
    return AppUtils::GetSimpleDuration_Sec(static_cast<double>(seconds + 1));
  // Whole minutes, rounded down: 119 seconds read as 1 minute.
  if (seconds >= 60) return AppUtils::GetTwoDuration_Min(static_cast<double>(seconds / 60));
  // The text holds the seconds within a minute, so a 60 would read 0.
  const std::int64_t shown = form == TimeForm::Pack ? std::min<std::int64_t>(seconds + 1, 59) : seconds;
  return AppUtils::GetDuration_Sec(static_cast<double>(shown));
}

namespace {

struct CountdownRun final : Counted {
  void Tick() {
    const TimeSpan left = end - AppUtils::GetGameTime();
    if (text) AppUtils::I2SetFont(text, RemainTimeText(left, options.form));
    if (left.TotalSeconds() >= 1) return;
    // Stops before the callback, so that a new Start made inside it is not cut off afterwards.
    if (!options.repeatsTimeUp) Stop();
    if (onTimeUp) onTimeUp();
  }
  void Stop() {
    isRunning = false;
    if (ticks) ticks->Cut();
  }

  Ref<Text> text;
  DateTime end;
  Callback<> onTimeUp;
  Countdown::Options options;
  Ptr<Tie> ticks;
  bool isRunning = true;
};

}  // namespace

void Countdown::Start(Counted& owner, Ref<Text> text, DateTime end, Callback<> onTimeUp, Options options) {
  Stop();
  const auto run = New<CountdownRun>();
  run->text = std::move(text);
  run->end = end;
  run->onTimeUp = std::move(onTimeUp);
  run->options = options;
  run_ = run;
  run->ticks = TimeUtil::IntervalRemainTime().Skip(1).Subscribe(owner, [run = Ref(run)] {
    if (run) run->Tick();
  });
  // Comes after run_ and ticks are set: if the end has already passed, this tick stops the run and
  // has to find the subscription to cut.
  run->Tick();
}

void Countdown::Start(Counted& owner, Ref<Text> text, DateTime end, Callback<> onTimeUp) {
  Start(owner, std::move(text), end, std::move(onTimeUp), Options());
}

void Countdown::Stop() {
  if (run_) static_cast<CountdownRun&>(*run_).Stop();
}

bool Countdown::IsRunning() const { return run_ && static_cast<const CountdownRun&>(*run_).isRunning; }

}  // namespace Vestra
