/*
 * Checks events, properties, stream operators, timed streams and messages inside a World, which
 * supplies the frames, the clock and the gathered errors. A Listener owns the subscriptions and
 * appends what it hears to one vector, so a comparison checks the values and the order of the
 * calls together. In that vector -1 stands for a signal or a value that is not an int, and 100 for
 * the end of a stream. Subjects send within the call, whereas the timed operators need Frame or
 * Run before they speak.
 */
#include "platform/stream/stream.h"

#include <doctest/doctest.h>

#include "platform/loop/world.h"
#include "platform/stream/broker.h"
#include "platform/stream/property.h"
#include "platform/stream/timing.h"

using namespace platform;

namespace {

// Both the owner of handlers and their record: handlers are tied to it, so that End on a listener
// silences them.
struct Listener : Counted {
  std::vector<int> heard;
  std::vector<std::string> notes;
  void Hear(int value) { heard.push_back(value); }
  void HearNothing() { heard.push_back(-1); }
};

struct Move {
  int from, to;
};

}  // namespace

TEST_CASE_FIXTURE(World, "an event calls those who were there when the raise began") {
  Event<int> event;
  const Ptr<Listener> a = New<Listener>(), b = New<Listener>(), late = New<Listener>();
  event.Add(a, [&](int value) {
    a->Hear(value);
    // Takes out the Hear entry alone; HearNothing of the same owner stays, which is why b gets a
    // -1 from both raises.
    event.Remove(b, &Listener::Hear);
    event.Add(late, &Listener::Hear);
  });
  event.Add(b, &Listener::Hear);
  event.Add(b, &Listener::HearNothing);
  event.Raise(7);
  CHECK(a->heard == std::vector{7});
  CHECK(b->heard == std::vector{7, -1});  // removed, yet still called by the running raise
  CHECK(late->heard.empty());
  // With its owner ended, a's handler does not hear the 8, whereas late, added during the first
  // raise, now does.
  End(*a);
  event.Raise(8);
  CHECK(a->heard == std::vector{7});
  CHECK(b->heard == std::vector{7, -1, -1});
  CHECK(late->heard == std::vector{8});
}

TEST_CASE_FIXTURE(World, "a handler whose owner ends during the raise is not called any more") {
  Event<> event;
  Ptr<Listener> a = New<Listener>(), b = New<Listener>();
  // b is there when the raise begins and has ended when its turn comes. Unlike a mere removal,
  // this silences it within the running raise.
  event.Add(a, [&] { End(*b); });
  event.Add(b, &Listener::HearNothing);
  event.Raise();
  CHECK(b->heard.empty());
  event.Clear();
  CHECK(event.IsEmpty());
}

TEST_CASE_FIXTURE(World, "a handler may clear or destroy the event that calls it") {
  // The optional lets a handler destroy the event by reset while Raise is still running on it.
  // Doctest runs the case once for each subcase, so each run has one of the two handlers.
  std::optional<Event<>> event(std::in_place);
  const Ptr<Listener> me = New<Listener>();
  SUBCASE("clear") {
    event->Add(me, [&] { event->Clear(); });
  }
  SUBCASE("destroy") {
    event->Add(me, [&] { event.reset(); });
  }
  // Added behind the handler that clears or destroys, so it would hear the raise if that went on
  // to the next entry.
  event->Add(me, &Listener::HearNothing);
  event->Raise();
  CHECK(me->heard.empty());
}

