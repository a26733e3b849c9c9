#pragma once

#include "platform/stream/handlers.h"

namespace platform {

// A list of handlers that its owner raises. Handlers added during a raise wait for the next one; those
// removed during it are still called, but never those whose owner has ended. An error of a handler ends the
// raise and reaches the raiser.
template <class... Arguments>
class Event {
 public:
  // Add(this, &Shop::Close), or a closure that may leave out the last arguments. It ends with its owner.
  template <class Owner, class F>
  Ptr<Tie> Add(Owner&& owner, F f) {
    auto* receiver = internal::OwnerOf(owner);
    auto handler = internal::MakeHandler<internal::Told<Arguments>...>(receiver, std::move(f));
    handlers_.Link(*handler, *receiver);
    return handler;
  }

  template <class Owner, class T, class Result, class... Taken>
  void Remove(Owner&& receiver, Result (T::*member)(Taken...)) {
    handlers_.RemoveMember(*internal::OwnerOf(receiver), &internal::typeTag<decltype(member)>, &member);
  }

  void Raise(internal::Told<Arguments>... arguments) {
    handlers_.ForEach<Listener>([&](Listener& listener) { listener.Call(arguments...); });
  }
  void operator()(internal::Told<Arguments>... arguments) { Raise(arguments...); }

  // Like Raise, but an error ends only the handler that raised it, and is logged.
  void RaiseFenced(internal::Told<Arguments>... arguments) {
    handlers_.ForEach<Listener>([&](Listener& listener) { Fence([&] { listener.Call(arguments...); }); });
  }

  void Clear() { handlers_.Clear(); }
  bool IsEmpty() const { return handlers_.IsEmpty(); }

 private:
  using Listener = Handler<internal::Told<Arguments>...>;

  HandlerList handlers_;
};

}  // namespace platform
