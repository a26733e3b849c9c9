#include "telemetry/ads/ad_placement.h"

#include "telemetry/report.h"

namespace Ostrel {

std::string_view AdUtils::GetPlacementId(AdPlacementType type) {
  const auto* entry = platform::NamesOf<AdPlacementType>().Find(static_cast<std::int64_t>(type));
  if (entry) return entry->InXml();
  Vestra::Report::Error("Unsupported placement type: " + platform::ToText(type));
  return {};
}

}  // namespace Ostrel
