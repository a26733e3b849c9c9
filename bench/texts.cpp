/*
 * Times single texts as both games ask for them: the city's by key, plain, with a number or with
 * named values, and the merge game's formatted texts and durations.
 */
#include <benchmark/benchmark.h>

#include "city/config/languages/localization.h"
#include "scene/duration_texts.h"
#include "scene/localized_text.h"

using namespace platform;
using namespace Ostrel;

namespace {

void CityText(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Localization::Loc("#MONTH_3"));
}
BENCHMARK(CityText);

void CityTextWithNumber(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Localization::LocEx("#DAYS", 5));
}
BENCHMARK(CityTextWithNumber);

void CityTextWithValues(benchmark::State& state) {
  for (auto _ : state) {
    // Built anew in each round, so the time includes making the values as well as filling them
    // into the text.
    const JsonObject values{{"count", 5}, {"object", "#MONEY"}};
    benchmark::DoNotOptimize(Localization::LocEx("#OBJECT_COUNT", values));
  }
}
BENCHMARK(CityTextWithValues);

void MergeText(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Vestra::AppUtils::I2Format("DurationInfo_Days", 5));
}
BENCHMARK(MergeText);

void MergeDuration(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Vestra::AppUtils::GetDuration_Min(1501));
}
BENCHMARK(MergeDuration);

}  // namespace
