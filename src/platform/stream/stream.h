#pragma once

#include <exception>
#include <optional>
#include <tuple>
#include <vector>

#include "platform/stream/event.h"

namespace platform {

struct Nothing {
  bool operator==(const Nothing&) const = default;
};

// The end of a chain, or a step of one: it is tied to what comes after it, and its sources are tied to it. So
// a chain falls as one.
template <class T>
class Receiver : public Tie {
 public:
  virtual void Next(const T& value) = 0;
  virtual void Complete() { Cut(); }
  virtual void Fail(const std::exception_ptr& error) = 0;

  void Bind(Counted& owner) { TieTo(owner); }

 protected:
  void OnCut() override { Untie(); }
};

template <class T>
class Stream;
template <class T>
class Subject;

namespace internal {

template <class T>
struct PassOn {
  Receiver<T>* to;
  void operator()(const T& value) const {
    if (!to->IsCut()) to->Next(value);
  }
};

template <class T>
struct Source : Counted {
  virtual void Start(Receiver<T>& to) = 0;
};

template <class T, class F>
struct ClosureSource final : Source<T> {
  explicit ClosureSource(F f) : f(std::move(f)) {}
  void Start(Receiver<T>& to) override { f(to); }
  F f;
};

// The receivers of one sender, in the order in which they came.
template <class T>
class Audience {
 public:
  void Join(Receiver<T>& to) { seats_.Link(*New<Seat>(to), to); }
  void Send(Told<T> value) {
    seats_.ForEach<Seat>([&](Seat& seat) { PassOn<T>{&seat.to}(value); });
  }
  // Without an error it is a completion.
  void End(const std::exception_ptr& error) {
    seats_.ForEach<Seat>([&](Seat& seat) { error ? seat.to.Fail(error) : seat.to.Complete(); });
  }
  void Clear() { seats_.Clear(); }
  bool IsEmpty() const { return seats_.IsEmpty(); }

 private:
  struct Seat final : HandlerBase {
    explicit Seat(Receiver<T>& to) : to(to) {}
    Receiver<T>& to;
  };
  HandlerList seats_;
};

// Where a chain ends: the handlers of the one who subscribes.
template <class T, class OnNext, class OnCompleted, class OnFailed>
class LastReceiver final : public Receiver<T> {
 public:
  LastReceiver(OnNext next, OnCompleted completed, OnFailed failed)
      : next_(std::move(next)), completed_(std::move(completed)), failed_(std::move(failed)) {}

  void Next(const T& value) override {
    if (!this->IsCut()) CallLeading(next_, value);
  }
  void Complete() override {
    if (this->IsCut()) return;
    this->Cut();
    if constexpr (!std::is_same_v<OnCompleted, std::nullptr_t>) completed_();
  }
  void Fail(const std::exception_ptr& error) override {
    if (this->IsCut()) return;
    this->Cut();
    if constexpr (std::is_same_v<OnFailed, std::nullptr_t>) {
      LogLostError(error);
    } else {
      CallLeading(failed_, error);
    }
  }

 private:
  OnNext next_;
  [[no_unique_address]] OnCompleted completed_;
  [[no_unique_address]] OnFailed failed_;
};

struct PassCompletion {
  template <class Out>
  void operator()(Receiver<Out>& to) const {
    to.Complete();
  }
};

// A step between two receivers. Errors pass through, and so does completion unless the step has its own.
template <class In, class Out, class OnNext, class OnComplete>
class Step final : public Receiver<In> {
 public:
  Step(Receiver<Out>& to, OnNext next, OnComplete complete)
      : to_(to), next_(std::move(next)), complete_(std::move(complete)) {}
  void Next(const In& value) override {
    if (!this->IsCut()) next_(value, to_);
  }
  void Complete() override {
    if (this->IsCut()) return;
    this->Cut();
    complete_(to_);
  }
  void Fail(const std::exception_ptr& error) override {
    if (this->IsCut()) return;
    this->Cut();
    to_.Fail(error);
  }

