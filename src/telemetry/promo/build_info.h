#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/results/singletons.h"

namespace Vestra::Builder {

struct BuildInfoData {
  // Lines of "Key: value" after the line "[BuildInfo]". Other keys are left out.
  static BuildInfoData Parse(std::string_view text);

  std::string AppVersion, BuildNumber, BuildDate;
  bool IsRetail = false, IsDevelopment = false;
  std::string CompanyName, ProductName, iPhoneBundleIdentifier;
};

// What the build says about itself, in a text that ships with it.
class BuildInfo final : public Framework::AutoCreateManager<BuildInfo> {
 public:
  static void Describe(platform::Description<BuildInfo>);

  static std::optional<BuildInfoData> Data();  // none when there is no such text
  static std::string BuildNumber();
  static std::string AppVersion();
  static bool HasBuildNumberChanged();           // since the last run
  static inline std::string LastRunBuildNumber;  // empty in the first one

 private:
  void OnWake() override;

  std::optional<BuildInfoData> data_;
};

}  // namespace Vestra::Builder
