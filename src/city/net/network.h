#pragma once

#include <deque>
#include <vector>

#include "city/net/base_request.h"
#include "city/net/server_description.h"
#include "core/time/timer_manager.h"
#include "platform/loop/task.h"

namespace platform {
class HttpRequest;
}

namespace Ostrel {

class InitFailLogger;

// The way to the game server of the city. It sends one request at a time, signed and masked. The first
// failure ends the connection for good: only a new load of the main scene brings another.
class Network final : public platform::Counted {
 public:
  static constexpr float FIRST_PING_STAGE = 5;  // seconds; then the player sees that the network is slow
  static constexpr float FIRST_PING_STAGE_INIT = 10;
  static constexpr float SECOND_PING_STAGE = 25;  // after the first; then the connection counts as lost
  static constexpr float PING_CHECK_TIME_ON_LOADING = 5;
  static constexpr float PING_CHECK_TIME = 40;
  static constexpr float REQUEST_TIMEOUT = FIRST_PING_STAGE + SECOND_PING_STAGE;
  static constexpr int MostAttempts = 4;

  explicit Network(NetworkController& session);
  ~Network() override;

  void SendRequest(platform::Ptr<BaseRequest> request);
  bool IsInProcess() const { return static_cast<bool>(currentRequest); }
  bool IsSlowNetwork() const { return isSlowNetwork_; }
  platform::DateTime AnswerTime() const { return answerTime_.value_or(platform::DateTime::UtcNow()); }

  // What the player is to be told: the status, a message, more for the developers, and, when the server did
  // not like a request, which one.
  platform::Event<NetStatus, std::string, std::string, platform::Ptr<BaseRequest>> OnNetStatusChange;

  void OnPause(bool paused);
  // What has not been answered yet still goes to the server, ahead of the next session. Nobody hears of it.
  void Dispose();

  // Answers as the server would in the first steps of the tutorial, without any network.
  void ProcessTutorialResponse(const platform::JsonObject& requestJsonObject);

  // --- The server

  static Ostrel::ServerDescription& ServerDescription();
  static std::vector<std::string>& PingServers();  // base addresses; the first that answers wins
  void CheckFastestServer();

  // A signed and masked request, to be sent by the caller.
  static platform::Ptr<platform::HttpRequest> CreateGameRequest(const platform::JsonObject& payload);
  static std::string EncryptData(std::string data);  // masks, and unmasks
  static bool IsResponseError(std::string_view text) { return text.starts_with("<h1>Error</h1>"); }

 private:
  platform::Task<> SendQueue();
  platform::Task<> WaitForServer();
  platform::Task<platform::Ptr<platform::HttpRequest>> Post();
  bool OpensSession() const;  // the current request
  platform::Task<> Ping(std::string server);

  void ProcessResponse(const platform::HttpRequest& answered);
  void ProcessJsonResponse(const platform::JsonObject& response);
  void OnServerError(const platform::Ptr<NetworkError>& error);
  void Fail(const NetworkError& error);
  platform::Ptr<NetworkError> WhyNoAnswer(const platform::HttpRequest& failed) const;

  // The watch over a request: it becomes slow, then the connection counts as lost.
  void OnRequestSent();
  void OnFirstStage();
  void OnSecondStage();
  void AbortWithError();
  void OnResponseReceived(bool good);
  void StartIdlePing();
  void StartRequestTimer(float seconds, void (Network::*stage)());
  void StopTimers();
  void UpdateStatus(NetStatus status, std::string_view exceptionInfo = {});

  platform::Ref<NetworkController> session_;
  std::deque<platform::Ptr<BaseRequest>> requestsQueue;
  platform::Ptr<BaseRequest> currentRequest;
  platform::Ptr<platform::HttpRequest> currentHttpRequest, firstHttpRequest;
  bool gotError = false;
  NetStatus netStatus = NetStatus::Normal;
  bool isSlowNetwork_ = false;
  std::optional<platform::DateTime> answerTime_;  // while an answer is read

  bool GotFastestServer = false;
  int WaitGotFastestServerCount = 0;  // shared by all requests

  platform::Ptr<Vestra::TimerManager::Timer> requestTimer, pingTimer;
  std::optional<platform::DateTime> applicationPauseTime;
  platform::Ptr<InitFailLogger> initFailLogger;
};

}  // namespace Ostrel
