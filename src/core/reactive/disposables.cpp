/*
 * Holds subscriptions in a list and cuts them singly, all together, or for good.
 */
#include "core/reactive/disposables.h"

#include <algorithm>

namespace Vestra {

using namespace platform;

bool AbstractDisposable::Contains(const Ptr<Tie>& item) const {
  return std::ranges::find(added_, item) != added_.end();
}

void AbstractDisposable::Add(Ptr<Tie> item) {
  if (!item) Raise("nothing can't be disposed of: item");
  if (disposed_) return item->Cut();
  added_.push_back(std::move(item));
}

bool AbstractDisposable::Remove(const Ptr<Tie>& item) {
  const auto found = std::ranges::find(added_, item);
  if (found == added_.end()) return false;
  // This copy keeps the tie alive past the erase, so it is cut when the list no longer holds it.
  const Ptr<Tie> removed = *found;
  added_.erase(found);
  removed->Cut();
  return true;
}

void AbstractDisposable::Clear() {
  // Ending one may add others, which belong to the next use.
  for (const Ptr<Tie>& item : std::exchange(added_, {})) item->Cut();
  // Subscriptions that name this as their owner aren't in added_; this ends them.
  Untie();
}

void AbstractDisposable::Dispose() {
  // Set first, so that whatever is added during Clear() is cut at once.
  disposed_ = true;
  Clear();
}

}  // namespace Vestra
