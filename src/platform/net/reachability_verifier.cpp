/*
 * Reads the reachability switch one frame after Verify and tells listeners each change of status.
 */
#include "platform/net/reachability_verifier.h"

#include "platform/net/reachability.h"
#include "platform/object/described.h"

namespace platform {

DESCRIBE(ReachabilityVerifier) {
  BASE(Component);
  FIELDS(method);
  OPERATIONS(Verify);
}

void ReachabilityVerifier::Verify() {
  // An earlier search may still wait for its frame; stopped, it cannot report after the new one.
  if (search_) search_->Stop();
  search_ = FindOut().OwnedBy(this);
}

Task<> ReachabilityVerifier::FindOut() {
  SetStatus(ReachabilityStatus::PendingVerification);
  co_await NextFrame();
  SetStatus(IsNetworkReachable() ? ReachabilityStatus::NetVerified : ReachabilityStatus::Offline);
}

void ReachabilityVerifier::SetStatus(ReachabilityStatus status) {
  // The new status is stored before listeners hear of it, so they may call Verify from here.
  if (std::exchange(status_, status) != status) StatusChanged(status);
}

}  // namespace platform
