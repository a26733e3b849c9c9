#pragma once

#include "platform/motion/movement.h"
#include "platform/object/math.h"

// Movements that run by themselves: a value goes to its end within some seconds.
//
//   ScaleTo(icon, 1.2f, 0.25f).Eased(Ease::OutBack).OnCompleted(this, &Card::Open);
//   Animate(this, 0.0f, 1.0f, 0.5f, [this](float fill) { ring->SetFill(fill); }).Repeated(kEndless);
//
// Making one changes nothing yet: options and callbacks may follow, also later. At its first step, when its
// delay is over, it reads what it starts from. Then it runs also while its object is switched off, and ends
// silently with it.
namespace platform {

template <class T>
class Task;

inline constexpr int kEndless = -1;

namespace internal {
Ptr<Movement> MakeMoment(Counted& subject);  // for sequences: its start is a moment in them
}

// A handle: many may lead to one movement, and one whose movement is over does nothing any more.
class Tween {
 public:
  Tween() = default;
  explicit Tween(Ptr<internal::Movement> movement) : movement_(std::move(movement)) {}

  Tween Eased(Ease ease, float strength = 0) const;
  Tween Eased(Curve curve) const;
  Tween Delayed(float seconds) const;
  Tween Repeated(int ways, Loop loop = Loop::FromStart) const;  // there and back are two ways
  Tween Late() const;                                           // moves after the late updates
  Tween Unscaled() const;                                       // by real time
  Tween Kept() const;                                           // can run again after its end
  Tween For(const Ref<Counted>& target) const;                  // what StopTweens finds it by
  Tween OwnedBy(const Ref<Counted>& owner) const;               // killed when that has ended

  // One callback of each kind: a new one takes the place of the old. Killed comes once, at every kind of end.
  template <class Owner, class Function>
  Tween OnStarted(Owner&& owner, Function function) const {
    return Set(&Deeds::started, std::forward<Owner>(owner), std::move(function));
  }
  template <class Owner, class Function>
  Tween OnUpdated(Owner&& owner, Function function) const {
    return Set(&Deeds::updated, std::forward<Owner>(owner), std::move(function));
  }
  template <class Owner, class Function>
  Tween OnWayEnded(Owner&& owner, Function function) const {
    return Set(&Deeds::wayEnded, std::forward<Owner>(owner), std::move(function));
  }
  template <class Owner, class Function>
  Tween OnCompleted(Owner&& owner, Function function) const {
    return Set(&Deeds::completed, std::forward<Owner>(owner), std::move(function));
  }
  template <class Owner, class Function>
  Tween OnKilled(Owner&& owner, Function function) const {
    return Set(&Deeds::killed, std::forward<Owner>(owner), std::move(function));
  }

  bool IsActive() const;    // neither at its end nor killed
  bool IsPlaying() const;   // active and not paused
  bool IsComplete() const;  // it reached its end
  float Share() const;      // of its whole time, 0 to 1; of the present way when it is endless

  // co_await tween.Ended(), with platform/loop/task.h: until it is over, whether it came to its end or was
  // killed. To wait for its completion alone: Until([tween] { return tween.IsComplete(); }).
  Task<void> Ended() const;

  void Kill(bool complete = false) const;  // stops where it stands, or at its end
  void Complete() const { Kill(true); }
  void Pause() const;
  void Play() const;
  void Restart() const;  // with its delay; after its end only when it is kept

  const Ptr<internal::Movement>& GetMovement() const { return movement_; }

 protected:
  Ptr<internal::Movement> movement_;

 private:
  using Deeds = internal::Movement::Deeds;

  template <class Owner, class Function>
  Tween Set(internal::Deed Deeds::* which, Owner&& owner, Function function) const {
    if (!movement_ || movement_->IsReleased()) return *this;
    auto* const receiver = internal::OwnerOf(owner);
    movement_->deeds.*which = {receiver, internal::MakeHandler<>(receiver, std::move(function))};
    return *this;
  }
};

// Tweens one after the other and beside each other. It starts by itself, and goes evenly.
class Sequence : public Tween {
 public:
  Sequence();

  Sequence& Append(const Tween& tween);
  Sequence& AppendPause(float seconds);
  Sequence& Insert(float at, const Tween& tween);  // beside what else runs at that time
  template <class Owner, class Function>
  Sequence& AppendCall(Owner&& owner, Function function) {
    return Append(MakeCall(std::forward<Owner>(owner), std::move(function)));
  }
  template <class Owner, class Function>
  Sequence& InsertCall(float at, Owner&& owner, Function function) {
    return Insert(at, MakeCall(std::forward<Owner>(owner), std::move(function)));
  }

 private:
  template <class Owner, class Function>
  static Tween MakeCall(Owner&& owner, Function function) {
    const Tween moment(internal::MakeMoment(*internal::OwnerOf(owner)));
    return moment.OnStarted(std::forward<Owner>(owner), std::move(function));
  }
  internal::SequenceMovement& Parts() const { return static_cast<internal::SequenceMovement&>(*movement_); }
};

// Stops all that was made on this object or given it by For; a sequence as a whole, when one of its parts
// was.
void StopTweens(const Ref<Counted>& target, bool complete = false);
void StopAllTweens();

namespace internal {

void Launch(Movement& movement);  // from now on the frames move it, until it is over

template <class T>
T Between(T from, T to, float share) {
  if constexpr (std::is_integral_v<T>) {
    const double way = static_cast<double>(to) - static_cast<double>(from);
    return from + static_cast<T>(way * share + (way * share < 0 ? -0.5 : 0.5));
  } else {
    return LerpFree(from, to, share);
  }
}

template <class Value, class From, class Write>
class ValueMovement final : public EasedMovement {
 public:
  ValueMovement(From from, Value to, Write write) : source_(from), to_(to), write_(std::move(write)) {}

 private:
  void Begin() override {
    if constexpr (std::is_invocable_v<From&>) {
      from_ = static_cast<Value>(source_());
    } else {
      from_ = static_cast<Value>(source_);
    }
  }
  void Show(float share) override { write_(share == 1 ? to_ : Between(from_, to_, share)); }

  From source_;
  Value from_{}, to_;
  Write write_;
};

}  // namespace internal

// Writes a number, vector or colour at every step. It starts from a value, or from what a function gives when
// the movement begins. It ends with its subject, nearly always this.
template <class From, class Value, class Write>
Tween Animate(const Ref<Counted>& subject, From from, Value to, float seconds, Write write) {
  auto movement = New<internal::ValueMovement<Value, From, Write>>(std::move(from), to, std::move(write));
  movement->options.seconds = seconds;
  movement->options.subject = subject;
  internal::Launch(*movement);
  return Tween(movement);
}

}  // namespace platform
