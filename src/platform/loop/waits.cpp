#include "platform/loop/waits.h"

#include <algorithm>
#include <vector>

namespace platform {

void Waiter::Leave() {
  if (times_) times_->Leave(*this);
  if (!next_) return;
  next_->previous_ = previous_;
  previous_->next_ = next_;
  next_ = previous_ = nullptr;
}

Row::Row() { head_.next_ = head_.previous_ = &head_; }

Row::~Row() {
  while (head_.next_ != &head_) head_.next_->Leave();
}

void Row::Join(Waiter& waiter) {
  waiter.Leave();
  waiter.turn_ = turn_ + 1;
  waiter.previous_ = head_.previous_;
  waiter.next_ = &head_;
  head_.previous_->next_ = &waiter;
  head_.previous_ = &waiter;
}

void Row::Run() {
  while (head_.next_ != &head_ && head_.next_->turn_ <= turn_) {
    Waiter& waiter = *head_.next_;
    waiter.Leave();
    waiter.OnTurn();
  }
}

// A binary heap in which every waiter knows his place, so that he can leave from the middle.
struct TimeRow::Heap {
  std::vector<Waiter*> waiters;

  static bool IsBefore(const Waiter& a, const Waiter& b) {
    return a.time_ != b.time_ ? a.time_ < b.time_ : a.turn_ < b.turn_;
  }
  void Put(std::size_t place, Waiter& waiter) {
    waiters[place] = &waiter;
    waiter.place_ = place;
  }
  void Rise(std::size_t place) {
    Waiter& waiter = *waiters[place];
    while (place > 0) {
      const std::size_t parent = (place - 1) / 2;
      if (!IsBefore(waiter, *waiters[parent])) break;
      Put(place, *waiters[parent]);
      place = parent;
    }
    Put(place, waiter);
  }
  void Sink(std::size_t place) {
    Waiter& waiter = *waiters[place];
    for (;;) {
      std::size_t child = 2 * place + 1;
      if (child >= waiters.size()) break;
      if (child + 1 < waiters.size() && IsBefore(*waiters[child + 1], *waiters[child])) ++child;
      if (!IsBefore(*waiters[child], waiter)) break;
      Put(place, *waiters[child]);
      place = child;
    }
    Put(place, waiter);
  }
};

TimeRow::TimeRow() : heap_(new Heap) {}

TimeRow::~TimeRow() {
  for (Waiter* waiter : heap_->waiters) waiter->times_ = nullptr;
  delete heap_;
}

void TimeRow::Join(Waiter& waiter, double time) {
  waiter.Leave();
  waiter.times_ = this;
  waiter.time_ = std::max(time, now_);  // else who has fallen behind would hold up all that are due
  waiter.turn_ = ++joined_;
  heap_->waiters.push_back(&waiter);
  heap_->Rise(heap_->waiters.size() - 1);
}

void TimeRow::Leave(Waiter& waiter) {
  const std::size_t place = waiter.place_;
  Waiter& last = *heap_->waiters.back();
  heap_->waiters.pop_back();
  waiter.times_ = nullptr;
  if (&last == &waiter) return;
  heap_->Put(place, last);
  heap_->Rise(place);
  heap_->Sink(last.place_);
}

void TimeRow::Run(double now) {
  now_ = now;
  const long joinedBefore = joined_;
  while (!heap_->waiters.empty()) {
    Waiter& first = *heap_->waiters.front();
    // Whoever waits for no time at all still lets a frame pass when he joined during this run.
    if (first.time_ > now || first.turn_ > joinedBefore) return;
    first.Leave();
    first.OnTurn();
  }
}

}  // namespace platform
