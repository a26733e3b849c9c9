/*
 * Runs the reports, the Kibana logger, the delayed sender and the console logger against a server
 * that lives in the test. Lines travel from a logger through the HTTP service to Server, which
 * unmasks and stores them, and Lines() hands them over and empties the store. Flags, the session
 * and the preferences outlive a single test, so the tests that change them put them back.
 */
#include "core/constants/settings.h"
#include "platform/data/encoding.h"
#include "platform/data/json_object.h"
#include "platform/device/services.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/world.h"
#include "platform/net/http_service.h"
#include "telemetry/crashlytics_helper.h"
#include "telemetry/delayed_log_sender.h"
#include "telemetry/kibana_logger.h"
#include "telemetry/logger.h"
#include "telemetry/report.h"

using namespace platform;
using namespace Ostrel;
using Vestra::CrashlyticsHelper;
using Vestra::Report;

namespace {

// The server's side: what it was told.
struct Server final : HttpService {
  void Serve(Ptr<HttpExchange> exchange) override {
    // The body arrives masked with the requestMask of the settings, and the same mask makes it
    // readable here. A question is stored even when silent, so data counts what was sent, not what
    // was answered.
    const std::string text =
        Masked(exchange->question.body, static_cast<unsigned char>(Vestra::Settings::Get().requestMask));
    data.push_back(JsonObject::Parse(text)["payload"].AsObject()["data"].AsObject());
    if (silent) {
      waiting.push_back(exchange);
    } else {
      exchange->Answer({.status = status});
    }
  }
  void Answer() {
    // The list is emptied before the first answer, so a question that comes in meanwhile joins a
    // fresh list instead of changing the one being walked.
    for (const auto& exchange : std::exchange(waiting, {})) exchange->Answer({.status = status});
  }
  std::vector<JsonObject> data;
  std::vector<Ptr<HttpExchange>> waiting;
  int status = 200;
  bool silent = false;
};

struct Logged : World {
  Logged() {
    // The members below are initialised before this body runs, so the server already exists here.
    ServeHost("city.localhost", *server);
    SceneObject::Make().Add<KibanaLogger>();
  }
  std::vector<std::string> Lines() {
    // Two frames give the loggers time to send. Taking the data out means that the next call
    // returns only newer lines.
    Frame();
    Frame();
    std::vector<std::string> lines;
    for (const JsonObject& data : std::exchange(server->data, {})) lines.push_back(data.GetText("message"));
    return lines;
  }
  const Ptr<Services> services = New<Services>();
  Ptr<Server> server = New<Server>();
};

}  // namespace

TEST_CASE_FIXTURE(Logged, "errors go to the log, to crash reports and once to the server") {
  CrashlyticsHelper::FirebaseEnabled = true;
  // Runs even if a REQUIRE ends the test early, so the flag cannot leak into other tests.
  const Finally off([] { CrashlyticsHelper::FirebaseEnabled = false; });
  for (int i = 0; i < 2; ++i) {
    Report::Error("no honey");
    Report::Warn("less honey");
  }
  Report::ErrorIf(false, "never");
  CHECK(TakeErrors() == std::vector<std::string>(2, "Report.Error: no honey"));
  const auto lines = Lines();
  // Four reports were made, but the repeated error is sent once while both warnings go out: 1 + 2
  // = 3.
  REQUIRE(lines.size() == 3);
  CHECK(lines[0].starts_with("Report.Error: no honey\n"));
  CHECK(lines[1] == "Report.Warn: less honey");

  try {
    Raise("a bear");
  } catch (...) {
    Report::Error(std::current_exception());
  }
  // The message was left out, hence the two colons with nothing between them.
  CHECK(TakeErrors() == std::vector<std::string>{"Report.Error: : exception: a bear"});
  CHECK(Lines()[0].starts_with("Report.Error: Error: a bear: \n"));
  int reports = 0;
  for (const std::string& line : services->script->TakeJournal())
    reports += line.contains("honey") || line.contains("a bear");
  // Two for the honey error and one for the bear. Crash reports do not drop repeats, and the
  // warnings about honey are not among them.
  CHECK(reports == 3);

  Report::shouldThrow = true;
  CHECK_THROWS_WITH(Report::Error("strict"), "strict");
  Report::shouldThrow = false;
  // The strict error was logged before it was thrown, so it is taken out here.
  TakeErrors();
}