 private:
  Receiver<Out>& to_;
  OnNext next_;
  [[no_unique_address]] OnComplete complete_;
};

template <class In, class Out, class OnNext, class OnComplete = PassCompletion>
Receiver<In>& Before(Receiver<Out>& to, OnNext next, OnComplete complete = {}) {
  auto step = New<Step<In, Out, OnNext, OnComplete>>(to, std::move(next), std::move(complete));
  step->Bind(to);
  return *step;
}

// State that the steps of one subscription share.
template <class T>
struct Shared final : Counted {
  template <class... A>
  explicit Shared(A&&... a) : value{std::forward<A>(a)...} {}
  T value;
};

}  // namespace internal

// Values in time, then at most one completion or error. Nothing happens before somebody subscribes, and each
// subscription goes its own way through the chain.
template <class T>
class Stream {
 public:
  using Value = T;

  // start(receiver) connects one receiver: what it subscribes to is tied to that receiver.
  template <class F>
  static Stream Make(F start) {
    return Stream(New<internal::ClosureSource<T, F>>(std::move(start)));
  }
  void Start(Receiver<T>& to) const { source_->Start(to); }

  // Subscribe(this, &Shop::Redraw), or closures for the value, the completion and the error. An error without
  // a handler is logged and ends only this subscription.
  template <class Owner, class F, class Completed = std::nullptr_t, class Failed = std::nullptr_t>
  Ptr<Tie> Subscribe(Owner&& owner, F next, Completed completed = {}, Failed failed = {}) const {
    auto* receiver = internal::OwnerOf(owner);
    if constexpr (std::is_member_function_pointer_v<F>) {
      return Connect(*receiver,
                     internal::MemberCall<std::remove_pointer_t<decltype(receiver)>, F>{receiver, next},
                     std::move(completed), std::move(failed));
    } else {
      return Connect(*receiver, std::move(next), std::move(completed), std::move(failed));
    }
  }

  template <class F>
  Stream Filter(F test) const {
    return Stepped<T>([test](const T& value, Receiver<T>& to) mutable {
      bool passes;
      try {
        passes = test(value);
      } catch (...) {
        return to.Fail(std::current_exception());
      }
      if (passes) to.Next(value);
    });
  }

  template <class F>
  auto Map(F change) const {
    using Out = std::decay_t<std::invoke_result_t<F&, const T&>>;
    return Stepped<Out>([change](const T& value, Receiver<Out>& to) mutable {
      std::optional<Out> changed;
      try {
        changed.emplace(change(value));
      } catch (...) {
        return to.Fail(std::current_exception());
      }
      to.Next(*changed);
    });
  }

  // A deed of its own for every value, before the next step.
  template <class F>
  Stream Also(F deed) const {
    return Stepped<T>([deed](const T& value, Receiver<T>& to) mutable {
      internal::CallLeading(deed, value);
      to.Next(value);
    });
  }

  Stream<Nothing> Signal() const {
    return Stepped<Nothing>([](const T&, Receiver<Nothing>& to) { to.Next({}); });
  }

  // Only values that are there: pointers, references, optionals.
  Stream Present() const {
    return Filter([](const T& value) { return static_cast<bool>(value); });
  }

  Stream OnlyChanges() const {
    return Stream::Make([source = source_](Receiver<T>& to) {
      source->Start(
          internal::Before<T>(to, [last = std::optional<T>()](const T& value, Receiver<T>& to) mutable {
            if (last && *last == value) return;
            last = value;
            to.Next(value);
          }));
    });
  }

  struct Change {
    T previous, current;
  };
  // Pairs of neighbours, from the second value on.
  Stream<Change> WithPrevious() const {
    return Stream<Change>::Make([source = source_](Receiver<Change>& to) {
      source->Start(
          internal::Before<T>(to, [last = std::optional<T>()](const T& value, Receiver<Change>& to) mutable {
            std::optional<T> previous = std::exchange(last, value);
            if (previous) to.Next(Change{std::move(*previous), value});
          }));
    });
  }

  Stream Take(int count) const {
    return Stream::Make([source = source_, count](Receiver<T>& to) {
      if (count <= 0) return to.Complete();
      source->Start(internal::Before<T>(to, [left = count](const T& value, Receiver<T>& to) mutable {
        if (left <= 0) return;
        const bool last = --left == 0;
        to.Next(value);
        if (last) to.Complete();
      }));
    });
  }
  Stream First() const { return Take(1); }
  template <class F>
  Stream First(F test) const {
    return Filter(std::move(test)).Take(1);
  }

  Stream Skip(int count) const {
    return Stream::Make([source = source_, count](Receiver<T>& to) {
      source->Start(internal::Before<T>(to, [left = count](const T& value, Receiver<T>& to) mutable {
        if (left > 0) {
          --left;
        } else {
          to.Next(value);
        }
      }));
    });
  }

