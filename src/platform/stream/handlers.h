#pragma once

#include <concepts>
#include <cstring>
#include <type_traits>
#include <utility>

#include "platform/object/counted.h"

namespace platform {

class HandlerList;

// One who listens. It is tied to the object whose end ends it, and stands in the list of what it listens to.
class HandlerBase : public Tie {
 public:
  ~HandlerBase() override;

 protected:
  void OnCut() override;
  // Whether it calls this member operation (given by its type's tag and its bytes) of this receiver.
  virtual bool Calls(const Counted&, const void* /*type*/, const void* /*member*/) const { return false; }

 private:
  friend class HandlerList;

  static constexpr unsigned never = ~0u;
  bool IsRemoved() const { return removed_ != never; }

  HandlerList* list_ = nullptr;
  HandlerBase* next_ = nullptr;
  HandlerBase* previous_ = nullptr;
  unsigned added_ = 0;  // in changes of its list
  unsigned removed_ = never;
};

// Handlers in the order in which they were added. The list may change while they run.
class HandlerList {
 public:
  HandlerList() = default;
  HandlerList(const HandlerList&) = delete;
  HandlerList& operator=(const HandlerList&) = delete;
  ~HandlerList();

  void Link(HandlerBase& handler, Counted& owner);
  // Takes out the last one that calls this operation of this receiver. A pass that is running still calls it.
  void RemoveMember(const Counted& receiver, const void* type, const void* member);
  void Clear();
  bool IsEmpty() const;

  enum class Newcomers { Wait, Join };

  // Hands those who are to be called now to call, one after the other.
  template <class Kind, Newcomers newcomers = Newcomers::Wait, class F>
  void ForEach(F call) {
    Pass pass(*this);
    const unsigned begun = changes_;
    // A call may even destroy the list: then the handler is still readable, and has no next one.
    for (HandlerBase* handler = first_; handler; handler = handler->next_) {
      if (newcomers == Newcomers::Wait && handler->added_ > begun) return;
      if (!handler->IsCut() && handler->removed_ > begun) call(static_cast<Kind&>(*handler));
    }
  }

 private:
  friend class HandlerBase;

  // While one stands, those who leave keep their places.
  struct Pass {
    explicit Pass(HandlerList& list) : list(&list), outer(std::exchange(list.passes_, this)) {}
    Pass(const Pass&) = delete;
    Pass& operator=(const Pass&) = delete;
    ~Pass() {
      if (!list) return;
      list->passes_ = outer;
      if (list->untidy_ && !outer) list->Tidy();
    }

    HandlerList* list;  // none once it is destroyed
    Pass* outer;
  };

  void Leave(HandlerBase& handler);
  void Unlink(HandlerBase& handler);
  void Tidy();

  HandlerBase* first_ = nullptr;
  HandlerBase* last_ = nullptr;
  Pass* passes_ = nullptr;
  unsigned changes_ = 0;  // tells who was there when a pass began
  bool untidy_ = false;
};

template <class... Arguments>
class Handler : public HandlerBase {
 public:
  virtual void Call(Arguments... arguments) = 0;
};

namespace internal {

template <class T>
inline constexpr char typeTag = 0;

// Calls f with as many of the leading arguments as it takes.
template <class F>
void CallLeading(F& f) {
  f();
}
template <class F, class A>
void CallLeading(F& f, A&& a) {
  if constexpr (std::is_invocable_v<F&, A>) {
    f(std::forward<A>(a));
  } else {
    f();
  }
}
template <class F, class A, class B>
void CallLeading(F& f, A&& a, B&& b) {
  if constexpr (std::is_invocable_v<F&, A, B>) {
    f(std::forward<A>(a), std::forward<B>(b));
  } else {
    CallLeading(f, std::forward<A>(a));
  }
}
template <class F, class A, class B, class C, class... Rest>
void CallLeading(F& f, A&& a, B&& b, C&& c, Rest&&... rest) {
  if constexpr (std::is_invocable_v<F&, A, B, C, Rest...>) {
    f(std::forward<A>(a), std::forward<B>(b), std::forward<C>(c), std::forward<Rest>(rest)...);
  } else if constexpr (sizeof...(Rest) > 0 && std::is_invocable_v<F&, A, B, C>) {
    f(std::forward<A>(a), std::forward<B>(b), std::forward<C>(c));
  } else {
    CallLeading(f, std::forward<A>(a), std::forward<B>(b));
  }
}

template <class T, class Member>
struct MemberCall {
  T* receiver;
  Member member;
  template <class... Arguments>
  auto operator()(Arguments&&... arguments)
      -> decltype((receiver->*member)(std::forward<Arguments>(arguments)...)) {
    return (receiver->*member)(std::forward<Arguments>(arguments)...);
  }
};

template <class F, class... Arguments>
class ClosureHandler final : public Handler<Arguments...> {
 public:
  explicit ClosureHandler(F f) : f_(std::move(f)) {}
  void Call(Arguments... arguments) override { CallLeading(f_, static_cast<Arguments>(arguments)...); }

 private:
  F f_;
};

template <class T, class Member, class... Arguments>
class MemberHandler final : public Handler<Arguments...> {
 public:
  MemberHandler(T* receiver, Member member) : call_{receiver, member} {}
  void Call(Arguments... arguments) override { CallLeading(call_, static_cast<Arguments>(arguments)...); }

 protected:
  bool Calls(const Counted& receiver, const void* type, const void* member) const override {
    return type == &typeTag<Member> && static_cast<const Counted*>(call_.receiver) == &receiver &&
           *static_cast<const Member*>(member) == call_.member;
  }

 private:
  MemberCall<T, Member> call_;
};

// How a value is handed to receivers: small ones as copies, all others by reference.
template <class T>
using Told = std::conditional_t<std::is_scalar_v<T> || std::is_reference_v<T>, T, const T&>;

// Makes the handler for a member operation of the owner, or for a closure.
template <class... Arguments, class Owner, class F>
Ptr<Handler<Arguments...>> MakeHandler(Owner* owner, F f) {
  if constexpr (std::is_member_function_pointer_v<F>) {
    return New<MemberHandler<Owner, F, Arguments...>>(owner, f);
  } else {
    return New<ClosureHandler<F, Arguments...>>(std::move(f));
  }
}

// An owner may be given as this, as a reference, or as a Ptr or Ref.
template <class T>
T* OwnerOf(T* owner) {
  return owner;
}
template <class T>
auto* OwnerOf(T& owner) {
  if constexpr (std::is_base_of_v<Counted, T>) {
    return &owner;
  } else {
    return &*owner;
  }
}

}  // namespace internal

}  // namespace platform
