/*
 * Runs the network layer against a city server inside the program, whose mishaps are planned
 * before the requests are sent. Run lets the time pass; then the tests compare the statuses
 * gathered in `told` and the results gathered in `heard` with what they expect. Both strings keep
 * the order of events, so a check covers the sequence as well as the content. The last test needs
 * no server and only compares addresses.
 */
#include "city/net/network.h"

#include "city/net/testing.h"
#include "core/helpers/debug.h"
#include "platform/net/reachability.h"
#include "telemetry/logger.h"

namespace Ostrel {

using namespace platform;
using Mishap = Vestra::LocalCityServer::Mishap;

namespace {

// The session is open before the body of a test begins, so a test can Ask at once. Results are
// appended, not replaced: two good answers read "answer;answer;", and an empty string means that
// no sender was told anything.
struct Speaking : PlayedCity {
  Speaking() { Begin(); }

  // A request that does not wait for others; what its sender hears adds up in `heard`.
  void Ask(const RequestMethod& method = NetworkRequetsSimple::Ping, const JsonObject& data = {}) {
    // The false at the end keeps the request out of the batch; otherwise it would wait for the
    // batch to be sent, and the short runs below would be over too early.
    network->SendRequest(New<Request>(method, data,
                                      Vestra::Callback<NetResponse>(network,
                                                                    [this](const NetResponse& result) {
                                                                      heard +=
                                                                          result.Error ? "error;" : "answer;";
                                                                    })),
                         false);
  }
  std::string heard;
};

}  // namespace

TEST_CASE_FIXTURE(PlayedCity, "a session opens and requests go through") {
  const JsonObject answer = Begin();
  CHECK(answer["player"].AsObject().GetInt("money") == 2000);
  CHECK(network->SessionId() == answer.GetText("sid"));
  CHECK(network->PlayerId == 1);

  int answered = 0;
  network->Request->DoMerge(CheatType::money, -50);
  network->Request->Ping(
      {network, [&](const JsonObject& pong) { answered += pong.GetBool("success", false); }});
  // The ping waits in the batch: after the first run nothing has been answered, after the second
  // it has. The merge has arrived by then as well, 2000 - 50 = 1950.
  Run(1);
  CHECK(answered == 0);
  Run(1);
  CHECK(answered == 1);
  CHECK(city->Player().GetInt("money") == 1950);
  CHECK(told.empty());
}

TEST_CASE_FIXTURE(Speaking, "each refusal of the server ends the connection with its status") {
  const std::pair<int, std::string> refusals[] = {{1, "ErrorSession;"},
                                                  {2, "Sign;"},
                                                  {3, "Banned;"},
                                                  {4, "MSGINDX;"},
                                                  {5, "TechWork;"},
                                                  {22, "WrongVersion;"},
                                                  {6, "OtherServerError(Ping);"},
                                                  {0, "OtherServerError(Ping);"}};
  // A refusal ends the connection, so each round closes with BeginAnew, and std::exchange empties
  // the strings for the next one. Codes 6 and 0 have no status of their own and come out as
  // OtherServerError with the name of the method.
  for (const auto& [code, status] : refusals) {
    CAPTURE(code);
    server->Plan(Mishap::Refusal, 0, code);
    Ask();
    Ask();
    Run(0.2f);
    CHECK(std::exchange(told, "") == status);
    CHECK(std::exchange(heard, "") == "error;");  // the other was never sent
    if (code == 3) CHECK(lastMessage == "12/31/9999");
    // Once the connection has ended, a new request gets no result at all, not even an error.
    Ask();
    Run(0.2f);
    CHECK(heard.empty());
    BeginAnew();
  }
}

TEST_CASE_FIXTURE(Speaking, "whatever else goes wrong has its status too") {
  SUBCASE("somebody else answers") {
    server->Plan(Mishap::Stranger);
    Ask();
    Run(0.2f);
    CHECK(told == "ProxyResponse;");
    CHECK(heard == "error;");
  }
  SUBCASE("a forged signature is never accepted") {
    server->Plan(Mishap::WrongSignature);
    Ask();
    Run(0.2f);
    CHECK(told == "ProxyResponse;");
    CHECK(heard == "error;");
  }
  SUBCASE("the server fails again and again") {
    // Planned mishaps are used up one after another, so it takes MostAttempts of them to exhaust
    // the repeats of a single request. One fault alone is made good by a repeat and leaves `told`
    // empty, as a later test shows.
    for (int i = 0; i < Network::MostAttempts; ++i) server->Plan(Mishap::Fault);
    Ask();
    Run(0.5f);
    CHECK(told == "OtherServerError(Ping);");
    CHECK(lastMessage.ends_with("<h1>Error</h1>"));
  }
  // The answer takes 7 seconds. After 6 the network counts as slow but the request is still
  // waiting; after 8 the answer has come, and the status returns to Normal by itself.
  SUBCASE("a late answer") {
    server->Plan(Mishap::Late, 7);
    Ask();
    Run(6);
    CHECK(told == "SlowPing;");
    CHECK(network->IsSlowNetwork());
    Run(2);
    CHECK(told == "SlowPing;Normal;");
    CHECK(heard == "answer;");
  }
  SUBCASE("no answer") {
    server->Plan(Mishap::Never);
    Ask();
    Ask(NetworkRequetsSimple::Merge, {{"type", "cash"}, {"count", 5}});
    // The limit lies between 29 and 31 seconds. The sender hears nothing when it is reached; only
    // the status tells of the lost connection.
    Run(29);
    CHECK(told == "SlowPing;");
    Run(2);
    CHECK(told == "SlowPing;Disconnect;");
    CHECK(heard.empty());
    CHECK(city->Player().GetInt("cash") == 55);  // the next start finds what was still to be sent
  }
  // The second copy of the first answer must not be taken for the answer to the second request,
  // nor be reported twice: two requests give exactly two results.
  SUBCASE("two answers") {
    server->Plan(Mishap::Twice);
    Ask();
    Ask();
    Run(0.5f);
    CHECK(told.empty());
    CHECK(heard == "answer;answer;");
  }
  SUBCASE("a tunnel") {
    SetNetworkReachable(false);
    Ask();
    Run(7);
    CHECK(told == "SlowPing;");
    // The request was not given up in the tunnel; it gets its answer soon after the network is
    // back, without a new Ask.
    SetNetworkReachable(true);
    Run(0.5f);
    CHECK(told == "SlowPing;Normal;");
    CHECK(heard == "answer;");
    TakeErrors();
  }
  SUBCASE("no network") {
    SetNetworkReachable(false);
    Ask();
    Run(31);
    SetNetworkReachable(true);
    CHECK(told == "SlowPing;Disconnect;");
    CHECK(heard.empty());
    CHECK(TakeErrors().empty() !=
          Vestra::Debug::isDebugBuild);  // players' programs say it on the screen alone
  }
  SUBCASE("the sender cannot read the answer") {
    // The reader asks for a key that the answer lacks, which raises on the client's side. The
    // server did nothing wrong, so the status is ClientException, yet the subscriber still hears
    // an error.
    const auto request = NetworkRequests::Reading(NetworkRequetsSimple::Ping, {},
                                                  [](const JsonObject& answer) { answer["none"]; });
    request->Observe().Subscribe(
        network, [this](const NetResponse& result) { heard += result.Error ? "error;" : ""; });
    network->SendRequest(request, false);
    Run(0.2f);
    CHECK(told == "ClientException;");
    CHECK(heard == "error;");
    CHECK_FALSE(TakeErrors().empty());
  }
}

TEST_CASE_FIXTURE(PlayedCity, "a session that does not open counts as failed") {
  server->Plan(Mishap::Never);
  const auto session = network->InitSession("device");
  // Speaking is not used here, as it would open a session itself. The listener is added after
  // InitSession, because only that call builds the transport.
  network->Transport().OnNetStatusChange.Add(network,
                                             [this](NetStatus status) { told += ToText(status) + ";"; });
  // A session start may take longer than a ping before it counts as slow: 9.5 seconds pass quietly
  // here, while a ping is slow after 6.
  Run(9.5f);
  CHECK(told.empty());
  Run(26);
  CHECK(told == "SlowPing;InitFail;");
  // The result stays open, so whoever waits for the session must watch the status to learn of the
  // failure.
  CHECK_FALSE(session->Done);
}

TEST_CASE_FIXTURE(Speaking, "a request whose answer was lost is not applied twice") {
  server->Plan(Mishap::Fault);  // it has done the work when it fails
  Ask(NetworkRequetsSimple::Merge, {{"type", "cash"}, {"count", 5}});
  Ask(NetworkRequetsSimple::Merge, {{"type", "cash"}, {"count", 1}});
  Run(0.5f);
  CHECK(heard == "answer;answer;");
  // The player starts with 50, and 50 + 5 + 1 = 56. Had the repeated request been applied again,
  // it would be 61.
  CHECK(city->Player().GetInt("cash") == 56);
  CHECK(told.empty());
}

TEST_CASE_FIXTURE(Speaking, "the time in the background does not count against a request") {
  server->Plan(Mishap::Late, 8);
  Ask();
  Run(3);
  Application::Pause(true);
  // Only 3 + 1.5 = 4.5 seconds count at the first check and 5.5 at the second, with the slow limit
  // between them. If the 20 seconds of the pause counted, SlowPing would already be there at the
  // first.
  clock.Move(TimeSpan::Seconds(20));
  Application::Pause(false);
  Run(1.5f);
  CHECK(told.empty());
  Run(1);
  CHECK(told == "SlowPing;");
}

TEST_CASE_FIXTURE(Speaking, "a silent game pings now and then") {
  Run(39);
  // The number taken here belongs to no request, so the ping that the game sends by itself shows a
  // gap and is refused.
  const int before = network->NextMsgIndex();  // and with that the server will refuse the next one
  Run(4);
  CHECK(told == "MSGINDX;");
  // Two more numbers were used in the meantime, and this call takes the third.
  CHECK(network->NextMsgIndex() == before + 3);
}

TEST_CASE_FIXTURE(Speaking, "the log of the traffic keeps the player's secrets") {
  std::string log;
  const LogListener listener = [](void* log, const LogLine& line) {
    *static_cast<std::string*>(log) += line.text;
  };
  AddLogListener(listener, &log);
  Logger::ReportingEnabled = true;
  // The listener holds a pointer to `log`. Since `stop` is declared later, it is destroyed
  // earlier, and the listener is gone before the string is.
  const Finally stop([&] {
    RemoveLogListener(listener, &log);
    Logger::ReportingEnabled = false;
  });
  Ask(NetworkRequetsSimple::SetNotificationToken, {{"token", "push-token-of-this-device"}});
  Run(0.2f);
  CHECK(heard == "answer;");
  CHECK(log.contains(R"("token":"push-tok...")"));
  CHECK_FALSE(log.contains(*network->SessionId()));
}

TEST_CASE("the address of the game tells the server and the version") {
  const auto services = New<Services>();
  services->device->appVersion = "2.15.3.1042";
  ServerDescription description{.Name = "", .HostUrl = "https://host/"};
  CHECK(description.GameUri() == "https://host/game.php?server=-1&version=2.15.3");
  description.CurrentDevelopmentDataFile = 4;
  CHECK(description.GameUri() == "https://host/game.php?server=-1&data-files=4&version=2.15.3");
  CHECK(description.ConfigsGetUrl() == "https://host/mobile_xmls.php?action=data&server=-1&data-files=4");
  description.CurrentDevelopmentSnapshot = "may";
  // A snapshot takes the place of the data files in both addresses, although the number 4 is still
  // set. The version is cut to three parts and appears only in the address of the game.
  CHECK(description.GameUri() == "https://host/game.php?server=-1&snapshot=may&version=2.15.3");
  CHECK(description.ConfigsGetUrl() == "https://host/mobile_xmls.php?action=snapshot&server=-1&snapshot=may");
}

}  // namespace Ostrel
