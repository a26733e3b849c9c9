#pragma once

#include "backend/api/request.h"
#include "backend/saves/cloud_save.h"

namespace Vestra {

// May this version of the game still play, and with which tables?
class VersionRequest final : public Request<VersionRequest> {
 public:
  static void Describe(platform::Description<VersionRequest>);
  explicit VersionRequest(std::string countryCode)
      : Request(Command("version")), country_code(std::move(countryCode)) {}

  std::string country_code;
};

struct VersionResponse : Recv {
  static void Describe(platform::Description<VersionResponse>);
  INNER_ENUM(VersionCheckResult, None, OfferUpdate, ForceUpdate);

  int specVersion = 0;  // of the tables
  int languageVersion = 0;
  std::optional<ResOptionData> optionData;

  VersionCheckResult GetVersionCheckResult(int currentVersion) const;

 private:
  static int ParseInt(std::string_view version);
};

}  // namespace Vestra
