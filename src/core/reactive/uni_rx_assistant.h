#pragma once

#include "platform/stream/collections.h"
#include "platform/stream/timing.h"

// What the merge game often asks of streams.
namespace Vestra::UniRxAssistant {

inline platform::Stream<bool> WhereTrue(const platform::Stream<bool>& source) {
  return source.Filter([](bool value) { return value; });
}
inline platform::Stream<bool> WhereFalse(const platform::Stream<bool>& source) {
  return source.Filter([](bool value) { return !value; });
}
template <class T>
platform::Stream<T> WhereNotNull(const platform::Stream<T>& source) {
  return source.Present();
}

// Speaks once at the end of each frame in which the collection has changed; notifyCurrent: also in this one.
template <class Collection>
platform::SignalStream ObserveChange(const Collection& collection, bool notifyCurrent = false) {
  const platform::SignalStream changes = collection.Changes().Signal();
  return (notifyCurrent ? changes.StartWith(platform::Nothing()) : changes).GatherPerFrame();
}

}  // namespace Vestra::UniRxAssistant
