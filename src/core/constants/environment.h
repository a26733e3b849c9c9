#pragma once

#include <string>
#include <string_view>

#include "core/constants/settings.h"

// What the build and the device say about this program.
namespace Vestra {

namespace GlobalVars {
const std::string& Version();     // "2.15.3"
int VersionNumber();              // 2105
inline bool BoardEditor = false;  // while the developers' board editor runs
}  // namespace GlobalVars

namespace Defines {
inline constexpr std::string_view OBSCURED_SAVE_FILE = ".data_cache.bin";
inline constexpr int CHECK_CACHES_INTERVAL_SECONDS = 10;
inline constexpr int CHECK_CHCHES_TIMEOUT_SECONDS = 60;
inline constexpr int ENERGY_MESSAGE_COOL_TIME = 86400;  // seconds
inline constexpr int GUILD_MAKE_PRICE = 50;
inline constexpr int MAX_FREE_LIFE_COUNT = 3;
inline constexpr int GUILD_MINIMUM_JOIN_LEVEL = 6;
inline constexpr int DEFAULT_MAX_GUILD_USER_COUNT = 30;
inline constexpr int NET_TIMEOUT = 15;                   // seconds
inline constexpr std::string_view platform = "android";  // in requests and the paths of content

const std::string& GetUniqueIdentifier();
std::string GetMacAddress();  // empty when there is no network interface
}  // namespace Defines

namespace GameStoreUtils {
std::string StoreUrl();
void MoveToStore();
}  // namespace GameStoreUtils

namespace PlatformURLUtils {
void MoveToFaceBookSupport();
}

namespace BuildKinds {
ENUM(BuildPlatform, Android, iOs, Windows, WebGl);
ENUM(Store, apple, googleplay, amazon);
}  // namespace BuildKinds

namespace BuildConfig {
inline constexpr auto Platform = BuildKinds::BuildPlatform::Android;
inline constexpr auto Store = BuildKinds::Store::googleplay;
namespace Android {
inline constexpr bool NeedObb = false;  // no expansion file
}
}  // namespace BuildConfig

}  // namespace Vestra
