/*
 * Measures the calls that report a sale, spent coins and a city promotion to the analytics. Each
 * benchmark keeps a Told for its whole run, which supplies the services and a loaded save and
 * switches the logging on; the loop holds nothing but the call.
 */
#include <benchmark/benchmark.h>

#include "platform/device/services.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/board_events.h"
#include "telemetry/analytics/events/currency_events.h"
#include "telemetry/city/analytics.h"

// What it costs to tell of something at the place where it happens.
namespace {

using namespace platform;
using namespace Vestra;

// The flags are static and shared with the rest of the program, so they're switched off again at
// the end. The members are made before the constructor's body runs, the services first and then
// the save, and they end in the opposite order.
struct Told {
  Told() {
    save->Init();
    AnalyticsController::_canLogUserData = true;
    Ostrel::Analytics::DeveloperOption = true;
  }
  ~Told() { AnalyticsController::_canLogUserData = Ostrel::Analytics::DeveloperOption = false; }
  Ptr<Services> services = New<Services>();
  Ptr<UserData> save = UserProfileSaveController::Load("{}");
};

void ItemSold(benchmark::State& state) {
  const Told told;
  for (auto _ : state) AnalyticsController::LogEvent_MissionGame_Sale("Gold_01");
}
BENCHMARK(ItemSold);

void CoinsSpent(benchmark::State& state) {
  const Told told;
  for (auto _ : state) {
    AnalyticsController::LogEvent_Currency_CoinSpent(30, AnalyticsController::CoinSpent::Inventory,
                                                     "Gold_01");
  }
}
BENCHMARK(CoinsSpent);

void CityPromotion(benchmark::State& state) {
  const Told told;
  for (auto _ : state) Ostrel::Analytics::Instance->TrackShowPromotiom(7);
}
BENCHMARK(CityPromotion);

}  // namespace
