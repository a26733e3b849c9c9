#include <benchmark/benchmark.h>

#include "core/constants/settings.h"
#include "platform/data/cipher.h"
#include "platform/data/encoding.h"
#include "platform/data/json_object.h"

using namespace platform;

namespace {

std::string LargeCity() {
  const JsonArray entities;
  for (int i = 0; i < 9000; ++i) {
    entities.Add(JsonObject{{"entityId", 1000 + i % 400},
                            {"sceneId", i},
                            {"x", i % 300},
                            {"y", i / 300},
                            {"dir", "se"},
                            {"location", "def"},
                            {"stored", i % 7 == 0}});
  }
  return JsonObject{{"response", JsonObject{{"sid", "12345678"}, {"entities", entities}}}}.ToJson(
      {.ascii = true});
}

// What the game does with the answer that opens a session: unmask, verify, read.
void OpenSession(benchmark::State& state) {
  const auto& settings = Vestra::Settings::Get();
  const std::string payload = LargeCity();
  const std::string answer = Masked(
      R"({"sig":")" + ToHex(Md5(settings.ProductionAppKey + payload)) + R"(","payload":)" + payload + "}",
      settings.requestMask);
  for (auto _ : state) {
    const std::string text = Masked(answer, settings.requestMask);
    const std::string body = text.substr(52, text.size() - 53);
    if (text.substr(8, 32) != ToHex(Md5(settings.ProductionAppKey + body)))
      state.SkipWithError("wrong signature");
    benchmark::DoNotOptimize(JsonObject::Parse(body));
  }
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * answer.size()));
  state.counters["bytes"] = static_cast<double>(answer.size());
}
BENCHMARK(OpenSession)->Unit(benchmark::kMillisecond);

}  // namespace
