/*
 * Checks that a listener may call Verify while it is being told the result of the search before.
 */
#include "platform/net/reachability_verifier.h"

#include "platform/loop/world.h"
#include "platform/net/reachability.h"
#include "platform/scenes/scene_object.h"

namespace platform {

TEST_CASE_FIXTURE(World, "the verifier can be asked again from its own news") {
  using enum ReachabilityStatus;
  SceneObject& object = SceneObject::Make("network");
  ReachabilityVerifier& verifier = object.Add<ReachabilityVerifier>();
  std::vector<ReachabilityStatus> heard;
  verifier.StatusChanged.Add(&verifier, [&](ReachabilityStatus status) {
    heard.push_back(status);
    // The first Offline changes the method and asks again. The second finds KnownText and stops,
    // which makes two rounds of PendingVerification and Offline.
    if (status != Offline || verifier.method == DetectionMethod::KnownText) return;
    verifier.method = DetectionMethod::KnownText;
    verifier.Verify();
  });
  SetNetworkReachable(false);
  verifier.Verify();
  Run(0.1f);
  CHECK(heard == std::vector{PendingVerification, Offline, PendingVerification, Offline});
  SetNetworkReachable(true);
  verifier.Verify();
  // Long enough for the frame that FindOut waits for.
  Run(0.1f);
  CHECK(verifier.Status() == NetVerified);
  object.Destroy();
}

}  // namespace platform
