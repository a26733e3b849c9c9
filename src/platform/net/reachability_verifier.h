#pragma once

#include "platform/loop/task.h"
#include "platform/object/enum.h"
#include "platform/scenes/component.h"

namespace platform {

ENUM(ReachabilityStatus, Offline, PendingVerification, Error, Mismatch, NetVerified);
// Ways to tell the open network from one that answers everything itself.
ENUM(DetectionMethod, DeviceDefault, KnownText, KnownAddress);

// Finds out whether the network that is there leads anywhere.
class ReachabilityVerifier final : public Component {
 public:
  static void Describe(Description<ReachabilityVerifier>);

  DetectionMethod method = DetectionMethod::DeviceDefault;
  ReachabilityStatus Status() const { return status_; }
  Event<ReachabilityStatus> StatusChanged;

  void Verify();  // begins anew, with the present method

 private:
  Task<> FindOut();
  void SetStatus(ReachabilityStatus status);

  ReachabilityStatus status_ = ReachabilityStatus::Offline;
  Ptr<Job> search_;
};

}  // namespace platform
