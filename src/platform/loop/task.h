#pragma once

#include <coroutine>
#include <exception>
#include <initializer_list>
#include <optional>
#include <string_view>

#include "platform/loop/waits.h"
#include "platform/stream/stream.h"

// Tasks run at once, inside the call, to their first real wait. Whoever calls one awaits it or says who owns
// it:
//   co_await FadeOut();            its result, or its error, comes back here
//   CloseSoon().OwnedBy(this);     ends when I end
//   Blink().WhileActive(this);     ends also when my object is switched off
// What is still open in a task that ends midway is released, innermost first; nothing else of it runs.
namespace platform {

template <class T = void>
class Task;
class Job;
template <class T = Nothing>
class Completion;

namespace internal {

// What all tasks have in common, beside their own locals.
struct TaskFrame {
  TaskFrame() = default;
  TaskFrame(const TaskFrame&) = delete;
  TaskFrame& operator=(const TaskFrame&) = delete;

  static void* operator new(std::size_t size);
  static void operator delete(void* frame, std::size_t size);

  std::coroutine_handle<> handle;
  TaskFrame* awaiter = nullptr;
  TaskFrame* awaited = nullptr;
  Job* job = nullptr;
  Counted* self = nullptr;
  Ptr<Counted> kept;
  std::exception_ptr error;
  bool done = false;
  bool ended = false;      // it never goes on
  bool discarded = false;  // nobody holds it any more: it is freed after its present step
};

void Resume(TaskFrame& task);
void OnDone(TaskFrame& task) noexcept;
void Await(TaskFrame& awaiter, TaskFrame& awaited);
void Discard(TaskFrame& task) noexcept;
// Ends the task and all that await it, silently.
void EndAll(TaskFrame& task);
Ptr<Job> Own(TaskFrame& task, Counted& owner, Counted* self);

template <class T>
struct TaskResult : TaskFrame {
  template <class U = T>
  void return_value(U&& value) {
    result.emplace(std::forward<U>(value));
  }
  T Take() {
    if (error) std::rethrow_exception(error);
    return std::move(*result);
  }
  std::optional<T> result;
};
template <>
struct TaskResult<void> : TaskFrame {
  void return_void() {}
  void Take() {
    if (error) std::rethrow_exception(error);
  }
};

// Object: the class whose operation this is, or the type of the closure; void for functions.
template <class T, class Object>
struct TaskPromise final : TaskResult<T> {
  TaskPromise() { CheckObject(); }
  template <class First, class... Rest>
  explicit TaskPromise(First& first, Rest&...) {
    CheckObject();
    if constexpr (std::is_same_v<First, Object> && std::is_base_of_v<Counted, First>) {
      this->self = const_cast<std::remove_const_t<First>*>(&first);
      this->kept = *this->self;
    }
  }
  // Asked here and not earlier, since a closure is complete only behind its own body.
  static void CheckObject() {
    if constexpr (!std::is_void_v<Object>) {
      static_assert(
          std::is_base_of_v<Counted, Object> || std::is_empty_v<Object>,
          "a closure that waits has no captures (hand them over as arguments), a task takes values, Ptr or "
          "Ref instead of references, and a member task belongs to a class that is Counted");
    }
  }

  struct LastWait {
    bool await_ready() noexcept { return false; }
    void await_suspend(std::coroutine_handle<TaskPromise> handle) noexcept { OnDone(handle.promise()); }
    void await_resume() noexcept {}
  };

  Task<T> get_return_object() {
    this->handle = std::coroutine_handle<TaskPromise>::from_promise(*this);
    return Task<T>(*this);
  }
  std::suspend_never initial_suspend() noexcept { return {}; }
  LastWait final_suspend() noexcept { return {}; }
  void unhandled_exception() { this->error = std::current_exception(); }
};

template <class T>
inline constexpr bool outlivesTheCall =
    !std::is_reference_v<T> && !std::is_pointer_v<T> && !std::is_same_v<std::decay_t<T>, std::string_view>;
template <class T>
inline constexpr bool outlivesTheCall<std::initializer_list<T>> = false;

template <class... Arguments>
struct TaskArguments {
  using Object = void;
};
template <class First, class... Rest>
struct TaskArguments<First, Rest...> {
  using Object = std::conditional_t<std::is_lvalue_reference_v<First>, std::remove_reference_t<First>, void>;
  static_assert(
      (std::is_lvalue_reference_v<First> || outlivesTheCall<First>) && (outlivesTheCall<Rest> && ...),
      "a task outlives its call: take values, Ptr or Ref instead of references, pointers and views");
};

}  // namespace internal

}  // namespace platform

