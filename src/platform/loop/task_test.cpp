/*
 * Checks the life of tasks, largely by what they write into a Diary: when they run, who sees their
 * errors and what is released when they end early. Walker holds small coroutines that wait on the
 * frame, on each other or on another object's end. A typical test starts one with an owner, drives
 * time by Frame or Run and compares the notes; Read also empties the diary, so a later comparison
 * sees what came since. The last tests count in static variables instead.
 */
#include "platform/loop/task.h"

#include <doctest/doctest.h>

#include "platform/loop/world.h"

using namespace platform;

namespace {

struct Diary : Counted {
  std::vector<std::string> notes;
  void Write(std::string note) { notes.push_back(std::move(note)); }
};

struct Walker : Counted {
  explicit Walker(Diary& diary) : diary(diary) {}

  Task<int> Step(int number) {
    // Written when the frame's locals go, whether the task returns or is freed at its wait, so the
    // note tells of both cases.
    const Finally done([this, number] { diary->Write(Format("released {}", number)); });
    if (number % 2) co_await NextFrame();
    diary->Write(Format("step {}", number));
    co_return number;
  }
  Task<> Walk(int steps) {
    int sum = 0;
    for (int i = 0; i < steps; ++i) sum += co_await Step(i);
    diary->Write(Format("sum {}", sum));
  }
  Task<> Fail() {
    co_await NextFrame();
    Raise("stumbled");
  }
  Task<> Catch() {
    try {
      co_await Fail();
    } catch (const Error& error) {
      diary->Write(error.what());
    }
    co_await Fail();
  }
  Task<> LeaveMidway(Ptr<Walker> owner) {
    co_await NextFrame();
    // The end of the owner discards this task in the midst of its own step, so its frame is freed
    // when the step suspends, here at the wait inside Nap.
    End(*owner);
    diary->Write("goes on to the next wait");
    co_await Nap();
    diary->Write("which never comes back");
  }
  Task<> Nap() {
    diary->Write("nap");
    co_await NextFrame();
    diary->Write("woke up");
  }
  Task<> With(Ref<Walker> friendly) {
    const auto tied = co_await EndWith(friendly);
    co_await NextFrame();
    diary->Write("together");
    co_await NextFrame();
    diary->Write("still together");
  }
  Task<> Wrap(Ref<Walker> friendly) {
    co_await With(friendly);
    diary->Write("wrapped");
  }

  Ptr<Diary> diary;
};

struct Walking : World {
  Ptr<Diary> diary = New<Diary>();
  Ptr<Walker> walker = New<Walker>(*diary);
  using Notes = std::vector<std::string>;
  Notes Read() { return std::exchange(diary->notes, {}); }
};

Task<long> CountDown(int count) {
  long sum = 0;
  for (int i = 0; i < count; ++i) {
    sum += co_await [](int i) -> Task<int> { co_return i % 2; }(i);
    // Halfway the loop waits, so the first half runs inside the call and the second half in a
    // resumed step.
    if (i == count / 2) co_await NextFrame();
  }
  co_return sum;
}

}  // namespace

TEST_CASE_FIXTURE(Walking, "a task runs at once to its first real wait") {
  const Ptr<Job> job = walker->Walk(3).OwnedBy(walker);
  CHECK(Read() == Notes{"step 0", "released 0"});
  Frame();
  // Step 1 wakes, step 2 is even and does not wait, and the sum is 0 + 1 + 2.
  CHECK(Read() == Notes{"step 1", "released 1", "step 2", "released 2", "sum 3"});
  CHECK(!job->Running());
}

TEST_CASE_FIXTURE(Walking, "a task ends with its owner, and what was open is released") {
  const Ptr<Job> job = walker->Walk(3).OwnedBy(walker);
  Read();
  SUBCASE("the owner ends") { End(*walker); }
  SUBCASE("it is stopped") { job->Stop(); }
  Frame();
  Frame();
  // Step 1 was at its wait; destroying its frame runs the Finally but not the line that writes the
  // step.
  CHECK(Read() == Notes{"released 1"});
  CHECK(!job->Running());
}

TEST_CASE_FIXTURE(Walking, "an error reaches whoever awaits, or the log") {
  walker->Catch().OwnedBy(walker);
  Run(0.1f);
  CHECK(Read() == Notes{"stumbled"});
  // The first error is caught and written as a note; the second leaves Catch, and the job logs it.
  CHECK(TakeErrors() == Notes{"stumbled"});
}

TEST_CASE_FIXTURE(Walking, "a task that ends its own owner goes on to its next real wait") {
  walker->LeaveMidway(walker).OwnedBy(walker);
  Run(0.1f);
  CHECK(Read() == Notes{"goes on to the next wait", "nap"});
}

