#pragma once

#include <string>

#include "core/results/callback.h"
#include "platform/loop/time.h"

namespace platform {
class Text;
}

namespace Vestra {

// How the time that an offer has left is written.
enum class TimeForm {
  Pack,     // "2d 4h", and in the last minute the seconds, which never show 0
  Starter,  // the same down to 0
  Seconds,  // the two largest units, with seconds among them: "4m 12s"
  Clock,    // "2d 4h", and on the last day "3:04:12"
};
std::string RemainTimeText(platform::TimeSpan left, TimeForm form = TimeForm::Pack);

// Writes every second how long it is until an end. A field of whoever shows it.
class Countdown {
 public:
  struct Options {
    TimeForm form = TimeForm::Pack;
    bool repeatsTimeUp = false;  // at every tick after the end, instead of stopping there
  };
  // In place of the one that runs. The first tick comes inside the call; the text may be missing.
  void Start(platform::Counted& owner, platform::Ref<platform::Text> text, platform::DateTime end,
             Callback<> onTimeUp, Options options);
  void Start(platform::Counted& owner, platform::Ref<platform::Text> text, platform::DateTime end,
             Callback<> onTimeUp);
  void Stop();
  bool IsRunning() const;

 private:
  platform::Ptr<platform::Counted> run_;
};

}  // namespace Vestra
