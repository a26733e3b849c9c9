#include "city/net/session/init_fail_logger.h"
#include "city/net/session/init_request.h"
#include "city/net/session/tutorial_responder.h"
#include "city/net/testing.h"
#include "core/text/html.h"
#include "platform/files/key_value_file.h"
#include "platform/net/http_request.h"

namespace Ostrel {

using namespace platform;

TEST_CASE_FIXTURE(PlayedCity, "the server hears how long the player has played") {
  const auto methods = New<Methods>(server);
  ServeHost("city.localhost", *methods);
  const Finally forget([] { Preferences().Clear(); });
  profile->SetPlayerId(1);
  profile->ClientSettings = New<ClientSettings>(std::nullopt);
  Begin();
  const auto ping = [&](float later) {
    clock.Move(TimeSpan::Seconds(later));
    network->Request->Ping();
    Run(4);
    network->SendCurrentBatch();
    Run(1);
    return std::exchange(methods->heard, "");
  };
  CHECK(ping(0) == "Statistics\\VolumeState;Ping;");  // a session begins
  CHECK(ping(30) == "Ping;");
  CHECK(ping(90) == "Ping;Ping;Statistics\\MobileSession;Statistics\\VolumeState;");
  CHECK(ping(30) == "Ping;");
}

TEST_CASE_FIXTURE(PlayedCity,
                  "failed starts are noted for some players, in starts that follow a complete one") {
  KeyValueFile& notes = Preferences();
  const Finally forget([&] { notes.Clear(); });
  const auto start = [&](bool complete) {
    const auto logger = New<InitFailLogger>(*network);
    logger->AddRequestLog("x");
    if (complete) main->OnGameLoaded();
    return !logger->RequestLog().empty();
  };
  profile->TestGroups = {TestGroup::InitFailStat};
  CHECK_FALSE(start(true));
  Frame();
  CHECK(start(false));
  Frame();
  CHECK_FALSE(start(true));  // the one before was not complete
  Frame();
  CHECK(start(true));
  Frame();
  profile->TestGroups.clear();
  CHECK(start(true));
  Frame();
  CHECK_FALSE(start(true));
}

TEST_CASE_FIXTURE(PlayedCity, "the report of a lost connection tells of every attempt") {
  Preferences().Set(InitFailLogger::INIT_FAIL_STAT, 1);
  const Finally forget([] { Preferences().Clear(); });
  Begin();
  std::string info;
  network->Transport().OnNetStatusChange.Add(
      network, [&](NetStatus, const std::string&, const std::string& text) { info = text; });
  using Mishap = Vestra::LocalCityServer::Mishap;
  for (const Mishap mishap : {Mishap::Fault, Mishap::Fault, Mishap::Fault, Mishap::Never})
    server->Plan(mishap);
  network->SendRequest(New<Request>(NetworkRequetsSimple::Ping), false);
  Run(31);
  std::size_t at = 0;
  for (const char* part : {"count = 1", "count = 2", "count = 3", "NetVerified", "AbortWithError"}) {
    CAPTURE(part);
    at = info.find(part, at);
    REQUIRE(at != std::string::npos);
  }
}

TEST_CASE_FIXTURE(PlayedCity, "the tutorial can be played without a server") {
  using namespace TutorialResponder;
  const auto answer = ParseRequestJsonObject(JsonObject::Parse(
      R"({"action":"executeBatch","data":{"batchlist":[{"method":"Ping","msgidx":3},
          {"method":"Building\\ClickBuilding","sceneId":1,"msgidx":4},
          {"method":"SaveNeedItems","items":{},"msgidx":5}]}})"));
  CHECK(answer.ToJson() ==
        R"({"batchResponse":[{"success":true,"msgidx":3},null,{"needItems":[],"msgidx":5}]})");
  const auto first = GetResponseByMethod({{"method", "Initialize"}}),
             second = GetResponseByMethod({{"method", "Initialize"}});
  CHECK(first->GetText("sid").size() == 64);
  CHECK(first->GetText("sid") == second->GetText("sid"));
  CHECK((*first)["outerSite"].AsObject()["configsData"].AsObject()["rootUrls"].AsArray()[0].AsText() ==
        "https://city.localhost/resources/2.15.3/config/");
  CHECK_FALSE(GetResponseByMethod({{"method", "Unheard"}}));
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(PlayedCity, "the opening of a session tells who plays, and who sent him") {
  const auto data = [](bool superSession) {
    return New<InitRequest>(DateTime(1970, 1, 2), superSession, Vestra::Callback<NetResponse>())->Data;
  };
  CHECK_FALSE(data(false).Contains("subid"));
  main->LaunchedWithCustomParams("a=1&NAN_PID=42&b");
  profile->CityName = "A & B";
  const JsonObject told = data(true);
  CHECK(told.GetText("subid") == "42");
  CHECK(told.GetInt("test_date") == 86400);
  CHECK(told["super_request"].AsObject().GetText("city_name") == "A &amp; B");
  CHECK(InitRequest::MapClientLanguageToServer(Language::ChineseTraditional) == "zh");
  CHECK(InitRequest::MapClientLanguageToServer(static_cast<Language>(99)) == "en");
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE("names travel with entities") {
  CHECK(Vestra::HtmlEncode("Tom & \"Jo's\" <b>") == "Tom &amp; &quot;Jo&#39;s&quot; &lt;b&gt;");
  CHECK(Vestra::HtmlDecode("&#33406;&#x8335; &amp; &unknown; &#0; &") == "艾茵 & &unknown; &#0; &");
}

}  // namespace Ostrel
