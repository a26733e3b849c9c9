#include "app/hide_application_controller.h"

#include <cstdlib>
#include <utility>

#include "app/main_controller.h"
#include "app/start_controller.h"
#include "city/economy/energy.h"
#include "city/profile/profile_controller.h"
#include "core/time/steady_clock.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "ui/screens/attention.h"

namespace Vestra {

using namespace platform;

DESCRIBE(HideApplicationController) { BASE(Component); }

namespace {

// On the player's clock, with whose day his bonus comes.
DateTime ServerNow() { return TheTime().ServerNowUtc().ToLocal(); }

bool IsSameDay(DateTime opened, DateTime now) {
  return now.Day() == opened.Day() && now.Month() == opened.Month();
}

// Hours count as a clock shows them.
bool WasAwayForLong(DateTime left, DateTime now) { return std::abs(now.Hour() - left.Hour()) >= 2; }

// By the device's clock. It changes only when that is put to another time, and not while he is away.
DateTime ProgramStart() { return DateTime::UtcNow() - TimeSpan::Seconds(RealTime()); }

bool IsPutBack(DateTime before, DateTime now) { return now + ClockCorrection < before; }

// The device's clock stood back, and now has leapt to the server's time: that did not move, but to the game
// much seems to be over.
bool HasCaughtUp(TimeSpan lead, DateTime before, DateTime now) {
  const TimeSpan leap = now - before;
  return lead > ClockCorrection && leap > ClockCorrection && leap + ClockCorrection > lead;
}

}  // namespace

void HideApplicationController::Init() {
  left_ = ServerNow();
  openTime = left_.Date();
  lastSign_ = UnscaledGameTime();
  Input::OnPointer().Add(this, &HideApplicationController::OnSignOfPlayer);
  WatchClock().OwnedBy(this);
}

void HideApplicationController::OnPause(bool paused) {
  if (!openTime) return;  // the game is still being loaded
  const DateTime now = ServerNow();
  if (paused) {
    left_ = now;
  } else if (!IsSameDay(*openTime, now) || WasAwayForLong(left_, now)) {
    LoadAnew();
  }
}

// The mouse moves before it presses anything, so no touch is lost.
void HideApplicationController::OnSignOfPlayer() {
  const bool wasAway = UnscaledGameTime() - std::exchange(lastSign_, UnscaledGameTime()) > LeftAlone;
  if (wasAway && openTime && !IsSameDay(*openTime, ServerNow())) LoadAnew();
}

Task<> HideApplicationController::WatchClock() {
  constexpr float slipOfHand = 10;          // seconds, until he has put it right himself
  TimeSpan lead = -TheTime().ServerDiff();  // of the server's clock
  for (DateTime last = ProgramStart();; last = ProgramStart()) {
    co_await Until([&last, lead] {
      const DateTime now = ProgramStart();
      if (IsPutBack(last, now) || HasCaughtUp(lead, last, now)) return true;
      last = now;
      return false;
    });
    if (ProgramStart() > last) break;
    co_await UnscaledSeconds(slipOfHand);
    const TimeSpan back = last - ProgramStart();
    if (back < ClockCorrection) continue;
    lead = lead + back;
    Ostrel::TheProfile().Energy->OnClockPutBack(back);
    LoadAnewInTown().OwnedBy(this);
  }
  LoadAnew();
}

// On a board he plays on undisturbed: of all that the town counts out, only energy comes there.
Task<> HideApplicationController::LoadAnewInTown() {
  co_await Attention::Turn();
  LoadAnew();
}

void HideApplicationController::LoadAnew() {
  openTime.reset();
  StartController::Instance->LoadMainScene();
}

}  // namespace Vestra
