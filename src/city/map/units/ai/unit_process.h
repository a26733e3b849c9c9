#pragma once

#include <coroutine>
#include <exception>
#include <utility>
#include <vector>

#include "platform/object/blocks.h"

namespace Ostrel {

// Something that a unit does, frame by frame:
//
//   co_yield Move(direction);      runs at once, and this one goes on when it has ended
//   co_yield UnitProcess::Wait();  until the unit's next frame
//
// Unlike a task it begins only when it is run, so it can be handed over for later, and those that wait for it
// can be dropped while it goes on.
class [[nodiscard("yield it, or give it to a ProcessStack")]] UnitProcess {
 public:
  struct promise_type;

  UnitProcess() = default;
  UnitProcess(UnitProcess&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  UnitProcess& operator=(UnitProcess other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~UnitProcess() {
    if (handle_) handle_.destroy();
  }

  static UnitProcess Wait() { return {}; }
  explicit operator bool() const { return handle_ != nullptr; }

 private:
  friend class ProcessStack;
  using Handle = std::coroutine_handle<promise_type>;
  explicit UnitProcess(Handle handle) : handle_(handle) {}

  Handle handle_;
};

struct UnitProcess::promise_type {
  static void* operator new(std::size_t size) { return platform::internal::TakeBlock(size); }
  static void operator delete(void* frame, std::size_t size) {
    platform::internal::GiveBackBlock(frame, size);
  }

  UnitProcess get_return_object() { return UnitProcess(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  std::suspend_always yield_value(UnitProcess next) {
    yielded = std::move(next);
    return {};
  }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  UnitProcess yielded;
  std::exception_ptr error;
};

// A process and those that it has yielded. They may call Break and Clear themselves.
class ProcessStack {
 public:
  ProcessStack() = default;
  explicit ProcessStack(UnitProcess first) { Push(std::move(first)); }

  void Push(UnitProcess process) { processes_.push_back(std::move(process)); }
  bool IsEmpty() const { return processes_.empty() || isCleared_; }

  // Until one of them waits. An error ends them all and reaches the caller.
  void Advance();
  // Drops those between the first and the current one, which then returns straight to the first.
  void Break();
  // One that is running comes to its next yield first.
  void Clear();

 private:
  std::vector<UnitProcess> processes_;  // the current one is the last
  bool isRunning_ = false, isCleared_ = false;
};

}  // namespace Ostrel
