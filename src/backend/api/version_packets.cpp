/*
 * Describes the version packets and compares the game's version with the server's two limits,
 * which arrive as texts.
 */
#include "backend/api/version_packets.h"

#include <charconv>

namespace Vestra {

DESCRIBE(VersionRequest) {
  FIELDS(country_code);
  DescribeSender(described);
}
DESCRIBE(VersionResponse) {
  BASE(Recv);
  FIELDS(specVersion, languageVersion, optionData);
}

// A server that names no versions asks for none.
VersionResponse::VersionCheckResult VersionResponse::GetVersionCheckResult(int currentVersion) const {
  const ResOptionData options = optionData.value_or(ResOptionData());
  // The lower limit goes first. With limits 120 and 121, version 119 must update, 120 may, and 121
  // needs nothing.
  if (currentVersion < ParseInt(options.VersionAosMin)) return VersionCheckResult::ForceUpdate;
  if (currentVersion < ParseInt(options.VersionAosMax)) return VersionCheckResult::OfferUpdate;
  return VersionCheckResult::None;
}

int VersionResponse::ParseInt(std::string_view version) {
  int number = 0;
  const char* const end = version.data() + version.size();
  const auto read = std::from_chars(version.data(), end, number);
  // The whole text must be a number: "120" gives 120, but "120a" and "" give 0, which forces
  // nobody.
  return read.ec == std::errc() && read.ptr == end ? number : 0;
}

}  // namespace Vestra