template <class T, class... Arguments>
struct std::coroutine_traits<platform::Task<T>, Arguments...> {
  using promise_type =
      platform::internal::TaskPromise<T, typename platform::internal::TaskArguments<Arguments...>::Object>;
};

namespace platform {

template <class T>
class [[nodiscard("await the task or say who owns it")]] Task {
 public:
  Task() = default;
  explicit Task(internal::TaskResult<T>& frame) : frame_(&frame) {}
  Task(Task&& other) noexcept : frame_(std::exchange(other.frame_, nullptr)) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(frame_, other.frame_);
    return *this;
  }
  ~Task() {
    if (frame_) internal::Discard(*frame_);
  }

  bool IsDone() const { return !frame_ || frame_->done; }

  template <class Owner>
  Ptr<Job> OwnedBy(Owner&& owner) {
    return internal::Own(*std::exchange(frame_, nullptr), *internal::OwnerOf(owner), nullptr);
  }
  // For components: the task ends also when their object is switched off.
  template <class Component>
  Ptr<Job> WhileActive(Component* component) {
    return internal::Own(*std::exchange(frame_, nullptr), component->TiesWhileActive(), component);
  }

  struct Wait {
    internal::TaskResult<T>& frame;
    bool await_ready() const { return frame.done; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> awaiter) {
      internal::Await(awaiter.promise(), frame);
    }
    T await_resume() { return frame.Take(); }
  };
  Wait operator co_await() const { return Wait{*frame_}; }

 private:
  internal::TaskResult<T>* frame_ = nullptr;
};

// Base of what a task can wait for in a row.
class TaskWaiter : public Waiter {
 public:
  void await_resume() const {}

 protected:
  void OnTurn() override { internal::Resume(*task_); }
  internal::TaskFrame* task_ = nullptr;
};

class [[nodiscard("co_await it")]] RowWait final : public TaskWaiter {
 public:
  explicit RowWait(Row& row) : row_(row) {}
  bool await_ready() const { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) {
    task_ = &handle.promise();
    row_.Join(*this);
  }

 private:
  Row& row_;
};

class [[nodiscard("co_await it")]] TimeWait final : public TaskWaiter {
 public:
  TimeWait(TimeRow& row, double now, float seconds) : row_(row), time_(now + seconds), ready_(seconds <= 0) {}
  bool await_ready() const { return ready_; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) {
    task_ = &handle.promise();
    row_.Join(*this, time_);
  }

 private:
  TimeRow& row_;
  double time_;
  bool ready_;
};

double UnscaledGameTime();

inline RowWait NextFrame() { return RowWait(FrameRow()); }
inline RowWait EndOfFrame() { return RowWait(EndOfFrameRow()); }
inline RowWait NextFixedStep() { return RowWait(FixedStepRow()); }
inline RowWait Row::Next() { return RowWait(*this); }
inline TimeWait Seconds(float seconds) { return TimeWait(GameTimeRow(), GameTime(), seconds); }
inline TimeWait UnscaledSeconds(float seconds) {
  return TimeWait(UnscaledTimeRow(), UnscaledGameTime(), seconds);
}

// co_await Until([&] { return ready_; }): asked at once and then once a frame.
template <class F>
class [[nodiscard("co_await it")]] Until final : public TaskWaiter {
 public:
  explicit Until(F condition) : condition_(std::move(condition)) {}
  bool await_ready() { return condition_(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) {
    task_ = &handle.promise();
    FrameRow().Join(*this);
  }
  void await_resume() {
    if (error_) std::rethrow_exception(error_);
  }

 protected:
  void OnTurn() override {
    try {
      if (!condition_()) return FrameRow().Join(*this);
    } catch (...) {
      error_ = std::current_exception();
    }
    internal::Resume(*task_);
  }

 private:
  F condition_;
  std::exception_ptr error_;
};

inline Task<> Frames(int count) {
  for (int i = 0; i < count; ++i) co_await NextFrame();
}

// A result that a callback sets once, and that any number of tasks await.
template <class T>
class Completion {
  struct State final : Counted {
    std::optional<T> result;
    Row waiting;
  };

