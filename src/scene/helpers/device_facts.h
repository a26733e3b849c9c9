#pragma once

namespace Vestra::AppUtils {

// From the system's description of itself: 33 for "Android OS 13 / API-33". Without a number there it raises.
int AndroidSDKVersion();

// The merge game sends no notifications from the device.
constexpr bool IsLocalNotificationEnabled() { return false; }

}  // namespace Vestra::AppUtils
