#pragma once

#include <cstddef>

#include "platform/object/counted.h"
#include "platform/stream/handlers.h"

namespace platform {

class TimeRow;

// Somebody who waits for a turn. He stands in one row at a time and leaves it when he ends.
class Waiter {
 public:
  Waiter() = default;
  Waiter(const Waiter&) = delete;
  Waiter& operator=(const Waiter&) = delete;

 protected:
  ~Waiter() {
    if (next_ || times_) Leave();
  }
  void Leave();
  virtual void OnTurn() = 0;

 private:
  friend class Row;
  friend class TimeRow;
  Waiter* next_ = nullptr;
  Waiter* previous_ = nullptr;
  long turn_ = 0;
  TimeRow* times_ = nullptr;
  std::size_t place_ = 0;
  double time_ = 0;
};

class RowWait;

// Those who wait for the next pass, in the order in which they came. Who joins during a pass waits for the
// one after.
class Row {
 public:
  Row();
  Row(const Row&) = delete;
  Row& operator=(const Row&) = delete;
  ~Row();

  void Join(Waiter& waiter);
  void Pass() {
    Open();
    Run();
  }
  // The two halves of a pass: who joins after Open waits for the next one.
  void Open() { ++turn_; }
  void Run();

  // co_await row.Next(), with platform/loop/task.h
  RowWait Next();

 private:
  struct Head final : Waiter {
    void OnTurn() override {}
  };
  Head head_;
  long turn_ = 0;
};

// Those who wait for a time, the earliest first; at equal times in the order in which they came.
class TimeRow {
 public:
  TimeRow();
  TimeRow(const TimeRow&) = delete;
  TimeRow& operator=(const TimeRow&) = delete;
  ~TimeRow();

  // A time that has passed counts as the present one.
  void Join(Waiter& waiter, double time);
  void Run(double now);

 private:
  friend class Waiter;
  struct Heap;
  void Leave(Waiter& waiter);
  Heap* heap_;
  long joined_ = 0;
  double now_ = 0;  // of the latest run
};

// The rows of the frame loop.
Row& FrameRow();  // the next frame, after its updates
Row& EndOfFrameRow();
Row& FixedStepRow();
TimeRow& GameTimeRow();
TimeRow& UnscaledTimeRow();

// Deeds for later, tied to an owner like everything that waits.
namespace internal {
template <class F>
class Later final : public Tie, public Waiter {
 public:
  explicit Later(F f) : f_(std::move(f)) {}
  void Bind(Counted& owner) { TieTo(owner); }

 protected:
  void OnCut() override { Waiter::Leave(); }
  void OnTurn() override {
    Cut();
    Fence(f_);
  }

 private:
  F f_;
};

template <class Join, class Owner, class F>
Ptr<Tie> MakeLater(Owner&& owner, F f, Join join) {
  auto later = New<Later<F>>(std::move(f));
  join(*later);
  later->Bind(*OwnerOf(owner));
  return later;
}
}  // namespace internal

template <class Owner, class F>
Ptr<Tie> InNextFrame(Owner&& owner, F f) {
  return internal::MakeLater(owner, std::move(f), [](Waiter& waiter) { FrameRow().Join(waiter); });
}
template <class Owner, class F>
Ptr<Tie> AtEndOfFrame(Owner&& owner, F f) {
  return internal::MakeLater(owner, std::move(f), [](Waiter& waiter) { EndOfFrameRow().Join(waiter); });
}
double GameTime();
template <class Owner, class F>
Ptr<Tie> InSeconds(float seconds, Owner&& owner, F f) {
  return internal::MakeLater(owner, std::move(f),
                             [seconds](Waiter& waiter) { GameTimeRow().Join(waiter, GameTime() + seconds); });
}

}  // namespace platform
