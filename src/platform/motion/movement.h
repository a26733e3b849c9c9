#pragma once

#include <vector>

#include "platform/loop/waits.h"
#include "platform/motion/tweens/ease.h"

// What stands behind a Tween: a span of time that tells what lies in it as it passes.
namespace platform {

enum class Loop { FromStart, ThereAndBack };  // each way counts: there and back are two

namespace internal {

// A callback, and the object whose end silences it.
struct Deed {
  Ref<Counted> owner;
  Ptr<Handler<>> handler;
};

class Movement : public Counted {
 public:
  struct Options {
    float seconds = 0;  // one way
    float delay = 0;
    int ways = 1;
    Loop loop = Loop::FromStart;
    Ease ease = kDefaultEase;
    float strength = 0;
    Curve curve;  // in place of the ease, when it has keys
    bool late = false;
    bool unscaled = false;
    bool kept = false;
    Ref<Counted> target;   // what it is stopped by
    Ref<Counted> subject;  // what it changes
    Ref<Counted> owner;
  };
  struct Deeds {
    Deed started, updated, wayEnded, completed, killed;
  };
  Options options;
  Deeds deeds;

  bool IsOver() const { return state_ == State::Completed || state_ == State::Killed; }
  bool IsComplete() const { return state_ == State::Completed; }
  bool IsReleased() const { return isReleased_; }  // over for good
  virtual bool IsAbandoned() const;                // what it changes, or its owner, has ended
  bool IsInSequence() const { return isInSequence_; }
  virtual bool Concerns(const Ref<Counted>& target) const;
  double Length() const;  // with its delay and all ways; infinite for an endless one
  float Share() const;

  void Advance(double seconds) { MoveTo(time_ + seconds); }
  void MoveTo(double time);  // forwards, telling all that lies between
  void ShowAt(double time);  // shows how things stood at an earlier time, and tells nobody
  void Rewind();             // back before its delay
  void Complete();           // an endless one is just killed
  void Kill();
  void JoinSequence() { isInSequence_ = true; }

  Row waiting;  // those who wait for its end
  bool isPaused = false;
  bool isLaunched = false;  // the frames move it

 protected:
  virtual double WayLength() const { return options.seconds; }
  virtual void Begin() = 0;                       // reads where it starts from
  virtual void Go(double time, bool isBack) = 0;  // to this time of a way
  virtual void RewindParts() {}
  virtual void Release();  // tells that it is over, and lets go of everything

 private:
  enum class State { Waiting, Running, Completed, Killed };

  bool IsWayBack(int way) const { return options.loop == Loop::ThereAndBack && way % 2 == 1; }
  double Ways(int count) const { return count == 0 ? 0 : count * WayLength(); }  // also of an endless way
  void Tell(const Deed& deed);
  void Finish();

  State state_ = State::Waiting;
  double time_ = 0;
  int waysDone_ = 0;
  bool hasBegun_ = false;
  bool isCompleting_ = false;
  bool isReleased_ = false;
  bool isInSequence_ = false;
};

// Moves a share of the way that its easing gives.
class EasedMovement : public Movement {
 protected:
  void Go(double time, bool isBack) final;
  virtual void Show(float share) = 0;
};

class SequenceMovement final : public Movement {
 public:
  void Add(double at, const Ptr<Movement>& child);
  double End() const { return end_; }
  void AddPause(double seconds) { end_ += seconds; }
  bool IsAbandoned() const override;
  bool Concerns(const Ref<Counted>& target) const override;

 private:
  struct Child {
    double at;
    Ptr<Movement> movement;
  };

  double WayLength() const override { return end_; }
  void Begin() override {}
  void Go(double time, bool isBack) override;
  void RewindParts() override;
  void Release() override;

  std::vector<Child> children_;  // in order of their time
  double end_ = 0;
};

}  // namespace internal
}  // namespace platform
