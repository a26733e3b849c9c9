/*
 * Drives tweens and sequences by hand, without a running loop, and compares values and callbacks
 * with what the passed time demands. A Thing holds the numbers that are tweened and writes a story
 * of one letter for each callback it hears, so that one string shows both order and count. The
 * Motion fixture steps the time and, after a case, demands that no error is left over. The
 * expected numbers are mostly plain fractions, as the tweens that are compared on their way run
 * linearly.
 */
#include "platform/motion/tween.h"

#include <doctest/doctest.h>

#include <string>

#include "platform/object/errors.h"

using namespace platform;

namespace {

struct Thing : Counted {
  float size = 1;
  float place = 0;
  std::string story;

  void Note(char what) { story += what; }
  // The start is given as a function and not as a number, so it can be read late. For(this) is
  // what lets StopTweens find the tween by the thing.
  Tween Grow(float to, float seconds) {
    return Animate(this, [this] { return size; }, to, seconds, [this](float s) { size = s; }).Eased(Ease::Linear).For(this);
  }
  // The listener may be another thing than the one that the tween changes; the case about ending
  // with its target depends on that.
  Tween Tell(Tween tween) {
    return tween.OnStarted(this, [this] { Note('s'); })
        .OnUpdated(this, [this] { Note('u'); })
        .OnWayEnded(this, [this] { Note('w'); })
        .OnCompleted(this, [this] { Note('c'); })
        .OnKilled(this, [this] { Note('k'); });
  }
};

struct Motion {
  Ptr<Thing> thing = New<Thing>();

  // An error raised in a callback is only collected, so it would pass unseen without this check. A
  // case that raises on purpose has to take its errors before it ends.
  ~Motion() {
    StopAllTweens();
    Run(0);
    CHECK(TakeErrors().empty());
  }
  // The whole time is one single step: Run(5) shows what happens when a tween is overshot by far,
  // not five seconds of frames.
  void Run(float seconds) {
    StepTweens(seconds, seconds);
    StepLateTweens(seconds, seconds);
    Sweep();
  }
};

}  // namespace

TEST_CASE_FIXTURE(Motion, "a tween reads its start when its delay is over") {
  thing->Grow(2, 0.5f);
  // Its start is the 2 that the first tween has reached by then, not the 1 of now. Half of the way
  // from 2 to 1 gives the 1.5 below.
  thing->Grow(1, 0.5f).Delayed(0.5f);
  CHECK(thing->size == 1);
  Run(0.25f);
  CHECK(thing->size == 1.5f);
  Run(0.25f);
  CHECK(thing->size == 2);
  Run(0.25f);
  CHECK(thing->size == 1.5f);
  Run(0.3f);
  CHECK(thing->size == 1);
}

TEST_CASE_FIXTURE(Motion, "callbacks come in their order, each once") {
  const Tween tween = thing->Tell(thing->Grow(2, 1).Repeated(2, Loop::ThereAndBack));
  CHECK(thing->story.empty());
  Run(0.5f);
  // The share counts over both ways: half a second of two.
  CHECK(tween.Share() == 0.25f);
  Run(0.75f);
  // A quarter of the way back from 2 to 1.
  CHECK(thing->size == 1.75f);
  Run(5);
  CHECK(thing->size == 1);
  // By steps this is "su", "wu" and "uwck". A way that ends in the middle is told before the
  // update, the last one after it.
  CHECK(thing->story == "suwuuwck");
  CHECK(tween.IsComplete());
  CHECK_FALSE(tween.IsActive());

  SUBCASE("an old handle does nothing") {
    tween.OnKilled(thing.Get(), [] { FAIL("called"); });
    tween.Restart();
    tween.Kill(true);
    Run(1);
    CHECK(thing->story == "suwuuwck");
  }
}

// Even a step of no time at all is enough for it.
TEST_CASE_FIXTURE(Motion, "one without duration starts and completes in its first step") {
  const Tween tween = thing->Grow(3, 0);
  tween.OnStarted(thing.Get(), [this] { thing->Note('s'); });
  tween.OnCompleted(thing.Get(), [this] { thing->Note('c'); });
  Run(0);
  CHECK(thing->size == 3);
  CHECK(thing->story == "sc");
}

TEST_CASE_FIXTURE(Motion, "killing") {
  SUBCASE("where it stands") {
    const Tween tween = thing->Tell(thing->Grow(3, 1));
    Run(0.5f);
    tween.Kill();
    Run(1);
    CHECK(thing->size == 2);
    // Neither w nor c: a plain kill leaves the way unfinished.
    CHECK(thing->story == "suk");
    CHECK_FALSE(tween.IsComplete());
  }
  SUBCASE("at its end, though it never began") {
    // Jumping to the end skips the delay, yet the listeners hear the full order as if it had run.
    thing->Tell(thing->Grow(3, 1).Delayed(1)).Kill(true);
    CHECK(thing->size == 3);
    CHECK(thing->story == "suwck");
  }
  SUBCASE("from its own callback, also after its last way") {
    int ways = 1;
    SUBCASE("the last") {}
    SUBCASE("not the last") { ways = 3; }
    Tween tween = thing->Tell(thing->Grow(3, 1).Repeated(ways));
    // This replaces the callback that Tell had set, so no w is written. With one way the update
    // comes first and gives "suk"; with three the end of the first way is told before the update,
    // which then never comes.
    tween.OnWayEnded(thing.Get(), [&] { tween.Kill(); });
    Run(1);
    CHECK(thing->story == (ways == 1 ? "suk" : "sk"));
  }
  SUBCASE("an endless one has no end to jump to") {
    const Tween tween = thing->Tell(thing->Grow(3, 1).Repeated(kEndless, Loop::ThereAndBack));
    // Ten ways are over, so the eleventh leads forward again and stands half way between 1 and 3.
    Run(10.5f);
    CHECK(thing->size == 2);
    tween.Kill(true);
    CHECK(thing->size == 2);
    CHECK(thing->story.ends_with("uk"));
  }
  SUBCASE("by what it changes, in a sequence too") {
    const Ptr<Thing> other = New<Thing>();
    thing->Grow(2, 1);
    // The thing's part is only the second one here and has not begun, but stopping the thing's
    // tweens must find it all the same.
    Sequence().Append(other->Grow(5, 1)).Append(thing->Grow(5, 1)).OnCompleted(thing.Get(), [] { FAIL("completed"); });
    other->Grow(3, 1);
    StopTweens(thing);
    Run(0.5f);
    CHECK(thing->size == 1);
    // Half of the way from 1 to 3 by the other's own tween, which the first stop left alone.
    CHECK(other->size == 2);
    StopTweens(other, true);
    CHECK(other->size == 3);
  }
}

