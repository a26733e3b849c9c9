/*
 * Decides when combined waits end: WaitAll asks its results anew each time, and the counters
 * finish through OnResult.
 */
#include "core/results/request_result.h"

#include <algorithm>

namespace Vestra {

bool WaitAll::KeepWaiting() const {
  return std::ranges::any_of(results_, [](const auto& result) { return result->KeepWaiting(); });
}

void CountRequestResult::OnResult() {
  if (++Count == Number) Done = true;
}

void CountFirstRequestResult::OnResult(bool result) {
  // Answers after the end still count, but leave Result alone.
  ++Count;
  if (Done) return;
  Result = result;
  Done = result || Count == Number;
}

}  // namespace Vestra