  template <class F>
  Stream While(F test) const {
    return Stepped<T>([test](const T& value, Receiver<T>& to) mutable {
      if (test(value)) {
        to.Next(value);
      } else {
        to.Complete();
      }
    });
  }
  template <class F>
  Stream SkipWhile(F test) const {
    return Stream::Make([source = source_, test](Receiver<T>& to) {
      source->Start(internal::Before<T>(to, [test, open = false](const T& value, Receiver<T>& to) mutable {
        open = open || !test(value);
        if (open) to.Next(value);
      }));
    });
  }

  // first() is read at the moment of subscribing.
  template <class F>
    requires std::is_invocable_v<F&>
  Stream StartWith(F first) const {
    return Stream::Make([source = source_, first](Receiver<T>& to) mutable {
      to.Next(first());
      if (!to.IsCut()) source->Start(to);
    });
  }
  Stream StartWith(T first) const {
    return StartWith([first] { return first; });
  }

  // Ends, with completion, when the other speaks or ends. An error of the other is passed on.
  template <class U>
  Stream Until(Stream<U> other) const {
    return Stream::Make([source = source_, other](Receiver<T>& to) {
      other.Start(internal::Before<U>(
          to, [](const U&, Receiver<T>& to) { to.Complete(); }, [](Receiver<T>& to) { to.Complete(); }));
      if (!to.IsCut()) source->Start(to);
    });
  }

  // For streams of streams: follows the newest, drops the one before.
  T Latest() const
    requires requires { typename T::Value; }
  {
    using Inner = typename T::Value;
    return T::Make([source = source_](Receiver<Inner>& to) {
      struct State {
        Ref<Tie> inner;  // kept by what comes after it
        bool ended = false;
      };
      auto state = New<internal::Shared<State>>();
      source->Start(internal::Before<T>(
          to,
          [state](const T& next, Receiver<Inner>& to) {
            if (const Ref<Tie> before = state->value.inner) before->Cut();
            Receiver<Inner>& inner = internal::Before<Inner>(
                to, [](const Inner& value, Receiver<Inner>& to) { to.Next(value); },
                [state](Receiver<Inner>& to) {
                  state->value.inner = nullptr;
                  if (state->value.ended) to.Complete();
                });
            state->value.inner = inner;
            next.Start(inner);
          },
          [state](Receiver<Inner>& to) {
            state->value.ended = true;
            if (!state->value.inner) to.Complete();
          }));
    });
  }

  // When it completes it begins anew, until the other speaks or ends.
  template <class U>
  Stream AgainUntil(Stream<U> other) const;

  // One subscription of the source from the first subscriber to the last. Late ones hear later values only,
  // or, replayed, the last value first.
  Stream Shared() const { return MakeShared(false); }
  Stream SharedAndReplayed() const { return MakeShared(true); }

  // In time; defined in platform/stream/timing.h.
  Stream Delay(float seconds) const;
  Stream DelayFrames(int frames) const;
  // The last value, when none has followed it for so long.
  Stream AfterQuiet(float seconds) const;
  // The first value passes, what follows within so long is dropped.
  Stream OncePer(float seconds) const;
  // All values of a frame go out as one signal at its end.
  Stream<Nothing> GatherPerFrame() const;
  // The latest value once per frame, when there was a new one.
  Stream SamplePerFrame() const;

 private:
  template <class U>
  friend class Stream;
  friend class Subject<T>;

  explicit Stream(Ptr<internal::Source<T>> source) : source_(std::move(source)) {}

  template <class F, class Completed, class Failed>
  Ptr<Tie> Connect(Counted& owner, F next, Completed completed, Failed failed) const {
    auto last = New<internal::LastReceiver<T, F, Completed, Failed>>(std::move(next), std::move(completed),
                                                                     std::move(failed));
    last->Bind(owner);
    if (!last->IsCut()) source_->Start(*last);
    return last;
  }

  template <class Out, class F>
  Stream<Out> Stepped(F next) const {
    return Stream<Out>::Make(
        [source = source_, next](Receiver<Out>& to) { source->Start(internal::Before<T>(to, next)); });
  }

  Stream MakeShared(bool replayed) const;