TEST_CASE_FIXTURE(Logged, "what ended the game is sent at the next start") {
  KibanaLogger::session = {.playerId = 7, .sessionId = "abc"};
  const Finally back([] {
    KibanaLogger::session = {};
    Preferences().Clear();
  });
  auto& sender = *DelayedLogSender::Instance;
  sender.AddForceReloadLog("lost", NetStatus::ErrorSession, "Quest", "why");
  sender.AddContactUsLog("later", NetStatus::Banned);
  // The session is cleared before anything is sent, so the ids checked below can only come from
  // what was stored with the log.
  KibanaLogger::session = {};

  server->status = 500;
  sender.TrySendLogs();
  // The server refused this one with 500, so the next call must send it again.
  CHECK(Lines().size() == 1);
  server->status = 200;
  sender.TrySendLogs();
  // Waits without Lines(), which would keep only the messages and drop the level and the ids.
  Frame();
  Frame();
  REQUIRE(server->data.size() == 1);
  CHECK(server->data[0].GetText("message") == "ForceReload [ErrorSession] lost\n[Quest]\nwhy");
  CHECK(server->data[0].GetInt("log_level") == 2);
  CHECK(server->data[0].GetInt("game_id") == 7);
  CHECK(server->data[0].GetText("sid") == "abc");
  sender.TrySendLogs();
  // The entry checked above is still in server->data, so a count of 1 means that this call sent
  // nothing new.
  CHECK(Lines().size() == 1);

  // An older version stored it otherwise.
  Preferences().Set("ForceReloadMessage", R"({"message":"old","meta":{"playerId":1}})");
  sender.TrySendLogs();
  CHECK(Lines() == std::vector<std::string>{"old"});
  // Errors are taken here for the first time in this test, so the one counts for all steps so far.
  CHECK(TakeErrors().size() == 1);
  Preferences().Set("ForceReloadMessage", "plain");
  sender.TrySendLogs();
  CHECK(Lines() == std::vector<std::string>{"plain"});
}

TEST_CASE_FIXTURE(World, "the console shows the channels that are switched on") {
  const auto services = New<Services>();
  const Ref<Logger> logger = SceneObject::Make().Add<Logger>();
  int changes = 0;
  logger->OnFilteredMessage.Add(Process(), [&] { ++changes; });
  logger->GetFilteredMessages();
  WriteLog(LogKind::Log, "[Map] a tree");
  WriteLog(LogKind::Log, "[] a bush");
  Logger::LogError(LogType::UI, std::string(2000, 'x'));
  // Only the bush is announced: the Map and UI channels are still off.
  CHECK(changes == 1);
  CHECK_FALSE(logger->GetFilteredMessages().contains("a tree"));
  CHECK(logger->GetFilteredMessages().contains("[|] [] a bush\n"));
  logger->EnableLog(LogType::Map, true);
  logger->EnableLog(LogType::UI, true);
  // The tree was written while its channel was off, so hidden lines are kept and appear once the
  // channel is enabled.
  CHECK(logger->GetFilteredMessages().contains("]: [Map] a tree\n"));
  CHECK(logger->GetFilteredMessages().contains("]: ****ERROR****: [UI] xxx"));
  CHECK(logger->GetFilteredMessages().contains("x...\n"));

  const std::string file = ReadFile(logger->LogToFile());
  // The console cuts the long line and ends it with dots, but the file holds it whole.
  CHECK(file.contains(std::string(2000, 'x')));
  CHECK(file.starts_with("---- "));
  for (int i = 0; i < 9; ++i) Logger::Log(std::string(1000, 'y'));
  // Nine lines of 1000 letters were added, so older text has to give way in the console.
  CHECK(logger->GetFilteredMessages().size() < 4000);
  CHECK(TakeErrors().size() == 1);
  CHECK_THROWS_AS(Logger::BreakDebugger(), Error);
}

TEST_CASE_FIXTURE(Logged, "without an answer lines do not pile up, and none is told twice later") {
  server->silent = true;
  for (int i = 0; i < 1000; ++i) KibanaLogger::Instance->Log(Format("line {}", i), LogLevel::info);
  // Of 1000 lines only 100 go out while no answer comes.
  CHECK(Lines().size() == 100);
  server->Answer();
  server->silent = false;
  // The answer brings neither a repeat of the 100 nor the other 900.
  CHECK(Lines().empty());
  KibanaLogger::Instance->Log("later", LogLevel::info);
  CHECK(Lines() == std::vector<std::string>{"later"});
}
