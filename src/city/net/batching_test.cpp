/*
 * Plays a city and checks when waiting requests leave, how many go in one message and who hears of
 * the result. Batching counts answered pings in answered and writes results into heard, while told
 * holds what the game was told of the connection. The waits are chosen around the 1.5 and 5
 * seconds in batching.h, so a change there moves the numbers here. The last test goes through a
 * real socket instead.
 */
#include "city/net/batching.h"

#include "city/net/testing.h"
#include "platform/loop/frame.h"
#include "platform/net/reachability_verifier.h"
#include "platform/net/wire/network_thread.h"

namespace Ostrel {

using namespace platform;
using NetworkRequests::Reading;

namespace {

constexpr auto ping = NetworkRequetsSimple::Ping;

struct Batching : PlayedCity {
  Batching() { Begin(); }

  void Add(int count = 1) {
    for (int i = 0; i < count; ++i) network->Request->Ping({network, [this] { ++answered; }});
  }
  // Hears its results as a feature would, and may fail to read its answer.
  void AddHearing(std::string name, bool reads) {
    const auto request = Reading(ping, {}, [reads](const JsonObject& answer) {
      // Asking for a key that is not there raises, so the reading fails.
      if (!reads) answer["nothing"];
    });
    request->Observe().Subscribe(network, [this, name](const NetResponse& result) {
      heard += name + (result.Error ? " failed;" : " answered;");
    });
    network->SendRequest(request);
  }

  int answered = 0;
  std::string heard;
};

}  // namespace

TEST_CASE_FIXTURE(Batching, "requests leave together after a quiet moment, nine at a time") {
  Add(12);
  Run(1.4f);
  CHECK(answered == 0);
  Run(0.15f);
  // 1.4 + 0.15 = 1.55 seconds is past the 1.5 of quiet. Nine of the twelve leave, and the other
  // three follow within the next 0.1.
  CHECK(answered == 9);
  Run(0.1f);
  CHECK(answered == 12);

  // A steady stream has no quiet moment.
  for (int i = 0; i < 5; ++i) {
    Add();
    Run(1.2f);
  }
  // Added at 0, 1.2, 2.4, 3.6 and 4.8 seconds, they still wait at 6.0, although the oldest is past
  // its 5: the quiet after the last one ends at 6.3. The sixth request sends them all, 12 + 6 =
  // 18.
  CHECK(answered == 12);
  Add();
  Run(0.1f);
  CHECK(answered == 18);
}

TEST_CASE_FIXTURE(Batching, "an urgent request takes the waiting ones along") {
  Add(3);
  network->Request->GetProtectEnergyInfo({network, [this] { ++answered; }});
  Run(0.1f);
  CHECK(answered == 4);
  Add();
  network->SendRequest(New<Request>(ping), false);  // alone, behind the batch
  Add();
  Application::Pause(true);  // the program may never come back
  Application::Pause(false);
  Run(0.2f);
  // The lone request has no callback that counts, so 4 + 2 = 6. Without the pause the two would
  // wait 1.5 seconds, and only 0.2 pass.
  CHECK(answered == 6);
}

TEST_CASE_FIXTURE(Batching, "every request of a batch hears exactly one result") {
  AddHearing("first", true);
  AddHearing("second", false);
  AddHearing("third", true);
  SUBCASE("one stumbles over its answer, and play goes on") {
    Run(2);
    CHECK(heard == "first answered;second failed;third answered;");
    CHECK(TakeErrors().size() == 1);
    AddHearing("next", true);
    Run(2);
    CHECK(heard.ends_with("next answered;"));
    CHECK(told.empty());
  }
  SUBCASE("one who listens stumbles, and the others hear of the answer") {
    std::string called;
    const auto request =
        New<Request>(ping, JsonObject(),
                     Vestra::Callback<NetResponse>(network, [&](const NetResponse&) { called += "1"; }));
    request->Observe().Subscribe(network, [] { Raise("a slip"); });
    network->SendRequest(request);
    Run(2);
    CHECK(called == "1");
    CHECK(told.empty());
    TakeErrors();
  }
  SUBCASE("the server refuses them all") {
    server->Plan(Vestra::LocalCityServer::Mishap::Refusal, 0, 1);
    Run(2);
    CHECK(heard == "first failed;second failed;third failed;");
    CHECK(told == "ErrorSession;");
  }
}

TEST_CASE("an answer that does not fit the batch fails all of it") {
  int failed = 0;
  World world;
  const auto batch = New<BatchRequest>(std::vector{New<Request>(ping), New<Request>(ping)});
  for (const Ptr<Request>& request : batch->Requests())
    request->Observe().Subscribe(batch, [&](const NetResponse& result) { failed += result.Error ? 1 : 0; });
  for (const char* answer : {"{}", R"({"batchResponse":null})", R"({"batchResponse":[{}]})"})
    CHECK(batch->OnResponse(JsonObject::Parse(answer))->Status() == NetStatus::OtherServerError);
  // Three bad answers, but each of the two requests hears of one failure alone.
  CHECK(failed == 2);
}

TEST_CASE_FIXTURE(Batching, "a request whose sender has gone harms nobody") {
  {
    SceneObject& window = SceneObject::Make();
    Component& sender = window.Add<ReachabilityVerifier>();
    // The window goes while both requests still wait; the callback raises if it is called all the
    // same.
    network->Request->Ping({sender, [] { Raise("the window is closed"); }});
    Add();
    window.DestroyNow();
  }
  Run(2);
  CHECK(answered == 1);
  CHECK(told.empty());
}

TEST_CASE_FIXTURE(PlayedCity, "a thousand requests pass over a real connection") {
  const auto socket = New<HttpServer>(server);
  const std::string usual = std::exchange(Network::ServerDescription().HostUrl, socket->Address());
  // Both are shared by the whole program, hence the restoring below. The ping list is swapped too,
  // because the ping that wins writes its address into HostUrl.
  const auto usualPings = std::exchange(Network::PingServers(), {socket->Address()});
  const Finally back([&] {
    Network::ServerDescription().HostUrl = usual;
    Network::PingServers() = usualPings;
  });
  const auto until = [&](auto condition) {
    const double end = RealTime() + 60;
    while (!condition() && RealTime() < end) {
      platform::internal::FinishNetworkDeeds();  // else a busy machine lets requests grow old between frames
      Frame(0.0001f);
    }
  };
  Begin();
  until([&] { return network->SessionId().has_value(); });

  constexpr int count = 1000;
  int answered = 0;
  for (int i = 0; i < count; ++i) {
    network->Request->DoMerge(CheatType::money, 1);
    if (i % 10 == 0) network->Request->Ping({network, [&] { ++answered; }});
  }
  Frame(1.6f);
  until([&] { return answered == count / 10 && !network->IsInProgress(); });
  // Each merge adds 1, so one lost or done twice would miss 3000.
  CHECK(city->Player().GetInt("money") == 2000 + count);
}

}  // namespace Ostrel
