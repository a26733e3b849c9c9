#pragma once

#include <optional>

#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/scenes/component.h"

namespace Vestra {

// Who comes back to the game after hours, or on another day, finds it loaded anew: then his daily bonus and
// all that the day brings is there. The window may also have stayed in front meanwhile, on a computer that
// never sleeps; nobody who plays past midnight is disturbed.
//
// It is loaded anew also when the device's clock was put to another time. What runs in the town ends at times
// of that clock, which were reckoned from the server's as the session began.
class HideApplicationController final : public platform::Component {
 public:
  static constexpr double LeftAlone = 300;  // seconds without a sign of the player

  static void Describe(platform::Description<HideApplicationController>);
  void Init();  // from now on

 private:
  void OnPause(bool paused) override;
  void OnSignOfPlayer();
  platform::Task<> WatchClock();
  platform::Task<> LoadAnewInTown();
  void LoadAnew();

  std::optional<platform::DateTime> openTime;  // the date, which stays when he travels
  platform::DateTime left_;                    // when he last put the game away, by the server's clock
  double lastSign_ = 0;
};

}  // namespace Vestra
