/*
 * Carries requests to the city's server one after another and turns failures into a status for the
 * game. SendRequest() fills a queue which one coroutine, SendQueue(), empties: it completes the
 * request, posts it with retries and hands over the answer. Beside it timers watch for slowness,
 * and OnSecondStage() may give the request up. The two sides meet in currentHttpRequest, so Post()
 * goes on only while that field still holds its own request. A failure sets gotError, after which
 * SendRequest() drops what it is given. Dispose() passes unanswered requests to a job that
 * outlives the session.
 */
#include "city/net/network.h"

#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/session/init_fail_logger.h"
#include "city/net/session/init_request.h"
#include "city/net/session/tutorial_responder.h"
#include "city/net/signed_text.h"
#include "core/behaviours/game_load.h"
#include "core/constants/own_servers.h"
#include "core/time/step_timing.h"
#include "platform/data/encoding.h"
#include "platform/loop/frame.h"
#include "platform/net/http_request.h"
#include "platform/net/reachability.h"
#include "telemetry/logger.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using Vestra::GameLoad;

namespace {

constexpr float serverWaitStep = 0.1f;  // seconds
// 50 steps of 0.1 s make about 5 seconds, counted down in WaitGotFastestServerCount until
// CheckFastestServer() sets it again.
constexpr int serverWaitSteps = 50;

bool LogsTraffic() { return Vestra::Debug::isDebugBuild || Logger::ReportingEnabled; }

// Whoever knows a whole session id can play as this player, and with the token he hears his messages.
std::string WithoutSecrets(std::string text) {
  // A value of twelve letters such as "abcdefghijkl" becomes "abcdefgh..."; the closing quote
  // stays, so the text keeps the form of JSON.
  constexpr std::size_t shown = 8;
  for (const std::string_view name : {R"("sid":")", R"("token":")"}) {
    for (std::size_t at = text.find(name); at != std::string::npos; at = text.find(name, at + 1)) {
      const std::size_t start = at + name.size(), end = text.find('"', start);
      if (end != std::string::npos && end > start + shown)
        text.replace(start + shown, end - start - shown, "...");
    }
  }
  return text;
}

void LogRequest(const BaseRequest& request, const HttpRequest& http) {
  if (!LogsTraffic()) return;
  const std::string methods = request.DescribeMethods(", ");
  Logger::Report(Format("[Network] >>> {}{}{}\n{}", methods, methods.empty() ? "" : "\n", http.Address(),
                        WithoutSecrets(request.RequestJsonObject.ToJson())));
}

void LogResponse(const HttpRequest& http) {
  if (!LogsTraffic()) return;
  if (http.State() == HttpState::Finished) {
    Logger::Report("[Network] <<< " + WithoutSecrets(Network::EncryptData(http.Answer().body)));
  } else if (http.State() == HttpState::Error) {
    Logger::ReportError(
        Format("[Network] <<< connect to {} plugin returns error: {}", http.Address(), http.ErrorText()));
  } else {
    Logger::Report("[Network] <<< plugin returns " + ToText(http.State()));
  }
}

// A ban for good has no end, or one that no calendar knows.
std::string BanEnd(const ServerError& error) {
  const DateTime last(9999, 12, 31);
  const auto end = error.AdditionalData ? error.AdditionalData->GetLong("date", 0) : 0;
  // Compared before the conversion, which thus gets no date past the calendar. A missing, zero or
  // negative end gives 12/31/9999, and so does one beyond that day.
  const bool ends = end > 0 && static_cast<double>(end) < last.ToUnixSeconds();
  const DateTime date = ends ? Vestra::TimeManager::TimestampToDateTime(end) : last;
  return Format("{:02}/{:02}/{:04}", date.Month(), date.Day(), date.Year());
}

// The last requests of a session whose scene has gone.
Ref<Job> leftovers;

// In their order. After one that fails the server would take no other. One inside the program takes all at
// once, since this may be the last frame.
Task<> PostLeftovers(std::vector<Ptr<HttpRequest>> posts) {
  // Without a network this may take long. WaitForServer() then lets the next session's requests
  // pass, since it waits for this job only while the network is reachable.
  co_await Until(&IsNetworkReachable);
  const bool isInside = Vestra::IsAnsweredInside(Network::ServerDescription().HostUrl);
  for (const Ptr<HttpRequest>& post : posts) {
    // The first may be underway already, taken over by Dispose(), so only those not yet sent are
    // sent; the loop below then merely waits for them.
    if (isInside && post->State() == HttpState::Initial) post->Send();
  }
  for (const Ptr<HttpRequest>& post : posts) {
    if (post->State() == HttpState::Initial) post->Send();
    // Each gets 5 seconds of its own, which also bounds how long a reachable next session is held
    // up: three leftovers cost it about 15 seconds at worst.
    const double limit = UnscaledGameTime() + Network::FIRST_PING_STAGE;
    co_await Until([&] { return post->IsDone() || UnscaledGameTime() > limit; });
    if (!post->HasSucceeded()) co_return LogWarning("[Network] the last requests of the session are lost");
  }
}

struct Telling {
  std::string message, exceptionInfo;
};

// Some screens show more than the error's own text.
Telling TellingOf(const NetworkError& error) {
  if (const auto* system = dynamic_cast<const SystemError*>(&error))
    return {error.ToString(), system->ExceptionInfo};
  // Null for the other kinds of error. The cases below can use it because, of the kinds in
  // net_response.h, just ServerError gives Banned, TechWork or WrongVersion.
  const auto* server = dynamic_cast<const ServerError*>(&error);
  switch (error.Status()) {
    case NetStatus::Banned:
      return {BanEnd(*server), {}};
    case NetStatus::TechWork:
      return {server->DataText(), {}};
    case NetStatus::WrongVersion:
      return {error.ToString(), server->DataText()};
    default:
      return {error.ToString(), {}};
  }
}

}  // namespace

