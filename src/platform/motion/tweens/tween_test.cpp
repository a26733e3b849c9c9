/*
 * Runs tweens and sequences over frames of chosen length, then compares the values they write and
 * the letters their callbacks leave in a story. The easing is linear, so the expected values
 * follow by plain arithmetic. Motion gives each run its own Thing, and doctest runs a case from
 * the top for each of its innermost subcases, so none sees what another did.
 */
#include "platform/motion/tweens/tween.h"

#include <doctest/doctest.h>

#include <string>

#include "platform/loop/task.h"
#include "platform/loop/world.h"

using namespace platform;

namespace {

struct Thing : Counted {
  float size = 1;
  float place = 0;
  std::string story;

  void Note(char what) { story += what; }
  // The start is given as a function, so size is read when the movement begins, not here.
  Tween Grow(float to, float seconds) {
    return Animate(
               this, [this] { return size; }, to, seconds, [this](float s) { size = s; })
        .Eased(Ease::Linear)
        .For(this);
  }
  // The callbacks belong to this Thing, even when the tween changes another one.
  Tween Tell(Tween tween) {
    return tween.OnStarted(this, [this] { Note('s'); })
        .OnUpdated(this, [this] { Note('u'); })
        .OnWayEnded(this, [this] { Note('w'); })
        .OnCompleted(this, [this] { Note('c'); })
        .OnKilled(this, [this] { Note('k'); });
  }
};

struct Motion : World {
  Ptr<Thing> thing = New<Thing>();
};

}  // namespace

TEST_CASE_FIXTURE(Motion, "a tween reads its start when its delay is over") {
  thing->Grow(2, 0.5f);
  // Begins at 0.5 seconds, just after the first has written 2 in the same step, and so goes from 2
  // to 1.
  thing->Grow(1, 0.5f).Delayed(0.5f);
  CHECK(thing->size == 1);
  Frame(0.25f);
  CHECK(thing->size == 1.5f);
  Frame(0.25f);
  CHECK(thing->size == 2);
  Frame(0.25f);
  CHECK(thing->size == 1.5f);
  Frame(0.3f);
  CHECK(thing->size == 1);
}

TEST_CASE_FIXTURE(Motion, "callbacks come in their order, each once") {
  const Tween tween = thing->Tell(thing->Grow(2, 1).Repeated(2, Loop::ThereAndBack));
  CHECK(thing->story.empty());
  Frame(0.5f);
  CHECK(tween.Share() == 0.25f);
  Frame(0.75f);
  CHECK(thing->size == 1.75f);
  Frame(5);
  CHECK(thing->size == 1);
  // By frames: su, then wu as the turn is crossed, then uwck. At a turn the way ends before the
  // update, at the last end after it.
  CHECK(thing->story == "suwuuwck");
  CHECK(tween.IsComplete());
  CHECK_FALSE(tween.IsActive());

  SUBCASE("an old handle does nothing") {
    // The tween was not kept, so it is released after its end and takes no more callbacks.
    tween.OnKilled(thing.Get(), [] { FAIL("called"); });
    tween.Restart();
    tween.Kill(true);
    Frame(1);
    CHECK(thing->story == "suwuuwck");
  }
}

TEST_CASE_FIXTURE(Motion, "one without duration starts and completes in its first step") {
  const Tween tween = thing->Grow(3, 0);
  tween.OnStarted(thing.Get(), [this] { thing->Note('s'); });
  tween.OnCompleted(thing.Get(), [this] { thing->Note('c'); });
  Frame(0);
  CHECK(thing->size == 3);
  CHECK(thing->story == "sc");
}

TEST_CASE_FIXTURE(Motion, "killing") {
  SUBCASE("where it stands") {
    const Tween tween = thing->Tell(thing->Grow(3, 1));
    Frame(0.5f);
    tween.Kill();
    Frame(1);
    CHECK(thing->size == 2);
    CHECK(thing->story == "suk");
    CHECK_FALSE(tween.IsComplete());
  }
  SUBCASE("at its end, though it never began") {
    // Completing begins it first, so all five callbacks still come.
    thing->Tell(thing->Grow(3, 1).Delayed(1)).Kill(true);
    CHECK(thing->size == 3);
    CHECK(thing->story == "suwck");
  }
  SUBCASE("from its own callback, also after its last way") {
    int ways = 1;
    SUBCASE("the last") {}
    SUBCASE("not the last") { ways = 3; }
    Tween tween = thing->Tell(thing->Grow(3, 1).Repeated(ways));
    tween.OnWayEnded(thing.Get(), [&] { tween.Kill(); });
    Frame(1);
    // At the end of the last way the update has already come, at the end of an earlier one it has
    // not. In both cases the kill prevents the c.
    CHECK(thing->story == (ways == 1 ? "suk" : "sk"));
  }
  SUBCASE("an endless one has no end to jump to") {
    const Tween tween = thing->Tell(thing->Grow(3, 1).Repeated(kEndless, Loop::ThereAndBack));
    Frame(10.5f);
    // Ten whole ways lead back to 1, and half of the eleventh to 2.
    CHECK(thing->size == 2);
    tween.Kill(true);
    CHECK(thing->size == 2);
    CHECK(thing->story.ends_with("uk"));
  }
  SUBCASE("by what it changes, in a sequence too") {
    const Ptr<Thing> other = New<Thing>();
    thing->Grow(2, 1);
    Sequence().Append(other->Grow(5, 1)).Append(thing->Grow(5, 1)).OnCompleted(thing.Get(), [] {
      FAIL("completed");
    });
    other->Grow(3, 1);
    StopTweens(thing);
    Frame(0.5f);
    // The sequence was stopped as a whole because its second part changes thing. Only the last
    // tween is left, and takes other from 1 halfway to 3.
    CHECK(thing->size == 1);
    CHECK(other->size == 2);
    StopTweens(other, true);
    CHECK(other->size == 3);
  }
}