 public:
  void Set(T value = {}) {
    if (state_->result) return;
    const Ptr<State> state = state_;
    state->result = std::move(value);
    state->waiting.Pass();
  }
  bool IsSet() const { return state_->result.has_value(); }

  class Wait final : public TaskWaiter {
   public:
    explicit Wait(const Completion& completion) : state_(completion.state_) {}
    bool await_ready() const { return state_->result.has_value(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) {
      task_ = &handle.promise();
      state_->waiting.Join(*this);
    }
    T await_resume() const { return *state_->result; }

   private:
    Ptr<State> state_;
  };
  Wait operator co_await() const { return Wait(*this); }

 private:
  Ptr<State> state_ = New<State>();
};

// A task that somebody owns.
class Job final : public Tie {
 public:
  // Ends it where it stands. Whoever waits for its return waits for good.
  void Stop() { Cut(); }
  bool Running() const { return task_ != nullptr; }

  // co_await job->Returned()
  Completion<> Returned();

 protected:
  void OnCut() override;

 private:
  friend void internal::Resume(internal::TaskFrame&);
  friend Ptr<Job> internal::Own(internal::TaskFrame&, Counted&, Counted*);
  void Finish();

  internal::TaskFrame* task_ = nullptr;
  bool returned_ = false;
  std::optional<Completion<>> return_;  // made for the first who waits for it
};

inline Completion<> Job::Returned() {
  if (!return_) {
    return_.emplace();
    if (returned_) return_->Set();
  }
  return *return_;
}

// co_await NextOf(stream): its next value. A stream that ends without one raises.
template <class T>
class [[nodiscard("co_await it")]] NextValue {
 public:
  explicit NextValue(Stream<T> stream) : stream_(std::move(stream)) {}
  ~NextValue() {
    if (subscription_) subscription_->Cut();
  }
  bool await_ready() {
    listener_ = New<Listener>();
    auto* listener = listener_.Get();
    const auto settle = [listener] {
      if (listener->task) internal::Resume(*listener->task);
    };
    subscription_ = stream_.First().Subscribe(
        listener_, [listener](const T& value) { listener->value = value; },
        [listener, settle] {
          if (!listener->value) {
            listener->error = std::make_exception_ptr(Error("a stream ended without the awaited value"));
          }
          settle();
        },
        [listener, settle](const std::exception_ptr& error) {
          listener->error = error;
          settle();
        });
    return listener_->value || listener_->error;
  }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> handle) {
    listener_->task = &handle.promise();
  }
  T await_resume() {
    if (listener_->error) std::rethrow_exception(listener_->error);
    return std::move(*listener_->value);
  }

 private:
  struct Listener final : Counted {
    std::optional<T> value;
    std::exception_ptr error;
    internal::TaskFrame* task = nullptr;
  };
  Stream<T> stream_;
  Ptr<Listener> listener_;
  Ptr<Tie> subscription_;
};
template <class T>
NextValue<T> NextOf(Stream<T> stream) {
  return NextValue<T>(std::move(stream));
}

// const auto tied = co_await EndWith(x): when x ends, this task and all that await it end silently.
class [[nodiscard("co_await it and keep what it gives")]] EndWith {
  class Ending final : public Tie {
   public:
    explicit Ending(internal::TaskFrame& task) : task_(&task) {}
    void Begin(Counted& owner) { TieTo(owner); }
    void Release() {
      task_ = nullptr;
      Cut();
    }

   protected:
    void OnCut() override {
      if (task_) internal::EndAll(*task_);
    }

   private:
    internal::TaskFrame* task_;
  };

 public:
  class Tied {
   public:
    Tied() = default;
    Tied(Tied&& other) noexcept : ending_(std::move(other.ending_)) {}
    ~Tied() {
      if (ending_) ending_->Release();
    }

   private:
    friend EndWith;
    Ptr<Ending> ending_;
  };

  explicit EndWith(Ptr<Counted> owner) : owner_(std::move(owner)) {}
  bool await_ready() const { return false; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> handle) {
    if (!owner_ || owner_.HasEnded()) {
      internal::EndAll(handle.promise());
      return true;
    }
    tied_.ending_ = New<Ending>(handle.promise());
    tied_.ending_->Begin(*owner_);
    return false;
  }
  Tied await_resume() { return std::move(tied_); }

 private:
  Ptr<Counted> owner_;
  Tied tied_;
};

}  // namespace platform
