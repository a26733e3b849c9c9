/*
 * Measures opening a session, a thousand balance changes sent over HTTP, and one change made
 * without a socket. One generated city text feeds the first and the third benchmark. The second
 * builds a client in a scene, points the network settings at a local server and runs the frames
 * itself until the answer is there.
 */
#include <benchmark/benchmark.h>

#include "app/main_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "core/constants/settings.h"
#include "local/testing.h"
#include "platform/data/encoding.h"
#include "platform/data/json_object.h"
#include "platform/device/services.h"
#include "platform/files/cipher.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/frame.h"
#include "platform/scenes/scene.h"

using namespace platform;

namespace {

// The 9000 entities fill rows of 300: entity 601 stands at x 1, y 2. The scene ids are all
// different, while entityId runs from 1000 to 1399 and then repeats.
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
    // Before the body stand 8 characters up to the signature, its 32 hex digits and 12 more up to
    // the payload, 52 together. With the closing brace that makes 53 characters outside the body.
    const std::string body = text.substr(52, text.size() - 53);
    if (text.substr(8, 32) != ToHex(Md5(settings.ProductionAppKey + body)))
      state.SkipWithError("wrong signature");
    benchmark::DoNotOptimize(JsonObject::Parse(body));
  }
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * answer.size()));
  state.counters["bytes"] = static_cast<double>(answer.size());
}
BENCHMARK(OpenSession)->Unit(benchmark::kMillisecond);

// A thousand changes of a balance in batches of nine, over a socket of this machine.
void ThousandRequests(benchmark::State& state) {
  Platform();
  const auto services = New<Services>();
  const auto city = New<Vestra::LocalCity>(InFolder(Folders().data, "bench_city.json"));
  const auto server = New<HttpServer>(New<Vestra::LocalCityServer>(city, Folders().data));
  // Both settings have to name the local server before InitSession below opens the session.
  Ostrel::Network::ServerDescription().HostUrl = server->Address();
  Ostrel::Network::PingServers() = {server->Address()};
  SceneObject& object = SceneObject::Make();
  auto& main = object.Add<Vestra::MainController>();
  main.TimeManager = New<Vestra::TimeManager>(DateTime::Now(), Vestra::ServerSeconds(), false);
  auto& network = object.Add<Ostrel::NetworkController>();
  const auto session = network.InitSession("bench");
  const auto until = [](auto condition) {
    while (!condition()) RunFrame(0.0001f);
  };
  until([&] { return session->Done; });
  for (auto _ : state) {
    int answered = 0;
    for (int i = 0; i < 1000; ++i) network.Request->DoMerge(Ostrel::CheatType::money, 1);
    // The ping is queued behind the thousand changes, so its answer marks the end of the round.
    // The callback writes to a local variable, which still exists then because the wait below
    // doesn't end before the callback has run.
    network.Request->Ping({network, [&] { ++answered; }});
    until([&] {
      network.SendCurrentBatch();
      return answered > 0;
    });
  }
  Scenes::DestroyAll();
  city->Save();
}
BENCHMARK(ThousandRequests)->Unit(benchmark::kMillisecond);

// What a deed costs the frame in a city of 600 buildings: the answer, and the text for the file.
void DeedInLargeCity(benchmark::State& state) {
  Platform();
  const auto city = New<Vestra::LocalCity>(InFolder(Folders().data, "bench_large_city.json"));
  const JsonArray all = JsonObject::Parse(LargeCity())["response"].AsObject()["entities"].AsArray();
  // Entities are only added up to 600, so a city file that already holds that many is left as it
  // is.
  for (std::size_t i = 0; city->List("entities").Size() < 600; ++i) city->List("entities").Add(all[i]);
  Vestra::CityCaller caller(New<Vestra::LocalCityServer>(city, std::string()));
  for (auto _ : state) {
    caller.Ask({{{"method", "Merge"}, {"type", "money"}, {"count", 1}}});
    RunFrame(0.0001f);
    state.PauseTiming();
    city->Save();
    state.ResumeTiming();
  }
}
// Paused time doesn't count towards the time a benchmark has to reach, so the fixed number of runs
// keeps the unclocked saving from stretching it.
BENCHMARK(DeedInLargeCity)->Unit(benchmark::kMillisecond)->Iterations(200);

}  // namespace
