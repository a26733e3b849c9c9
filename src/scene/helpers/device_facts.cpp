/*
 * Reads the Android API level out of the device's system text.
 */
#include "scene/helpers/device_facts.h"

#include <charconv>

#include "platform/device/services.h"

namespace Vestra {

using namespace platform;

namespace {

int ReadVersion(std::string_view system) {
  const std::size_t dash = system.find('-');
  // At most three characters follow the dash, so "34 (build)" gives "34 " and then 34. Without a
  // dash nothing is left to parse, and it raises.
  std::string_view digits = dash == system.npos ? std::string_view() : system.substr(dash + 1, 3);
  while (digits.starts_with(' ')) digits.remove_prefix(1);
  while (digits.ends_with(' ')) digits.remove_suffix(1);
  int version = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), version);
  if (error != std::errc() || end != digits.data() + digits.size()) {
    Raise("there is no version in \"{}\"", system);
  }
  return version;
}

}  // namespace

int AppUtils::AndroidSDKVersion() {
  // Read once and kept; later changes of the text have no effect.
  static const int version = ReadVersion(TheDevice().system);
  return version;
}

}  // namespace Vestra
