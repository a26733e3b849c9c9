/*
 * Reads the text that describes the build and remembers the build number from one run to the next.
 * BuildInfo::OnWake has BuildInfoData::Parse turn the content into fields, then replaces the
 * number in the preferences with the current one. The static getters go through Data and give
 * empty texts when no build text was read.
 */
#include "telemetry/promo/build_info.h"

#include <algorithm>

#include "core/text/letters.h"
#include "platform/content/content.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/text/texts.h"

namespace Vestra::Builder {

using namespace platform;

DESCRIBE(BuildInfo) { BASE(Component); }

namespace {

bool ReadTruth(std::string_view text) {
  const std::string small = Ostrel::InSmallLetters(text);
  if (small != "true" && small != "false") Raise("\"{}\" is neither true nor false", text);
  return small == "true";
}

std::string_view TakeLine(std::string_view& text) {
  const std::size_t end = std::min(text.find('\n'), text.size());
  const std::string_view line = text.substr(0, end);
  // The last line may lack its "\n": end is then the size, and min keeps the cut within the text.
  // "a\nb" gives "a", then "b", and leaves nothing.
  text.remove_prefix(std::min(end + 1, text.size()));
  return line;
}

}  // namespace

BuildInfoData BuildInfoData::Parse(std::string_view text) {
  static constexpr std::pair<std::string_view, std::string BuildInfoData::*> texts[] = {
      {"AppVersion", &BuildInfoData::AppVersion},
      {"BuildNumber", &BuildInfoData::BuildNumber},
      {"BuildDate", &BuildInfoData::BuildDate},
      {"CompanyName", &BuildInfoData::CompanyName},
      {"ProductName", &BuildInfoData::ProductName},
      {"iPhoneBundleIdentifier", &BuildInfoData::iPhoneBundleIdentifier}};
  static constexpr std::pair<std::string_view, bool BuildInfoData::*> truths[] = {
      {"IsRetail", &BuildInfoData::IsRetail}, {"IsDevelopment", &BuildInfoData::IsDevelopment}};

  if (Trimmed(TakeLine(text)) != "[BuildInfo]") Raise("Not a BuildInfo");
  BuildInfoData data;
  while (!text.empty()) {
    const std::string_view line = TakeLine(text);
    const std::size_t colon = line.find(':');
    if (colon == line.npos) continue;
    // The first colon divides, so a value may hold more of them. The key is not trimmed:
    // "BuildNumber : 41" has a blank at the end of its key and matches nothing. A repeated key
    // overwrites the earlier value.
    const std::string_view key = line.substr(0, colon), value = Trimmed(line.substr(colon + 1));
    for (const auto& [name, member] : texts) {
      if (key == name) data.*member = value;
    }
    for (const auto& [name, member] : truths) {
      if (key == name) data.*member = ReadTruth(value);
    }
  }
  return data;
}

void BuildInfo::OnWake() {
  Framework::AutoCreateManager<BuildInfo>::OnWake();
  const auto text = ReadContent("build_info.txt");
  if (!text) return;
  data_ = BuildInfoData::Parse(*text);
  KeyValueFile& kept = Preferences();
  // Read before the next line overwrites it, as HasBuildNumberChanged compares with the former
  // run. Parse comes earlier still, so a malformed text leaves the kept number alone.
  LastRunBuildNumber = kept.GetText("LastRunBuildNumber");
  kept.Set("LastRunBuildNumber", data_->BuildNumber);
  kept.Flush();
}

std::optional<BuildInfoData> BuildInfo::Data() { return Instance ? Instance->data_ : std::nullopt; }
std::string BuildInfo::BuildNumber() { return Data().value_or(BuildInfoData()).BuildNumber; }
std::string BuildInfo::AppVersion() { return Data().value_or(BuildInfoData()).AppVersion; }
// Also true in the first run if the build has a number, because LastRunBuildNumber is empty then.
bool BuildInfo::HasBuildNumberChanged() { return Data() && BuildNumber() != LastRunBuildNumber; }

}  // namespace Vestra::Builder