  Ptr<internal::Source<T>> source_;
};

using SignalStream = Stream<Nothing>;

// What others subscribe to and its owner sends. Nothing is replayed.
template <class T>
class Subject {
 public:
  void Send(const T& value) { state_->audience.Send(value); }
  void Complete() { state_->End(nullptr); }
  void Fail(const std::exception_ptr& error) { state_->End(error); }
  bool IsObserved() const { return !state_->audience.IsEmpty(); }

  Stream<T> Values() const { return Stream<T>(state_); }
  operator Stream<T>() const { return Values(); }

  template <class Owner, class F, class Completed = std::nullptr_t, class Failed = std::nullptr_t>
  Ptr<Tie> Subscribe(Owner&& owner, F next, Completed completed = {}, Failed failed = {}) const {
    return Values().Subscribe(owner, std::move(next), std::move(completed), std::move(failed));
  }

 private:
  struct State final : internal::Source<T> {
    void Start(Receiver<T>& to) override {
      if (!ended) return audience.Join(to);
      error ? to.Fail(error) : to.Complete();
    }
    void End(const std::exception_ptr& why) {
      if (std::exchange(ended, true)) return;
      error = why;
      audience.End(why);
      audience.Clear();
    }

    internal::Audience<T> audience;
    std::exception_ptr error;
    bool ended = false;
  };
  Ptr<State> state_ = New<State>();
};

namespace internal {

// The one subscription that all subscribers of a shared stream have in common.
template <class T>
struct Crowd final : Counted {
  Audience<T> audience;
  std::optional<T> last;
  Ptr<Tie> source;
  int size = 0;

  struct Member final : Tie {
    Member(Crowd& crowd, Counted& owner) : crowd(crowd) {
      ++crowd.size;
      TieTo(owner);
    }
    void OnCut() override {
      if (--crowd->size > 0) return;
      crowd->last.reset();
      if (const Ptr<Tie> source = std::exchange(crowd->source, nullptr)) source->Cut();
    }
    Ptr<Crowd> crowd;
  };