TEST_CASE_FIXTURE(Walking, "a task may end with something else, with all that await it") {
  Ptr<Walker> friendly = New<Walker>(*diary);
  const Ptr<Job> job = walker->Wrap(friendly).OwnedBy(walker);
  Frame();
  SUBCASE("it ends too early") {
    End(*friendly);
    Run(0.1f);
    CHECK(Read() == Notes{"together"});
    CHECK(!job->Running());
  }
  SUBCASE("it outlives the task") {
    Run(0.1f);
    CHECK(Read() == Notes{"together", "still together", "wrapped"});
  }
  SUBCASE("it had ended before") {
    End(*friendly);
    Read();
    // With is marked as ended before anybody awaits it. Wrap takes over the mark on awaiting it,
    // and OwnedBy then stops the new job, so nothing is written.
    walker->Wrap(friendly).OwnedBy(walker);
    Run(0.1f);
    CHECK(Read().empty());
  }
}

TEST_CASE_FIXTURE(Walking, "a task that is a field and the one who awaits it end apart") {
  struct Errand : Counted {
    Task<> Go(Ptr<Diary> diary) {
      co_await NextFrame();
      // Clears the only holder of the running task: its frame lives on to the end of this step,
      // while the one who watches waits for good.
      if (givesUp) going = {};
      diary->Write("went");
    }
    Task<> Watch(Ptr<Diary> diary) {
      co_await going;
      diary->Write("saw it");
    }
    Task<> going;
    bool givesUp = false;
  };
  const Ptr<Errand> errand = New<Errand>();
  errand->going = errand->Go(diary);
  const Ptr<Job> watching = errand->Watch(diary).OwnedBy(walker);
  SUBCASE("the awaiter goes first") { watching->Stop(); }
  SUBCASE("the field is cleared in the task's own step") { errand->givesUp = true; }
  Frame();
  CHECK(Read() == Notes{"went"});
  errand->going = {};
}

TEST_CASE_FIXTURE(Walking, "waits") {
  bool open = false;
  static int counted;
  counted = 0;
  struct Waits : Counted {
    explicit Waits(bool& open) : open(open) {}
    Task<> Go(Completion<int> result, Stream<int> numbers) {
      // This wait and the next are over before they begin, so the call itself gets as far as
      // counted = 1.
      co_await Seconds(0);
      co_await Until([] { return true; });
      counted = 1;
      co_await Seconds(0.5f);
      counted = 2;
      co_await Until([this] { return open; });
      counted = 3;
      counted = co_await result;
      counted += co_await NextOf(numbers);
      co_await EndOfFrame();
      counted = 100;
      co_await NextFixedStep();
      counted = 101;
    }
    bool& open;
  };
  Completion<int> result;
  Subject<int> numbers;
  const Ptr<Waits> waits = New<Waits>(open);
  const Ptr<Job> job = waits->Go(result, numbers).OwnedBy(waits);
  CHECK(counted == 1);
  Run(0.4f);
  CHECK(counted == 1);
  Run(0.2f);
  CHECK(counted == 2);
  open = true;
  Frame();
  CHECK(counted == 3);
  // Set and Send resume the task inside the call, so no frame is needed: 10, then 10 + 5.
  result.Set(10);
  CHECK(counted == 10);
  numbers.Send(5);
  CHECK(counted == 15);
  Frame();
  CHECK(counted == 100);
  Run(0.1f);
  CHECK(counted == 101);
  CHECK(!job->Running());
}

TEST_CASE_FIXTURE(Walking, "a million short tasks in a row need no stack") {
  static long sum;
  sum = 0;
  struct Counter : Counted {
    Task<> Go() { sum = co_await CountDown(1'000'000); }
  };
  const Ptr<Counter> counter = New<Counter>();
  counter->Go().OwnedBy(counter);
  Frame();
  CHECK(sum == 500'000);
}

TEST_CASE_FIXTURE(Walking,
                  "a wait of the row that somebody passes by hand; an error in a frame stops nothing else") {
  static int steps;
  steps = 0;
  struct Unit : Counted {
    Row row;
    Task<> Go() {
      for (;;) {
        co_await row.Next();
        ++steps;
      }
    }
  };
  const Ptr<Unit> unit = New<Unit>();
  unit->Go().OwnedBy(unit);
  Run(0.1f);
  CHECK(steps == 0);
  unit->row.Pass();
  unit->row.Pass();
  // The task joins the row again while it is being passed, yet moves on one turn with each Pass.
  CHECK(steps == 2);

  const Ptr<Tie> broken = During(Phase::Update).Add(unit, [] { Raise("broken"); });
  During(Phase::Update).Add(unit, [] { ++steps; });
  Frame();
  CHECK(steps == 3);
  CHECK(TakeErrors() == Notes{"broken"});
  broken->Cut();
}