TEST_CASE_FIXTURE(Motion, "a tween ends silently with what it changes, and tells others that it is over") {
  const Ptr<Thing> watcher = New<Thing>();
  watcher->Tell(thing->Grow(3, 1));
  thing->Tell(thing->Grow(3, 1));
  Frame(0.5f);
  End(*thing);
  Frame(0.5f);
  // The later tween began when the first had already written 2, so halfway to 3 it stands at 2.5.
  CHECK(thing->size == 2.5f);
  // What has ended is the subject, not the owner of these callbacks, so the k still comes.
  CHECK(watcher->story == "suk");
  CHECK(thing->story == "su");
}

TEST_CASE_FIXTURE(Motion, "an error in a callback kills its tween alone") {
  thing->Tell(thing->Grow(3, 1)).OnUpdated(thing.Get(), [] { Raise("no"); });
  const Ptr<Thing> other = New<Thing>();
  other->Grow(3, 1);
  Frame(0.5f);
  Frame(0.5f);
  CHECK(thing->story == "sk");
  CHECK(other->size == 3);
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(Motion, "a sequence") {
  Sequence sequence;
  sequence.Append(thing->Grow(3, 1)).AppendPause(1).Append(thing->Grow(1, 1));
  sequence.Insert(2,
                  Animate(thing, 0.0f, 10.0f, 2, [this](float p) { thing->place = p; }).Eased(Ease::Linear));
  sequence.InsertCall(0, thing.Get(), [this] { thing->Note('0'); });
  // The parts before it take seconds 0 to 1, 2 to 3 and 2 to 4, so this call lands at 4. Appended
  // before the insertion, it would land at 3.
  sequence.AppendCall(thing.Get(), [this] { thing->Note('4'); });

  SUBCASE("runs one after the other and side by side") {
    Frame(1.5f);
    CHECK(thing->size == 3);
    Frame(1);
    CHECK(thing->size == 2);
    CHECK(thing->place == 2.5f);
    Frame(1.5f);
    CHECK(thing->place == 10);
    CHECK(thing->story == "04");
  }
  SUBCASE("jumps to its end from its first part, doing all on the way") {
    Frame(0.5f);
    sequence.Kill(true);
    CHECK(thing->size == 1);
    CHECK(thing->place == 10);
    CHECK(thing->story == "04");
  }
  SUBCASE("begins again from where it had begun") {
    sequence.Repeated(kEndless);
    Frame(4.5f);
    CHECK(thing->size == 2);
    CHECK(thing->story == "040");
  }
  SUBCASE("runs back") {
    sequence.Repeated(2, Loop::ThereAndBack);
    Frame(5.5f);
    // At 5.5 seconds it is 1.5 into the way back, the same place as 2.5 on the way out.
    CHECK(thing->size == 2);
    CHECK(thing->place == 2.5f);
    Frame(2.5f);
    CHECK(thing->size == 1);
    CHECK(thing->place == 0);
  }
  SUBCASE("that is kept runs again, with its delay") {
    sequence.Delayed(1).Kept();
    Frame(5);
    CHECK_FALSE(sequence.IsPlaying());
    Frame(5);
    sequence.Restart();
    // One second goes to the delay again, the rest to half of the first growth.
    Frame(1.5f);
    CHECK(sequence.IsPlaying());
    CHECK(thing->size == 2);
    sequence.Pause();
    Frame(1);
    CHECK(thing->size == 2);
    CHECK(thing->story == "040");
  }
  SUBCASE("may have an endless last part") {
    sequence.Append(thing->Grow(2, 1).Repeated(kEndless, Loop::ThereAndBack));
    Frame(4.5f);
    CHECK(thing->size == 1.5f);
    Frame(1);
    CHECK(thing->size == 1.5f);
    CHECK(sequence.IsActive());
  }
}

TEST_CASE_FIXTURE(Motion, "waiting for a tween") {
  struct Waiter : Counted {
    std::string story;
    Task<> Wait(Tween tween) {
      tween.OnKilled(this, [this] { story += 'k'; });
      co_await tween.Ended();
      story += 'e';
      // The movement is released by now, so this second wait is over at once.
      co_await tween.Ended();
      story += '.';
    }
    Task<> WaitForCompletion(Tween tween) {
      co_await Until([tween] { return tween.IsComplete(); });
      story += 'c';
    }
  };
  const Ptr<Waiter> waiter = New<Waiter>();
  const Tween tween = thing->Grow(2, 1);
  waiter->Wait(tween).OwnedBy(waiter);
  waiter->WaitForCompletion(tween).OwnedBy(waiter);
  Frame(0.5f);
  CHECK(waiter->story.empty());

  SUBCASE("to its end") {
    Frame(0.5f);
    CHECK(waiter->story == "ke.");
    Frame();
    // The condition is seen to hold only in the next frame, while Ended went on in the frame of
    // the end itself.
    CHECK(waiter->story == "ke.c");
  }
  SUBCASE("that is killed") {
    tween.Kill();
    Frame();
    CHECK(waiter->story == "ke.");
  }
  SUBCASE("whose object ends") {
    End(*thing);
    Frame();
    CHECK(waiter->story == "ke.");
  }
  SUBCASE("that is no tween") {
    waiter->Wait(Tween()).OwnedBy(waiter);
    // Without a movement there is nobody to call back and nothing to wait for, so no frame is
    // needed.
    CHECK(waiter->story == "e.");
  }
}
