/*
 * Builds the JSON of a message and delivers its outcome. Answers and errors both end in OnResult,
 * which keeps the result, sends it to the observers and then calls the callback. The derived
 * requests add what the server needs to know of the session and the method.
 */
#include "city/net/base_request.h"

#include "city/net/network_controller.h"
#include "core/behaviours/game_load.h"
#include "core/constants/environment.h"

namespace Ostrel {

using namespace platform;
using Vestra::GameLoad;

// Data is declared before RequestJsonObject and so is initialised first, which lets it be placed
// inside.
BaseRequest::BaseRequest(RequestActionType requestActionType, JsonObject data,
                         Vestra::Callback<NetResponse> callback)
    : Data(std::move(data)),
      RequestJsonObject{{"action", NameOf(requestActionType)}, {"data", Data}},
      callback(std::move(callback)) {}

Stream<NetResponse> BaseRequest::Observe() {
  if (!subject) subject.emplace();
  return *subject;
}

Ptr<NetworkError> BaseRequest::OnResponse(const JsonObject& response) {
  // If this throws, Result is still empty, so the caller can yet deliver an error through OnError.
  const Ptr<NetworkError> error = ProcessResponse(response);
  if (error) {
    OnError(error);
  } else {
    OnResult({.Response = response});
  }
  return error;
}

void BaseRequest::OnError(const Ptr<NetworkError>& error) { OnResult({.Error = error}); }

void BaseRequest::OnResult(NetResponse result) {
  // The first result stands. A failed batch calls OnError on its members without asking which of
  // them have been answered.
  if (Result) return;
  Result = std::move(result);
  if (auto observed = std::exchange(subject, std::nullopt)) {
    Fence([&] {
      observed->Send(*Result);
      observed->Complete();
    });
  }
  callback(*Result);
}

void BaseRequest::AddMandatoryParams(NetworkController& session) {
  Data.Set("platform_id", GameLoad::Instance->PlatformId);
  Data.Set("msgidx", session.NextMsgIndex());
}

void SessionRequest::AddMandatoryParams(NetworkController& session) {
  BaseRequest::AddMandatoryParams(session);
  Data.Set("sid", session.SessionId());
  Data.Set("game_id", session.PlayerId);
}

Request::Request(const RequestMethod& method, JsonObject data, Vestra::Callback<NetResponse> callback)
    : SessionRequest(RequestActionType::execute, std::move(data), std::move(callback)), Method(method) {
  // The outer object was built by the base constructor already; the method still gets into it
  // through Data.
  Data.Add("method", Method.ToString());
}

int BaseRequest::GetDeviceType() { return static_cast<int>(Vestra::BuildConfig::Store); }
std::string BaseRequest::GetPlatform() { return ToText(Vestra::BuildConfig::Store); }

}  // namespace Ostrel
