/*
 * Opens sessions with the game server and passes requests either to a batch or straight to the
 * transport. InitDeps builds the parts at the first session start. A good answer to an InitRequest
 * runs through OpenSession, which stores the ids of session and player and hands them to logs,
 * analytics and crash reports. SendRequest and InitSuperSession use the parts without a test, so
 * InitSession or CheckRequest has to come before them.
 */
#include "city/net/network_controller.h"

#include "app/messages.h"
#include "city/hud/status/ping_canvas.h"
#include "city/hud/ui_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/session/init_request.h"
#include "city/net/session/session_times.h"
#include "city/net/vorsk_messenger.h"
#include "city/profile/profile_controller.h"
#include "platform/content/delivery.h"
#include "platform/data/encoding.h"
#include "platform/device/services.h"
#include "platform/files/cipher.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "telemetry/city/analytics.h"
#include "telemetry/crashlytics_helper.h"
#include "telemetry/kibana_logger.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(NetworkController) { BASE(Component); }

NetworkController::NetworkController() : VorskMessenger(New<Ostrel::VorskMessenger>(*this)) {}
NetworkController::~NetworkController() = default;

NetworkRequest& CityServer() { return *NetworkController::Instance->Request; }

void NetworkController::InitDeps() {
  // The parts are built once and outlive later session starts. The network comes first, because
  // the batching controller and the ping canvas are given a reference to it.
  if (!network) {
    network = New<Network>(*this);
    Request = New<NetworkRequest>(*this);
    batching = New<BatchingController>(*this, *network);
    sessionTimes_ = New<SessionTimes>();
    if (const auto ui = UIController::Instance) ui->PingCanvas->Init(*network);
  }
  sessionId.reset();
  // NextMsgIndex adds one before it returns, so the first number given out after a start is 2.
  msgidx = 1;
}

Ptr<Vestra::RequestResult<std::optional<JsonObject>>> NetworkController::InitSession(
    std::string_view, std::optional<DateTime> testDateTime) {
  if (disposed) Raise("attempt to InitSession using disposed NetworkController");
  InitDeps();
  const auto session = New<Vestra::RequestResult<std::optional<JsonObject>>>();
  network->SendRequest(New<InitRequest>(
      testDateTime, false, Vestra::Callback<NetResponse>(this, [this, session](const NetResponse& answer) {
        // The ids are stored before the listeners of the session hear the result, so they can use
        // them already. A refusal is passed on as an empty result, and the session id stays empty.
        if (answer.Response) OpenSession(*answer.Response);
        session->OnResult(answer.Response);
        if (answer.Response) VorskMessenger->Init(*answer.Response);
      })));
  return session;
}

void NetworkController::OpenSession(const JsonObject& response) {
  sessionId = response["sid"].AsText();
  PlayerId = response["player"].AsObject().GetInt("player_id");
  KibanaLogger::session.sessionId = sessionId;
  KibanaLogger::session.playerId = PlayerId;

  // Crash reports get only the first eight characters of the session id, while the Kibana log gets
  // all of it.
  constexpr std::size_t shownOfSession = 8;
  const std::string player = PlayerId ? std::to_string(*PlayerId) : std::string();
  Analytics::Instance->SetUserId(player);
  if (const auto crashes = Vestra::CrashlyticsHelper::Instance) {
    crashes->SetSessionId(sessionId->substr(0, shownOfSession));
    crashes->SetUserId(player);
  }
}

// InitDeps clears the session id here too, and OpenSession is not called, so SessionId() is empty
// until another start succeeds.
void NetworkController::CheckRequest() {
  InitDeps();
  network->SendRequest(New<InitRequest>(
      std::nullopt, false, Vestra::Callback<NetResponse>(this, [](const NetResponse& answer) {
        if (answer.Response && answer.Response->GetInt("tutorial_completed", 0) != 0)
          Publish(Vestra::ReloadMain());
      })));
}

void NetworkController::InitSuperSession(Vestra::Callback<JsonObject> callBack) {
  network->SendRequest(New<InitRequest>(
      std::nullopt, true, Vestra::Callback<NetResponse>(this, [this, callBack](const NetResponse& answer) {
        // After a refusal callBack is never called, and the former ids stay as they were.
        if (!answer.Response) return;
        OpenSession(*answer.Response);
        TheProfile().SetPlayerId(PlayerId.value_or(0));
        callBack(*answer.Response);
      })));
}

void NetworkController::SendRequest(Ptr<Ostrel::Request> request, bool batch, bool now) {
  if (!batch) {
    // What waits in the batch leaves first, which keeps the order of the player's deeds: with A
    // and B waiting, a lone C goes out behind them.
    batching->SendCurrentBatch();
    return network->SendRequest(request);
  }
  batching->DoBatchAction(request);
  if (now || request->IsUrgent) batching->SendCurrentBatch();
}

void NetworkController::SendCurrentBatch() {
  if (batching) batching->SendCurrentBatch();
}

void NetworkController::SendBatchesEveryFrame() {
  During(Phase::EndOfFrame).Add(this, [this] {
    if (batching) batching->SendAll();
  });
}

void NetworkController::CheckFastestServer() {
  if (network) network->CheckFastestServer();
}

DateTime NetworkController::AnswerTime() {
  return Instance && Instance->network ? Instance->network->AnswerTime().ToLocal() : DateTime::Now();
}

void NetworkController::CheckSessionTime() { sessionTimes_->Check(*this); }

void NetworkController::OnPause(bool paused) {
  if (!network || disposed) return;
  if (paused) batching->SendCurrentBatch();
  network->OnPause(paused);
}

void NetworkController::Dispose() {
  // A second call ends here, so the parts are disposed of only once.
  if (std::exchange(disposed, true)) return;
  // Waiting requests go out while the network still works, and only if a session was opened.
  if (batching && sessionId) batching->SendAll();
  if (network) network->Dispose();
  VorskMessenger->Dispose();
}

std::string NetworkController::CalchHash(std::string_view input) { return ToHex(Md5(input)); }
std::string NetworkController::CalchHashSha1(std::string_view input) { return ToHex(Sha1(input)); }
std::string NetworkController::GetHashedName(std::string_view fileName) {
  return HashedName(fileName, Vestra::Settings::Get().contentNameSalt);
}

}  // namespace Ostrel
