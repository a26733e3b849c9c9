/*
 * Keeps one switch for the whole program, which begins as reachable.
 */
#include "platform/net/reachability.h"

namespace platform {

namespace {
bool isReachable = true;
}

bool IsNetworkReachable() { return isReachable; }
void SetNetworkReachable(bool reachable) { isReachable = reachable; }

}  // namespace platform
