#pragma once

namespace platform {

// "No network at all" is a switch: on a machine without a network the local services still answer.
bool IsNetworkReachable();
void SetNetworkReachable(bool reachable);

}  // namespace platform