Network::Network(NetworkController& session)
    : session_(session), initFailLogger(New<InitFailLogger>(session)) {
  CheckFastestServer();
}
Network::~Network() = default;

// --- Sending

void Network::SendRequest(Ptr<BaseRequest> request) {
  if (gotError) return;
  requestsQueue.push_back(std::move(request));
  // currentRequest stays set until the queue is empty, so a second SendQueue() does not start
  // beside a running one.
  if (!currentRequest) SendQueue().OwnedBy(session_);
}

Task<> Network::SendQueue() {
  while (!requestsQueue.empty()) {
    currentRequest = requestsQueue.front();
    requestsQueue.pop_front();
    currentRequest->AddMandatoryParams(*session_);
    currentHttpRequest = nullptr;
    co_await WaitForServer();
    const Ptr<HttpRequest> answered = co_await Post();
    if (!answered) co_return;
    ProcessResponse(*answered);
  }
  currentRequest = nullptr;
  currentHttpRequest = nullptr;
}

Task<> Network::WaitForServer() {
  while (leftovers && leftovers->Running() && IsNetworkReachable()) co_await NextFrame();
  // When the count runs out before a ping is answered, the request goes to the HostUrl set at that
  // time, and later requests no longer wait.
  for (; !GotFastestServer && WaitGotFastestServerCount > 0; --WaitGotFastestServerCount) {
    co_await UnscaledSeconds(serverWaitStep);
  }
}

// The current request, again and again when it fails. It keeps its number, so that the server can tell.
// Nothing comes back when it was given up meanwhile.
Task<Ptr<HttpRequest>> Network::Post() {
  for (int attempt = 1;; ++attempt) {
    const Ptr<HttpRequest> http = CreateGameRequest(currentRequest->RequestJsonObject);
    currentHttpRequest = http;
    http->Send();
    if (attempt == 1) {
      LogRequest(*currentRequest, *http);
      firstHttpRequest = http;
      // Called for the first attempt only, so one watch spans all four: 5 + 25 = 30 seconds, or 10
      // + 25 = 35 for the request that opens the session.
      OnRequestSent();
    } else if (LogsTraffic()) {
      Logger::Report("[Network] >>> Retry");
    }
    co_await http->Sent();
    // Whoever gives the request up clears currentHttpRequest before Abort(), so that this check
    // already sees the change when the abort wakes the coroutine.
    if (currentHttpRequest != http) {
      if (LogsTraffic()) Logger::Report("[Network] request aborted");
      co_return nullptr;
    }
    LogResponse(*http);
    if (http->HasSucceeded() || attempt == MostAttempts) co_return http;
    initFailLogger->LogRequest(*http, attempt);
    // Who goes through a tunnel plays on. Before his session is open he is told at once.
    if (!OpensSession()) co_await Until([&] { return currentHttpRequest != http || IsNetworkReachable(); });
    if (currentHttpRequest != http) co_return nullptr;  // it took too long
  }
}

bool Network::OpensSession() const { return dynamic_cast<const InitRequest*>(currentRequest.Get()); }

Ptr<HttpRequest> Network::CreateGameRequest(const JsonObject& payload) {
  const auto request = New<HttpRequest>(ServerDescription().GameUri(), HttpMethod::Post);
  request->body = EncryptData(SignedText(payload.ToJson()));
  request->resends = 1;
  return request;
}

