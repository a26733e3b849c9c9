/*
 * Finds the push server through a lookup request, keeps a socket to it and hands its messages to
 * subscribers by type. Init starts the lookup, whose answer gives the address that Connect uses
 * then and on later reconnects. Messages that arrive before login are queued by OnMessage and sent
 * on by OnLoggedIn in their order of arrival. A broken socket ends up in OnError, which reconnects
 * at once or, after a failed attempt, leaves that to the one-minute timer.
 */
#include "city/net/vorsk_messenger.h"

#include "city/net/network_controller.h"
#include "city/net/signed_text.h"
#include "city/profile/profile_controller.h"
#include "city/social/social_controller.h"
#include "core/behaviours/game_load.h"
#include "platform/net/http_request.h"
#include "platform/net/socket_io.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using Vestra::GameLoad;

VorskMessenger::VorskMessenger(NetworkController& session) : session_(session) {}
VorskMessenger::~VorskMessenger() = default;

void VorskMessenger::Init(const JsonObject& profile) {
  const auto dispatcher = profile.GetObject("dispatcher");
  if (!dispatcher) return;
  // Kept in a member because a reconnect has to authenticate with the same values. A session
  // without a player id sends an empty userId.
  authArgs = {{"platform", dispatcher->GetText("platform")},
              {"userId", session_->PlayerId ? std::to_string(*session_->PlayerId) : std::string()},
              {"sig", dispatcher->GetText("token")},
              {"subscribedGroupIds", JsonArray()},
              {"subscribedSubgroupIds", JsonArray()}};
  LookUp(dispatcher->GetText("host")).OwnedBy(this);
  GameLoad::Instance->OnGameLoaded.Add(this, &VorskMessenger::OnGameLoaded);
}

// Without an answer the game goes on without pushed messages.
Task<> VorskMessenger::LookUp(std::string lookupHost) {
  const auto request = New<HttpRequest>("http://" + lookupHost + "/lookup");
  request->Send();
  co_await request->Sent();
  const std::string& body = request->Answer().body;
  if (body.empty()) co_return;
  const auto answer = ParseObject(body);
  if (!answer) co_return Vestra::Report::Error("VorskMessenger: lookup: " + body);
  if (answer->GetText("url").empty()) co_return;
  socketHost = answer->GetText("url") + "/socket.io/";
  Connect();
}

void VorskMessenger::Connect() {
  socket_ = New<SocketIo>(socketHost);
  socket_->Received.Add(this, &VorskMessenger::OnMessage);
  socket_->Failed.Add(this, [this] { OnError(); });
  // Stays true until the answer to authenticate, so OnError can tell a failed attempt from the
  // break of a working connection.
  tryingConnect = true;
  socket_->Emit("authenticate", authArgs, this, [this](const JsonArray& answer) {
    const bool accepted = !answer.IsEmpty() && answer[0].Kind() == JsonKind::Object &&
                          answer[0].AsObject().GetBool("success", false);
    if (accepted) DEBUG_OnConnected();
    tryingConnect = false;
  });
}

void VorskMessenger::Disconnect() {
  // The member is emptied before Close, so a handler that runs during the closing finds no socket,
  // and a second call does nothing.
  if (const auto socket = std::exchange(socket_, nullptr)) socket->Close();
}

void VorskMessenger::OnError() {
  // A failure raised while this call closes or reopens the socket returns here at once.
  if (std::exchange(inError, true)) return;
  const Finally handled([this] { inError = false; });
  // tryingConnect stays true and socket_ becomes null; by that pair OnTimer knows, a minute later,
  // that it has to connect again.
  if (tryingConnect) {
    DEBUG_OnConnectionFail();
    Disconnect();
    return StartTimer();
  }
  // What was sent in the meantime is lost. While the connection keeps breaking the listeners reload once a
  // minute.
  if (timer) {
    needUpdate = true;
  } else {
    OnUpdateData.RaiseFenced();
    StartTimer();
  }
  Disconnect();
  Connect();
}

void VorskMessenger::StartTimer() {
  if (timer) timer->Stop(false);
  timer = GameLoad::Instance->TimerManager->MakeTimer(DeltaTime);
  timer->OnTimer.Add(this, &VorskMessenger::OnTimer);
}

void VorskMessenger::OnTimer() {
  // Cleared first, so that OnError sees no running timer and StartTimer does not stop the one that
  // has just fired.
  timer = nullptr;
  if (std::exchange(needUpdate, false)) {
    OnUpdateData.RaiseFenced();
    StartTimer();
  }
  if (tryingConnect && !socket_) Connect();
}

void VorskMessenger::OnMessage(std::string_view event, const JsonArray& arguments) {
  // The second argument is JSON packed as text, which is why it is parsed once more below.
  if (event != "acceptEvent" || arguments.Size() < 2 || arguments[1].Kind() != JsonKind::Text) return;
  const auto pushed = ParseObject(arguments[1].AsText());
  if (!pushed) return;
  if (readyForActions) {
    Dispatch(*pushed);
  } else {
    savedMessages.push_back(*pushed);
  }
}

void VorskMessenger::Dispatch(const JsonObject& pushed) {
  const auto message = pushed.GetObject("message");
  if (!message) return;
  // A message with an assist_key field counts as that type whatever its type text says. Otherwise
  // an unknown type drops the message.
  MessageType type = MessageType::assist_key;
  if (!message->Contains("assist_key") && !FromName(message->GetText("type"), type)) return;
  if (const auto handlers = Actions.find(type); handlers != Actions.end())
    handlers->second.RaiseFenced(*message);
}

void VorskMessenger::OnGameLoaded() {
  GameLoad::Instance->OnGameLoaded.Remove(this, &VorskMessenger::OnGameLoaded);
  TheSocial().AddOnLoggedIn(this, &VorskMessenger::OnLoggedIn);
}

void VorskMessenger::OnLoggedIn(Socials network, bool success) {
  if (network != Socials::Default || readyForActions) return;
  if (!success) return Vestra::Report::Error();
  // Set before the queue is emptied, so a message that comes from now on goes straight to
  // Dispatch. The queue is moved out first, so handlers cannot change the list being walked.
  readyForActions = true;
  for (const JsonObject& message : std::exchange(savedMessages, {})) Dispatch(message);
}

void VorskMessenger::Dispose() {
  if (const auto running = std::exchange(timer, nullptr)) running->Stop(false);
  Disconnect();
}

}  // namespace Ostrel
