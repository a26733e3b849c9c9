/*
 * Answers questions about version, identity and store page from the device and the settings, anew
 * at each call.
 */
#include "core/constants/environment.h"

#include <algorithm>
#include <cstdlib>

#include "platform/device/services.h"

namespace Vestra {

using namespace platform;

const std::string& GlobalVars::Version() { return TheDevice().appVersion; }

int GlobalVars::VersionNumber() {
  std::string digits = Version();
  // Parts are not padded: "2.10.5" gives 2105, "2.1.5" gives 215.
  std::erase(digits, '.');
  return std::atoi(digits.c_str());
}

const std::string& Defines::GetUniqueIdentifier() { return TheDevice().uniqueId; }

std::string Defines::GetMacAddress() {
  for (const Device::NetworkInterface& network : TheDevice().NetworkInterfaces()) {
    // en0 ends the search even with an empty address; other interfaces count only with one.
    if (network.description == "en0" || !network.address.empty()) return network.address;
  }
  return {};
}

std::string GameStoreUtils::StoreUrl() { return Settings::Get().StoreDetailsUrl + TheDevice().packageId; }

void GameStoreUtils::MoveToStore() { TheDevice().OpenAddress(StoreUrl()); }

void PlatformURLUtils::MoveToFaceBookSupport() { TheDevice().OpenAddress(Settings::Get().FbSupportUrl); }

}  // namespace Vestra
