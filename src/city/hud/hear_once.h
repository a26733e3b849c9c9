#pragma once

#include "platform/stream/event.h"

namespace Ostrel {

// Calls the handler at the next raise only. It falls silent with its owner.
template <class... Arguments, class F>
void HearOnce(platform::Event<Arguments...>& event, platform::Counted& owner, F handler) {
  struct Hearing final : platform::Counted {
    platform::Ref<platform::Tie> tie;
  };
  const auto hearing = platform::New<Hearing>();
  hearing->tie =
      event.Add(owner, [hearing, handler](platform::internal::Told<Arguments>... arguments) mutable {
        hearing->tie->Cut();
        platform::internal::CallLeading(handler, arguments...);
      });
}

}  // namespace Ostrel