TEST_CASE_FIXTURE(World,
                  "a property tells the present value, then changes, and leaves nobody on an older one") {
  Property<int> level(5);
  const Ptr<Listener> a = New<Listener>(), b = New<Listener>();
  // Subscribing tells the 5 at once. At 6 this handler sets 7 from inside the telling: a hears 6
  // and then 7, while b, whose turn comes later, hears 7 alone and never the outdated 6.
  level.Subscribe(a, [&](int value) {
    a->Hear(value);
    if (value == 6) level.Set(7);
  });
  level.Subscribe(b, &Listener::Hear);
  // Equal to the present value, so nobody is told and 5 stands only once in each list.
  level.Set(5);
  level.Set(6);
  CHECK(a->heard == std::vector{5, 6, 7});
  CHECK(b->heard == std::vector{5, 7});
  const Property<int> shared = level.Share();
  // Tells even an equal value, hence the second 7 of b.
  level.SetAndTell(7);
  CHECK(b->heard == std::vector{5, 7, 7});
  CHECK(shared.Get() == 7);
  std::vector<std::string> ends;
  level.Values().Subscribe(b, [](int) {}, [&] { ends.push_back("closed"); });
  level.Close();
  // Who subscribes after Close gets the end at once, and the 9 set afterwards reaches nobody.
  level.Values().Subscribe(b, [](int) {}, [&] { ends.push_back("late"); });
  level.Set(9);
  CHECK(b->heard == std::vector{5, 7, 7});
  CHECK(ends == std::vector<std::string>{"closed", "late"});
}

TEST_CASE_FIXTURE(World, "operators") {
  Subject<int> source, other;
  const Ptr<Listener> me = New<Listener>();
  // One handler for streams of different types: an int is kept as it is, and another type, such as
  // the Nothing of GatherPerFrame, becomes -1.
  const auto hear = [&](const auto& value) {
    if constexpr (std::is_same_v<std::decay_t<decltype(value)>, int>) {
      me->Hear(value);
    } else {
      me->Hear(-1);
    }
  };
  const auto ended = [&] { me->Hear(100); };
  const auto send = [&](std::vector<int> values) {
    for (int value : values) source.Send(value);
  };
  const Stream<int> values = source;

  SUBCASE("filter, map, first") {
    values.Filter([](int v) { return v > 1; })
        .Map([](int v) { return v * 10; })
        .Take(2)
        .Subscribe(me, hear, ended);
    // The 1 is filtered out, 2 and 3 become 20 and 30, and then Take ends the stream, which gives
    // the 100 and releases the source; the 4 finds nobody.
    send({1, 2, 3, 4});
    CHECK(me->heard == std::vector{20, 30, 100});
    CHECK(!source.IsObserved());
  }
  SUBCASE("only changes, previous and current") {
    values.OnlyChanges()
        .WithPrevious()
        .Map([](auto& c) { return c.previous * 10 + c.current; })
        .Subscribe(me, hear);
    // The second 1 is no change, and the first has no previous value to pair with, so only 1 with
    // 2 and 2 with 3 arrive, as 12 and 23.
    send({1, 1, 2, 3});
    CHECK(me->heard == std::vector{12, 23});
  }
  SUBCASE("until the other speaks or ends") {
    values.Until(Stream<int>(other)).Subscribe(me, hear, ended);
    send({1});
    SUBCASE("speaks") { other.Send(0); }
    SUBCASE("ends") { other.Complete(); }
    send({2});
    CHECK(me->heard == std::vector{1, 100});
  }
  SUBCASE("merge and latest of all") {
    // Merge subscribes first and so speaks before CombineLatest: 1 alone, as the other side has no
    // value yet, then 2 and 1 * 10 + 2 = 12, then 3 and 32.
    Merge(values, Stream<int>(other)).Subscribe(me, hear, ended);
    CombineLatest([](int a, int b) { return a * 10 + b; }, values, Stream<int>(other)).Subscribe(me, hear);
    source.Send(1);
    other.Send(2);
    source.Send(3);
    CHECK(me->heard == std::vector{1, 2, 12, 3, 32});
    // A merged stream ends with the last of its sources, so this adds no 100 yet.
    source.Complete();
    CHECK(me->heard.size() == 5);
    other.Complete();
    CHECK(me->heard.back() == 100);
  }
  SUBCASE("an error inside an operator is the stream's error, and the sender goes on") {
    values.Map([](int v) { return v == 2 ? throw Error("two") : v; }).Subscribe(me, hear, ended);
    // The error at 2 closes the stream for good: the 3 is not heard and ended is not called, yet
    // send runs through its list.
    send({1, 2, 3});
    CHECK(me->heard == std::vector{1});
    CHECK(TakeErrors() == std::vector<std::string>{"two"});
  }
  SUBCASE("shared: one subscription of the source, gone with the last subscriber") {
    int started = 0;
    const auto shared = Stream<int>::Make([&](Receiver<int>& to) {
                          ++started;
                          values.Start(to);
                        }).SharedAndReplayed();
    const auto first = shared.Subscribe(me, hear);
    send({1});
    // Gets the kept 1 while subscribing, without a second start of the source.
    const auto second = shared.Subscribe(me, hear);
    CHECK(me->heard == std::vector{1, 1});
    CHECK(started == 1);
    first->Cut();
    CHECK(source.IsObserved());
    second->Cut();
    CHECK(!source.IsObserved());
  }
  SUBCASE("follow the latest; again until") {
    Subject<Stream<int>> outer;
    outer.Values().Latest().Subscribe(me, hear);
    outer.Send(source);
    send({1});
    // From here the source is no longer followed: its 2 is dropped and the 3 of the newer stream
    // is heard.
    outer.Send(other);
    send({2});
    other.Send(3);
    CHECK(me->heard == std::vector{1, 3});
    me->heard.clear();
    End(*me);
  }
  SUBCASE("gathered per frame, delayed, quiet, once per") {
    values.GatherPerFrame().Subscribe(me, hear);
    send({1, 2});
    CHECK(me->heard.empty());
    Frame();
    CHECK(me->heard == std::vector{-1});
    me->heard.clear();
    values.OncePer(0.5f).Subscribe(me, hear);
    values.AfterQuiet(0.5f).Subscribe(me, [&](int v) { me->Hear(v * 10); });
    values.DelayFrames(1).Subscribe(me, [&](int v) { me->Hear(v * 100); });
    // OncePer passes the 1 at once and holds back the 2, which comes within its half second. The
    // next frame brings 100 and 200 from DelayFrames, and its end the -1 of the gathered signal.
    send({1, 2});
    CHECK(me->heard == std::vector{1});
    Run(0.4f);
    CHECK(me->heard == std::vector{1, 100, 200, -1});
    // Now 0.7 seconds have passed since the values: the quiet one gives 20 for the 2, which had
    // replaced the waiting 1, and OncePer is open again for the 3.
    Run(0.3f);
    send({3});
    CHECK(me->heard == std::vector{1, 100, 200, -1, 20, 3});
    End(*me);  // what still waits would use the locals of this test
  }
}

