#pragma once

#include "core/time/time_formatter.h"
#include "core/time/timer_manager.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Text;
}

namespace Ostrel {

// Shows how long a timer has left.
class BaseTimer : public platform::Component {
 public:
  static void Describe(platform::Description<BaseTimer>);

  platform::Ref<platform::Text> TimeField;  // the text beside it, unless the template names another
  bool IsHighlightOnTimeout = false;        // it pulses red when the time is up

  void SetTimer(Vestra::TimerManager::IReadOnlyTimer& shown);
  void Clear();
  virtual std::string FormatString(platform::TimeSpan timeLeft) const = 0;

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void UpdateText();
  void Highlight(bool on);

  platform::Ptr<Vestra::TimerManager::IReadOnlyTimer> timer;
  float sinceUpdate_ = 0;
  platform::Tween highlightTween;
  platform::Color plainColor_;
};

class TimerBehaviour : public BaseTimer {
 public:
  static void Describe(platform::Description<TimerBehaviour>);

  bool Hours = true;  // also when there are none
  std::string FormatString(platform::TimeSpan timeLeft) const override;

 private:
  StaticTimeFormat timeFormat = StaticTimeFormat::SHORT;  // from a day on
};

}  // namespace Ostrel
