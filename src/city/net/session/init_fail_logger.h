#pragma once

#include "core/time/timer_manager.h"
#include "platform/net/reachability_verifier.h"

namespace platform {
class HttpRequest;
}

namespace Ostrel {

class NetworkController;

// Notes why a request does not get through, for the report of a failed start. It does so only for players of
// a test group, and only in starts that follow a complete one.
class InitFailLogger final : public platform::Counted {
 public:
  static constexpr std::string_view INIT_FAIL_STAT = "InitFailStat";    // the player is in the group
  static constexpr std::string_view INIT_STAT_START = "InitStatStart";  // this start counts
  static constexpr std::string_view INIT_SUCCESS = "InitSuccess";       // the last counted start was complete
  static constexpr std::string_view INIT_STAT_RELOAD = "InitStatReload";  // the next one counts again
  static constexpr float CHECKCONNECTION_STAGE = 15;                      // seconds

  explicit InitFailLogger(NetworkController& session);

  const std::string& RequestLog() const { return requestLog; }
  void AddRequestLog(std::string_view msg);
  void LogRequest(const platform::HttpRequest& failed, int count);
  void LogAbortWithError(const platform::HttpRequest* first);
  void ClearLog() { requestLog.clear(); }

  // A slow request: looks soon whether the network leads anywhere.
  void CheckConection();
  void StopCheckConnection();

 private:
  void OnGameLoaded();
  void VerifyReachability();
  void OnStatus(platform::ReachabilityStatus status);

  platform::Ref<NetworkController> session_;
  bool IsLogEnabled = false;
  std::string requestLog;
  platform::Ref<platform::ReachabilityVerifier> reachabilityVerifier;
  std::size_t selectedMethod = 0;
  bool stopCheckConnection = false;
  platform::Ptr<Vestra::TimerManager::Timer> checkConnectionTimer;
};

}  // namespace Ostrel
