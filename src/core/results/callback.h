#pragma once

#include "platform/stream/event.h"

namespace Vestra {

// Calls a member of the owner, or a closure; both may leave the last arguments out.
template <class Owner, class F, class... Arguments>
void Tell(Owner& owner, F& action, Arguments&&... arguments) {
  if constexpr (std::is_member_function_pointer_v<F>) {
    platform::internal::MemberCall<Owner, F> call{&owner, action};
    platform::internal::CallLeading(call, std::forward<Arguments>(arguments)...);
  } else {
    platform::internal::CallLeading(action, std::forward<Arguments>(arguments)...);
  }
}

// What is to be called with an answer: {this, &Shop::Take}, or {this, closure}, which may leave out the last
// arguments. It falls silent with its owner; an empty one does nothing.
template <class... Arguments>
class Callback {
 public:
  Callback() = default;
  template <class Owner, class F>
  Callback(Owner&& owner, F f) : handlers_(platform::New<Handlers>()) {
    handlers_->event.Add(owner, std::move(f));
  }

  void operator()(platform::internal::Told<Arguments>... arguments) const {
    if (handlers_) handlers_->event.Raise(arguments...);
  }
  explicit operator bool() const { return handlers_ && !handlers_->event.IsEmpty(); }

 private:
  struct Handlers final : platform::Counted {
    platform::Event<Arguments...> event;
  };
  platform::Ptr<Handlers> handlers_;
};

}  // namespace Vestra
