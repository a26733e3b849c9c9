#include "core/time/timer_manager.h"

#include "platform/loop/world.h"

using namespace Vestra;
using namespace platform;

namespace {

struct Timers : World {
  // Notes its letter each time the timer fires.
  Ptr<TimerManager::ITimer> Noting(char letter, Ptr<TimerManager::ITimer> timer) {
    timer->OnTimer.Add(*listener, [this, letter] { fired += letter; });
    return timer;
  }
  std::string UpdateAfter(double seconds) {
    clock.Move(TimeSpan::Seconds(seconds));
    fired.clear();
    timers->Update();
    return fired;
  }

  struct Listener final : Counted {};
  Ptr<Listener> listener = New<Listener>();
  Ptr<TimerManager> timers = New<TimerManager>();
  std::string fired;
};

}  // namespace

TEST_CASE_FIXTURE(Timers, "timers fire in order of their end, equal ones in order of their start") {
  const DateTime end = DateTime::Now() + TimeSpan::Seconds(5);
  Noting('c', timers->MakeTimer(TimeSpan::Seconds(6)));
  Noting('a', timers->MakeTimer(end));
  const auto early = Noting('b', timers->MakeTimer(TimeSpan::Seconds(1)));
  early->Restart(end);
  CHECK(UpdateAfter(5) == "");  // due only when its end has passed
  CHECK(UpdateAfter(2) == "abc");
  CHECK(UpdateAfter(10) == "");
  CHECK(!early->IsActive());
}

TEST_CASE_FIXTURE(Timers, "a looping timer makes up for every missed period") {
  const auto timer =
      Noting('x', timers->MakeTimer(DateTime::Now() - TimeSpan::Seconds(35), TimeSpan::Seconds(10), true));
  CHECK(UpdateAfter(0) == "xxxx");
  CHECK(timer->TimeLeft() == TimeSpan::Seconds(5));
  timer->Restart(TimeSpan::Seconds(1));  // moves the next end only
  CHECK(UpdateAfter(1.5) == "x");
  CHECK(timer->TimeLeft() == TimeSpan::Seconds(9.5));

  timer->OnTimer.Add(*listener, [&] { timer->Cancel(); });
  CHECK(UpdateAfter(100) == "x");

  Noting('0', timers->MakeTimer(TimeSpan(), true));
  CHECK(UpdateAfter(1) == "0");  // without a period it fires once
}

TEST_CASE_FIXTURE(Timers, "a paused timer keeps what is left") {
  const auto timer = Noting('x', timers->MakeTimer(TimeSpan::Seconds(10)));
  clock.Move(TimeSpan::Seconds(4));
  timer->Pause();
  timer->Pause();
  CHECK(UpdateAfter(100) == "");
  CHECK(timer->IsActive());
  CHECK(timer->TimeLeft() == TimeSpan::Seconds(6));
  timer->Resume();
  timer->Resume();
  CHECK(UpdateAfter(5.5) == "");
  CHECK(UpdateAfter(1) == "x");
  timer->Stop(true);
  CHECK(fired == "xx");
}

TEST_CASE_FIXTURE(Timers, "a failing handler stops its timer, and the others still fire") {
  const auto bad = timers->MakeTimer(TimeSpan::Seconds(1), true);
  bad->OnTimer.Add(*listener, [] { Raise("no honey"); });
  Noting('b', bad);
  Noting('c', timers->MakeTimer(TimeSpan::Seconds(2)));
  CHECK(UpdateAfter(3) == "c");
  CHECK(!bad->IsActive());
  const auto errors = TakeErrors();
  REQUIRE(errors.size() == 1);
  CHECK(errors[0] == "Report.Error: : exception: no honey");
}

TEST_CASE_FIXTURE(Timers, "who watches a timer hears its time left every second until it ends") {
  const auto timer = timers->MakeTimer(TimeSpan::Seconds(2.5));
  std::string seen;
  timer->ObserveTimeLeft().Subscribe(
      listener, [&](TimeSpan left) { seen += ToText(left) + " "; }, [&] { seen += "end"; });
  CHECK(seen == "00:00:02.5 ");
  Run(1.1f);
  timer->Cancel();
  Run(2);
  CHECK(seen.starts_with("00:00:02.5 00:00:01."));
  CHECK(seen.ends_with(" end"));
}

TEST_CASE_FIXTURE(Timers, "a timer outlives its manager, and its manager's list keeps it") {
  Ref<TimerManager::ITimer> kept = timers->MakeTimer(TimeSpan::Seconds(1));
  const auto held = timers->MakeTimer(TimeSpan::Seconds(1));
  Frame();
  CHECK(kept);
  timers = nullptr;
  Frame();
  CHECK(!kept);
  held->Restart(TimeSpan::Seconds(1));
  held->Cancel();
}