TEST_CASE_FIXTURE(Motion, "a tween ends silently with what it changes, and tells others that it is over") {
  const Ptr<Thing> watcher = New<Thing>();
  watcher->Tell(thing->Grow(3, 1));
  thing->Tell(thing->Grow(3, 1));
  Run(0.5f);
  End(*thing);
  Run(0.5f);
  // The second tween reads its start after the first has already moved the size to 2 in the same
  // step, so half of its way to 3 is 2.5.
  CHECK(thing->size == 2.5f);
  CHECK(watcher->story == "suk");
  // Nothing is told to a thing that has ended, so its own story lacks the k that the watcher got.
  CHECK(thing->story == "su");
}

TEST_CASE_FIXTURE(Motion, "an error in a callback kills its tween alone") {
  // Takes the place of the noting callback, hence no u in the story.
  thing->Tell(thing->Grow(3, 1)).OnUpdated(thing.Get(), [] { Raise("no"); });
  const Ptr<Thing> other = New<Thing>();
  other->Grow(3, 1);
  Run(0.5f);
  Run(0.5f);
  CHECK(thing->story == "sk");
  CHECK(other->size == 3);
  // One error from two steps shows that the tween did not run again after the first.
  CHECK(TakeErrors().size() == 1);
}

// The times are: size to 3 from 0 to 1, pause until 2, size back to 1 until 3. The inserted place
// runs from 2 to 4 and makes the sequence longer, so the appended call comes at 4.
TEST_CASE_FIXTURE(Motion, "a sequence") {
  Sequence sequence;
  sequence.Append(thing->Grow(3, 1)).AppendPause(1).Append(thing->Grow(1, 1));
  sequence.Insert(2, Animate(thing, 0.0f, 10.0f, 2, [this](float p) { thing->place = p; }).Eased(Ease::Linear));
  sequence.InsertCall(0, thing.Get(), [this] { thing->Note('0'); });
  sequence.AppendCall(thing.Get(), [this] { thing->Note('4'); });

  SUBCASE("runs one after the other and side by side") {
    Run(1.5f);
    CHECK(thing->size == 3);
    Run(1);
    CHECK(thing->size == 2);
    CHECK(thing->place == 2.5f);
    Run(1.5f);
    CHECK(thing->place == 10);
    CHECK(thing->story == "04");
  }
  SUBCASE("jumps to its end from its first part, doing all on the way") {
    Run(0.5f);
    // Parts that have not begun must still leave their end values, and both calls must come.
    sequence.Kill(true);
    CHECK(thing->size == 1);
    CHECK(thing->place == 10);
    CHECK(thing->story == "04");
  }
  SUBCASE("begins again from where it had begun") {
    sequence.Repeated(kEndless);
    // One step covers the whole first round of four seconds and half a second of the next, so the
    // first call comes twice.
    Run(4.5f);
    CHECK(thing->size == 2);
    CHECK(thing->story == "040");
  }
  SUBCASE("runs back") {
    sequence.Repeated(2, Loop::ThereAndBack);
    // One and a half seconds into the way back is the same as 2.5 on the way there.
    Run(5.5f);
    CHECK(thing->size == 2);
    CHECK(thing->place == 2.5f);
    Run(2.5f);
    CHECK(thing->size == 1);
    CHECK(thing->place == 0);
  }
  SUBCASE("that is kept runs again, with its delay") {
    // Delay and parts take five seconds together. Being kept, it stays usable after its end, where
    // others would be dead handles.
    sequence.Delayed(1).Kept();
    Run(5);
    CHECK_FALSE(sequence.IsPlaying());
    Run(5);
    sequence.Restart();
    // The delay counts again after the restart: one second of waiting, then half of the first
    // part.
    Run(1.5f);
    CHECK(sequence.IsPlaying());
    CHECK(thing->size == 2);
    sequence.Pause();
    Run(1);
    CHECK(thing->size == 2);
    CHECK(thing->story == "040");
  }
  SUBCASE("may have an endless last part") {
    sequence.Append(thing->Grow(2, 1).Repeated(kEndless, Loop::ThereAndBack));
    Run(4.5f);
    CHECK(thing->size == 1.5f);
    // The endless part began at 4, so 5.5 is half of its way back.
    Run(1);
    CHECK(thing->size == 1.5f);
    CHECK(sequence.IsActive());
  }
}
