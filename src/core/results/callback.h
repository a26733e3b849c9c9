#pragma once

#include "platform/stream/event.h"

namespace Vestra {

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
