#include "city/windows/widgets/timer_behaviour.h"

#include "platform/loop/frame.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BaseTimer) {
  BASE(Component);
  FIELDS(TimeField, IsHighlightOnTimeout);
}

void BaseTimer::OnWake() {
  if (!TimeField) TimeField = Object().Find<Text>();
  if (!TimeField) return Vestra::Report::Error(Object().PathText() + " hasn't text field set.");
  TimeField->SetText("");
}

void BaseTimer::SetTimer(Vestra::TimerManager::IReadOnlyTimer& shown) {
  timer = shown;
  UpdateText();
}

void BaseTimer::Clear() {
  timer = nullptr;
  if (!TimeField) return;
  Highlight(false);
  TimeField->SetText("");
}

void BaseTimer::OnUpdate() {
  constexpr float period = 0.5f;
  if (timer && (sinceUpdate_ += FrameStep()) >= period) UpdateText();
}

void BaseTimer::UpdateText() {
  sinceUpdate_ = 0;
  if (!TimeField) return;
  const TimeSpan left = timer->IsActive() ? timer->TimeLeft() : TimeSpan();
  Highlight(IsHighlightOnTimeout && left <= TimeSpan());
  TimeField->SetText(FormatString(left));
}

void BaseTimer::Highlight(bool on) {
  constexpr float HIGHLIGHT_DURATION = 1;
  if (on == highlightTween.IsActive()) return;
  if (on) {
    plainColor_ = TimeField->GetColor();
    highlightTween =
        ColorTo(*TimeField, Color(1, 0, 0), HIGHLIGHT_DURATION).Repeated(kEndless, Loop::ThereAndBack);
    return;
  }
  highlightTween.Kill();
  TimeField->SetColor(plainColor_);
}

DESCRIBE(TimerBehaviour) {
  BASE(BaseTimer);
  FIELDS(Hours, timeFormat);
}

std::string TimerBehaviour::FormatString(TimeSpan timeLeft) const {
  return TimeFormatter::RunningTimeToString(
      timeLeft, Hours ? RunningTimeFormat::HHMMSS : RunningTimeFormat::MMSS, timeFormat);
}

}  // namespace Ostrel