TEST_CASE_FIXTURE(World, "ticks go on after an error of their receiver") {
  const Ptr<Listener> me = New<Listener>();
  Every(1, 1).Subscribe(me, [&](int tick) {
    me->Hear(tick);
    if (tick == 0) Raise("missed a beat");
  });
  // Ticks fall due at 1 and 2 seconds and carry the numbers 0 and 1. The error at 0 is gathered,
  // and the next wait is set up nevertheless.
  Run(2.5f);
  CHECK(me->heard == std::vector{0, 1});
  CHECK(TakeErrors() == std::vector<std::string>{"missed a beat"});
}

TEST_CASE_FIXTURE(World, "ticks that catch up after a long frame hold up no other wait") {
  const Ptr<Listener> me = New<Listener>();
  Every(1, 1).Subscribe(me, &Listener::Hear);
  After(30).Subscribe(me, &Listener::HearNothing);
  // Both the ticks and the wait of 30 seconds are overdue in this one frame. Only one tick comes
  // before the other wait gets its turn.
  Frame(60);
  CHECK(me->heard == std::vector{0, -1});
}

TEST_CASE_FIXTURE(World, "messages reach those who listen now, by their exact type") {
  const Ptr<Listener> me = New<Listener>();
  Publish(Move{1, 2});
  // Of the two messages published after this, the one with a `to` of 2 fails the filter and the
  // one with 4 passes, hence a single -1.
  Receive<Move>().Filter([](const Move& move) { return move.to > 3; }).Subscribe(me, &Listener::HearNothing);
  Publish(Move{1, 2});
  Publish(Move{1, 4});
  CHECK(me->heard == std::vector{-1});
}