std::string Network::EncryptData(std::string data) {
  // Masking twice with the same byte gives the text back, which LogResponse() relies on.
  return Masked(std::move(data), static_cast<unsigned char>(Vestra::Settings::Get().requestMask));
}

// --- Answers

void Network::ProcessResponse(const HttpRequest& answered) {
  initFailLogger->StopCheckConnection();
  // A refusal brings its own message and no code, so it ends as OtherServerError. It is asked for
  // before the missing success, which would make a SystemError of it.
  if (answered.IsRefused()) return OnServerError(New<ServerError>(answered.Answer().message));
  if (!answered.HasSucceeded()) return OnServerError(WhyNoAnswer(answered));
  const SignedAnswer answer = ReadSignedAnswer(answered);
  if (answer.error) return OnServerError(answer.error);
  initFailLogger->ClearLog();
  answerTime_ = answered.AnswerTime();
  // AnswerTime() gives the time of this answer only while it is read; afterwards, even when
  // reading throws, it falls back to the clock.
  const Finally isRead([this] { answerTime_.reset(); });
  ProcessJsonResponse(answer.response);
}

void Network::ProcessJsonResponse(const JsonObject& response) {
  Ptr<NetworkError> error;
  try {
    error = currentRequest->OnResponse(response);
  } catch (...) {
    Vestra::Report::Error(std::current_exception());
    error = New<ClientError>(
        Format("Exception while processing response.\n{}\n{}", CurrentErrorText(), CurrentErrorStack()));
    Fence([&] { currentRequest->OnError(error); });  // unless it has had its answer already
  }
  OnResponseReceived(!error);
  if (error) Fail(*error);
}

void Network::OnServerError(const Ptr<NetworkError>& error) {
  try {
    currentRequest->OnError(error);
  } catch (...) {
    Vestra::Report::Error(std::current_exception());
  }
  OnResponseReceived(false);
  Fail(*error);
}

void Network::Fail(const NetworkError& error) {
  // Set before anybody is told, so a listener that answers the news with a new request has it
  // dropped. Those still queued go without hearing of an error.
  gotError = true;
  requestsQueue.clear();
  const NetStatus status = error.Status();
  auto [message, exceptionInfo] = TellingOf(error);
  if (currentHttpRequest && currentHttpRequest->Answer().status == 500) {
    const auto timing = Vestra::SimpleLogProfiler::Use("logging-server-exception");
    message += " " + currentHttpRequest->Answer().body;
  }
  if (status == NetStatus::Banned) {
    LogWarning("HelpShiftController.Instance.SetIsBanned - is not implemented");
  }
  OnNetStatusChange.RaiseFenced(status, message, exceptionInfo,
                                status == NetStatus::OtherServerError ? currentRequest : nullptr);
}

Ptr<NetworkError> Network::WhyNoAnswer(const HttpRequest& failed) const {
  std::string message = failed.ErrorText();
  if (!failed.SocketError().empty()) message += " SocketErrorCode: " + failed.SocketError();
  const auto group = IsNetworkReachable() ? RequestErrorGroup::Unknown : RequestErrorGroup::Network;
  const std::string info = initFailLogger->RequestLog() + "\n" + failed.ErrorText();
  LogError("Network: ProcessResponse: fail {} {} {}", ToText(group), message, info);
  return New<SystemError>(group, message, info);
}

void Network::ProcessTutorialResponse(const JsonObject& requestJsonObject) {
  if (currentRequest) ProcessJsonResponse(TutorialResponder::ParseRequestJsonObject(requestJsonObject));
}

// --- The server

ServerDescription& Network::ServerDescription() {
  static Ostrel::ServerDescription server = Ostrel::ServerDescription::Production();
  return server;
}

std::vector<std::string>& Network::PingServers() {
  // Filled once, at the first call, from the HostUrl of that moment; a later change of HostUrl
  // does not reach the list.
  static std::vector<std::string> servers{ServerDescription().HostUrl};
  return servers;
}

void Network::CheckFastestServer() {
  GotFastestServer = false;
  WaitGotFastestServerCount = serverWaitSteps;
  for (const std::string& server : PingServers()) Ping(server).OwnedBy(session_);
}

Task<> Network::Ping(std::string server) {
  const auto ping = New<HttpRequest>(server + "ping.php");
  ping->Send();
  co_await ping->Sent();
  // The first good ping wins and the rest end here. The body is compared because a sign-in page
  // may answer with success too.
  if (GotFastestServer || !ping->HasSucceeded() || ping->Answer().body != "pong") co_return;
  ServerDescription().HostUrl = server;
  GotFastestServer = true;
}

// --- The watch over a request