  void End(const std::exception_ptr& error) {
    source = nullptr;
    audience.End(error);
  }
};

}  // namespace internal

template <class T>
Stream<T> Stream<T>::MakeShared(bool replayed) const {
  return Make([source = *this, replayed, crowd = New<internal::Crowd<T>>()](Receiver<T>& to) {
    if (replayed && crowd->last) to.Next(T(*crowd->last));
    if (to.IsCut()) return;
    crowd->audience.Join(to);
    New<typename internal::Crowd<T>::Member>(*crowd, to);
    if (crowd->size != 1) return;
    auto* all = crowd.Get();
    Ptr<Tie> connection = source.Subscribe(
        crowd,
        [all, replayed](const T& value) {
          if (replayed) all->last = value;
          all->audience.Send(value);
        },
        [all] { all->End(nullptr); }, [all](const std::exception_ptr& error) { all->End(error); });
    if (connection->IsCut()) return;
    if (crowd->size > 0) {
      crowd->source = connection;
    } else {
      connection->Cut();  // the first value sent everybody away
    }
  });
}

template <class T>
template <class U>
Stream<T> Stream<T>::AgainUntil(Stream<U> other) const {
  struct Round final : Counted {
    Round(Stream source, Receiver<T>& to) : source(source), to(to) {}
    void Begin() {
      // A source that ends within the call that starts it must not nest.
      if (std::exchange(beginning, true)) {
        again = true;
        return;
      }
      do {
        again = false;
        auto* round = this;
        source.Start(internal::Before<T>(
            to, [](const T& value, Receiver<T>& to) { to.Next(value); },
            [round](Receiver<T>&) { round->Begin(); }));
      } while (again && !to.IsCut());
      beginning = false;
    }
    Stream source;
    Receiver<T>& to;
    bool beginning = false, again = false;
  };
  return Make([source = *this](Receiver<T>& to) {
           const Ptr<Round> round = New<Round>(source, to);
           KeepWith(to, round);
           round->Begin();
         })
      .Until(other);
}

// An event as a stream: each subscription adds its own handler.
inline SignalStream ValuesOf(Event<>& event, Counted& owner) {
  return SignalStream::Make([event = &event, owner = Ref(owner)](Receiver<Nothing>& to) {
    if (!owner) return to.Complete();
    event->Add(to, [to = &to] { to->Next({}); });
  });
}
template <class T>
Stream<T> ValuesOf(Event<T>& event, Counted& owner) {
  return Stream<T>::Make([event = &event, owner = Ref(owner)](Receiver<T>& to) {
    if (!owner) return to.Complete();
    event->Add(to, internal::PassOn<T>{&to});
  });
}

template <class T>
Stream<T> Constant(std::vector<T> values) {
  return Stream<T>::Make([values = std::move(values)](Receiver<T>& to) {
    for (const T& value : values) {
      if (to.IsCut()) return;
      to.Next(value);
    }
    to.Complete();
  });
}
template <class T>
Stream<T> Constant(T value) {
  return Constant(std::vector<T>{std::move(value)});
}
template <class T = Nothing>
Stream<T> Empty() {
  return Stream<T>::Make([](Receiver<T>& to) { to.Complete(); });
}
template <class T = Nothing>
Stream<T> Silent() {
  return Stream<T>::Make([](Receiver<T>&) {});
}
template <class T = Nothing>
Stream<T> Failed(std::exception_ptr error) {
  return Stream<T>::Make([error](Receiver<T>& to) { to.Fail(error); });
}

// All sources at once, subscribed in the given order. It completes with the last of them.
template <class T>
Stream<T> Merge(std::vector<Stream<T>> sources) {
  return Stream<T>::Make([sources = std::move(sources)](Receiver<T>& to) {
    auto left = New<internal::Shared<int>>(static_cast<int>(sources.size()));
    if (sources.empty()) return to.Complete();
    for (const Stream<T>& source : sources) {
      if (to.IsCut()) return;
      source.Start(internal::Before<T>(
          to, [](const T& value, Receiver<T>& to) { to.Next(value); },
          [left](Receiver<T>& to) {
            if (--left->value == 0) to.Complete();
          }));
    }
  });
}
template <class T, class... More>
Stream<T> Merge(Stream<T> first, More... more) {
  return Merge(std::vector<Stream<T>>{std::move(first), Stream<T>(std::move(more))...});
}

// The latest values of all sources: speaks when each has spoken once, then at every value of any.
template <class T>
Stream<std::vector<T>> LatestOfAll(std::vector<Stream<T>> sources) {
  return Stream<std::vector<T>>::Make([sources = std::move(sources)](Receiver<std::vector<T>>& to) {
    struct State {
      std::vector<std::optional<T>> latest;
      std::size_t spoken = 0, ended = 0;
    };
    auto state = New<internal::Shared<State>>();
    state->value.latest.resize(sources.size());
    if (sources.empty()) return to.Complete();
    for (std::size_t i = 0; i < sources.size() && !to.IsCut(); ++i) {
      sources[i].Start(internal::Before<T>(
          to,
          [state, i](const T& value, Receiver<std::vector<T>>& to) {
            auto& [latest, spoken, ended] = state->value;
            if (!latest[i]) ++spoken;
            latest[i] = value;
            if (spoken < latest.size()) return;
            std::vector<T> values;
            for (const auto& one : latest) values.push_back(*one);
            to.Next(values);
          },
          [state](Receiver<std::vector<T>>& to) {
            if (++state->value.ended == state->value.latest.size()) to.Complete();
          }));
    }
  });
}

// The same for sources of different types: combine(a, b, ...) makes the value.
template <class F, class... T>
auto CombineLatest(F combine, Stream<T>... sources) {
  using Out = std::decay_t<std::invoke_result_t<F&, const T&...>>;
  return Stream<Out>::Make([combine, ... sources = sources](Receiver<Out>& to) {
    struct State final : Counted {
      explicit State(F combine) : combine(combine) {}
      F combine;
      std::tuple<std::optional<T>...> latest;
      std::size_t ended = 0;
    };
    auto state = New<State>(combine);
    [&]<std::size_t... I>(std::index_sequence<I...>) {
      const auto join = [&]<std::size_t At>(const auto& source, std::integral_constant<std::size_t, At>) {
        if (to.IsCut()) return;
        using In = typename std::decay_t<decltype(source)>::Value;
        source.Start(internal::Before<In>(
            to,
            [state](const In& value, Receiver<Out>& to) {
              std::get<At>(state->latest) = value;
              if ((std::get<I>(state->latest) && ...))
                to.Next(state->combine(*std::get<I>(state->latest)...));
            },
            [state](Receiver<Out>& to) {
              if (++state->ended == sizeof...(T)) to.Complete();
            }));
      };
      (join(sources, std::integral_constant<std::size_t, I>()), ...);
    }(std::index_sequence_for<T...>());
  });
}

}  // namespace platform
