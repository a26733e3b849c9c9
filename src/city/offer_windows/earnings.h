#pragma once

#include "city/config/resource.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Ostrel {

// Tells the merge game's analytics of the diamonds and coins among some awards.
inline void LogCurrenciesEarned(const Resources& awards, Vestra::AnalyticsController::JewelEarnedBy diamonds,
                                Vestra::AnalyticsController::CoinEarnedBy coins) {
  using namespace Vestra::AnalyticsController;
  for (const platform::Ptr<Resource>& award : awards) {
    if (award->Type == AwardType::cash) LogEvent_Currency_JewelEarned(award->Count(), true, diamonds);
    if (award->Type == AwardType::money) LogEvent_Currency_CoinEarned(award->Count(), coins, true);
  }
}

}  // namespace Ostrel
