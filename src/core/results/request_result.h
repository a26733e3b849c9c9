#pragma once

#include "platform/loop/task.h"

namespace Vestra {

// What a flow can wait for, frame by frame: it goes on in the first frame that finds KeepWaiting false, and
// without any wait when it is false already.
class CustomWait : public platform::Counted {
 public:
  virtual bool KeepWaiting() const = 0;

  auto operator co_await() const {
    return platform::Until([wait = platform::Ptr(*this)] { return !wait->KeepWaiting(); });
  }
};

// An answer that comes later: of a server, a window, a purchase, a loaded resource. Any number of flows await
// it, and any number of handlers hear it. Without a type it only says that it is there.
template <class T = platform::Nothing>
class RequestResult : public CustomWait {
 public:
  RequestResult() = default;
  explicit RequestResult(T result) : Result(std::move(result)), Done(true) {}

  T Result{};
  bool Done = false;

  // Add(this, &Window::Close), or a closure, which may leave the value out. An answer that is there already
  // comes at once, and then never again.
  template <class Owner, class F>
  void AddCompleted(Owner&& owner, F handler) {
    if (Done) {
      platform::Event<T> now;
      now.Add(owner, std::move(handler));
      now.Raise(Result);
    } else {
      internalCompleted_.Add(owner, std::move(handler));
    }
  }
  template <class Owner, class F>
  void RemoveCompleted(Owner&& owner, F member) {
    internalCompleted_.Remove(owner, member);
  }

  virtual void OnResult(T success = {}) {
    Result = std::move(success);
    Done = true;
    internalCompleted_.Raise(Result);
  }

  bool KeepWaiting() const override { return !Done; }

  class Wait {
   public:
    explicit Wait(const RequestResult& result) : result_(result), until_(IsDone{result_}) {}
    bool await_ready() { return until_.await_ready(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) {
      until_.await_suspend(handle);
    }
    T await_resume() const { return result_->Result; }

   private:
    struct IsDone {
      platform::Ptr<const RequestResult> result;
      bool operator()() const { return result->Done; }
    };
    platform::Ptr<const RequestResult> result_;
    platform::Until<IsDone> until_;
  };
  // co_await *result gives the value.
  Wait operator co_await() const { return Wait(*this); }

 private:
  platform::Event<T> internalCompleted_;
};

// Waits until none of them keeps waiting.
class WaitAll final : public CustomWait {
 public:
  explicit WaitAll(std::vector<platform::Ptr<CustomWait>> results) : results_(std::move(results)) {}
  bool KeepWaiting() const override;

 private:
  std::vector<platform::Ptr<CustomWait>> results_;
};

// Done after so many answers.
class CountRequestResult : public CustomWait {
 public:
  explicit CountRequestResult(int number) : Number(number) {}

  const int Number;
  int Count = 0;
  bool Done = false;

  virtual void OnResult();
  bool KeepWaiting() const override { return !Done; }
};

// Done at the first positive answer, or after so many negative ones.
class CountFirstRequestResult final : public CountRequestResult {
 public:
  using CountRequestResult::CountRequestResult;

  bool Result = false;

  using CountRequestResult::OnResult;
  virtual void OnResult(bool result);
};

}  // namespace Vestra