void Network::StartRequestTimer(float seconds, void (Network::*stage)()) {
  if (requestTimer) requestTimer->Stop(false);
  requestTimer = GameLoad::Instance->TimerManager->MakeTimer(TimeSpan::Seconds(seconds));
  requestTimer->OnTimer.Add(this, stage);
}

void Network::StopTimers() {
  for (auto* timer : {&requestTimer, &pingTimer}) {
    if (const auto running = std::exchange(*timer, nullptr)) running->Stop(false);
  }
}

void Network::OnRequestSent() {
  StopTimers();
  StartRequestTimer(OpensSession() ? FIRST_PING_STAGE_INIT : FIRST_PING_STAGE, &Network::OnFirstStage);
}

void Network::OnFirstStage() {
  UpdateStatus(NetStatus::SlowPing);
  isSlowNetwork_ = true;
  StartRequestTimer(SECOND_PING_STAGE, &Network::OnSecondStage);
  initFailLogger->CheckConection();
}

void Network::OnSecondStage() {
  // Kept, since AbortWithError() clears currentRequest, and OpensSession() would then say no.
  const bool opensSession = OpensSession();
  // What was done in the meantime is sent once more, or as soon as there is a network again.
  if (!opensSession) {
    // With no currentHttpRequest, Network::Dispose() builds the request anew instead of passing on
    // an aborted one. It needs currentRequest and the queue, so the session has to be disposed
    // before AbortWithError() clears both.
    if (const auto http = std::exchange(currentHttpRequest, nullptr)) http->Abort();
    session_->Dispose();
  }
  AbortWithError();
  StopTimers();
  UpdateStatus(opensSession ? NetStatus::InitFail : NetStatus::Disconnect, initFailLogger->RequestLog());
}

// Nobody hears of it: the game is over until it is loaded again.
void Network::AbortWithError() {
  if (currentRequest) {
    initFailLogger->LogAbortWithError(firstHttpRequest.Get());
    if (const auto http = std::exchange(currentHttpRequest, nullptr)) http->Abort();
    currentRequest = nullptr;
  }
  requestsQueue.clear();
  gotError = true;
}

void Network::OnResponseReceived(bool good) {
  // A late answer does not revive a connection already told as lost.
  if (netStatus != NetStatus::Normal && netStatus != NetStatus::SlowPing) return;
  StopTimers();
  if (!good) return;
  Fence([this] { session_->CheckSessionTime(); });
  UpdateStatus(NetStatus::Normal);
  isSlowNetwork_ = false;
  StartIdlePing();
}

// Keeps the session alive while the player does nothing that the server must know.
void Network::StartIdlePing() {
  const auto& load = GameLoad::Instance;
  pingTimer = load->TimerManager->MakeTimer(
      TimeSpan::Seconds(load->IsLoading ? PING_CHECK_TIME_ON_LOADING : PING_CHECK_TIME));
  pingTimer->OnTimer.Add(this, [this] {
    pingTimer = nullptr;
    session_->Request->Ping();
  });
}

void Network::UpdateStatus(NetStatus status, std::string_view exceptionInfo) {
  // The same status is told once: of many good answers in a row, only one that follows SlowPing is
  // heard of.
  if (std::exchange(netStatus, status) == status) return;
  OnNetStatusChange.RaiseFenced(status, {}, std::string(exceptionInfo), nullptr);
}

// The time in the background does not count against a request.
void Network::OnPause(bool paused) {
  if (paused) {
    applicationPauseTime = DateTime::Now();
  } else if (const auto since = std::exchange(applicationPauseTime, std::nullopt); since && requestTimer) {
    // Paused with 3 seconds left and back after 60, the timer ends 60 seconds later than planned
    // and has 3 left again.
    requestTimer->Restart(requestTimer->EndTime() + (DateTime::Now() - *since));
  }
}

void Network::Dispose() {
  StopTimers();
  // Does nothing after a failure, on a second call, when no request is current or before a session
  // is open. Setting gotError also turns away requests that come later.
  if (std::exchange(gotError, true) || !currentRequest || !session_->SessionId()) return;
  const bool isUnderway = currentHttpRequest && !currentHttpRequest->IsDone();
  // One still underway is handed on as it is, not posted twice. Otherwise, as between two
  // attempts, a new one carries the same payload.
  std::vector posts{isUnderway ? currentHttpRequest : CreateGameRequest(currentRequest->RequestJsonObject)};
  for (const Ptr<BaseRequest>& request : std::exchange(requestsQueue, {})) {
    request->AddMandatoryParams(*session_);
    posts.push_back(CreateGameRequest(request->RequestJsonObject));
  }
  // Owned by the program, not by the session, whose end would otherwise take the job along.
  leftovers = PostLeftovers(std::move(posts)).OwnedBy(Program());
}

}  // namespace Ostrel
