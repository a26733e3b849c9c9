#pragma once

#include "city/net/batching.h"
#include "city/net/network.h"
#include "core/results/request_result.h"
#include "core/results/singletons.h"

namespace Ostrel {

class NetworkRequest;
class SessionTimes;
class VorskMessenger;

// The city game's way to its server: the session, and everything that is sent within it.
class NetworkController final : public Vestra::SingletonBehaviour<NetworkController> {
 public:
  static void Describe(platform::Description<NetworkController>);
  NetworkController();
  ~NetworkController() override;

  const platform::Ptr<Ostrel::VorskMessenger> VorskMessenger;  // what the server tells by itself
  platform::Ptr<NetworkRequest> Request;                       // one operation for each simple call

  std::optional<int> PlayerId;
  const std::optional<std::string>& SessionId() const { return sessionId; }
  bool Initialized() const { return static_cast<bool>(network); }
  bool IsSlowNetwork() const { return network && network->IsSlowNetwork(); }
  bool IsInProgress() const { return network && network->IsInProcess(); }
  int NextMsgIndex() { return ++msgidx; }
  // In local time: when the server gave the answer that is being read; now, when none is.
  static platform::DateTime AnswerTime();
  Network& Transport() const { return *network; }

  // --- The session

  // The whole city, or nothing when the server refused.
  platform::Ptr<Vestra::RequestResult<std::optional<platform::JsonObject>>> InitSession(
      std::string_view platformId, std::optional<platform::DateTime> testDateTime = {});
  // The game begins anew when the server says that the tutorial has been completed.
  void CheckRequest();
  void InitSuperSession(Vestra::Callback<platform::JsonObject> callBack);
  void CheckFastestServer();
  void CheckSessionTime();
  void Dispose();

  // --- Requests

  // It joins the current batch, which an urgent one takes along at once. Without a batch it goes alone, right
  // behind the current one.
  void SendRequest(platform::Ptr<Ostrel::Request> request, bool batch = true, bool now = false);
  template <class TResult>
  platform::Stream<TResult> ObserveRequest(platform::Ptr<JsonRequest<TResult>> request) {
    const auto results = request->ObserveDeserialized();
    SendRequest(request);
    return results;
  }
  void SendCurrentBatch();
  // For a server inside the program: it costs nothing to ask, and a deed that waits can be lost.
  void SendBatchesEveryFrame();

  // --- Digests, as small hexadecimal digits

  static std::string CalchHash(std::string_view input);      // MD5
  static std::string CalchHashSha1(std::string_view input);  // SHA-1
  static std::string GetHashedName(std::string_view fileName);

 private:
  void InitDeps();
  void OpenSession(const platform::JsonObject& response);
  void OnPause(bool paused) override;

  platform::Ptr<Network> network;
  platform::Ptr<BatchingController> batching;
  platform::Ptr<SessionTimes> sessionTimes_;
  int msgidx = 0;
  std::optional<std::string> sessionId;
  bool disposed = false;
};

}  // namespace Ostrel
