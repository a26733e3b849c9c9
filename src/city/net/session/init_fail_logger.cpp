#include "city/net/session/init_fail_logger.h"

#include <algorithm>

#include "city/net/network_controller.h"
#include "city/profile/profile_controller.h"
#include "core/behaviours/game_load.h"
#include "platform/files/key_value_file.h"
#include "platform/net/http_request.h"

namespace Ostrel {

using namespace platform;
using Vestra::GameLoad;

InitFailLogger::InitFailLogger(NetworkController& session) : session_(session) {
  KeyValueFile& notes = Preferences();
  IsLogEnabled = notes.GetInt(INIT_FAIL_STAT) > 0 && notes.GetInt(INIT_SUCCESS, 1) > 0;
  if (IsLogEnabled) notes.Set(INIT_SUCCESS, 0);
  notes.Set(INIT_STAT_START, IsLogEnabled ? 1 : 0);
  if (!IsLogEnabled && notes.GetInt(INIT_STAT_RELOAD) > 0) {
    notes.Set(INIT_STAT_START, 1);
    notes.Set(INIT_STAT_RELOAD, 0);
  }
  notes.Flush();
  GameLoad::Instance->OnGameLoaded.Add(this, &InitFailLogger::OnGameLoaded);
}

void InitFailLogger::OnGameLoaded() {
  const auto profile = ProfileController::Instance;
  const bool inGroup = profile && std::ranges::count(profile->TestGroups, TestGroup::InitFailStat) > 0;
  KeyValueFile& notes = Preferences();
  notes.Set(INIT_FAIL_STAT, inGroup ? 1 : 0);
  if (notes.GetInt(INIT_STAT_START) < 1) {
    notes.Set(INIT_STAT_START, 1);
    notes.Set(INIT_STAT_RELOAD, 1);
  } else {
    notes.Set(INIT_SUCCESS, 1);
  }
  notes.Flush();
}

void InitFailLogger::AddRequestLog(std::string_view msg) {
  if (IsLogEnabled) requestLog.append("\n").append(msg).append("\n");
}

void InitFailLogger::LogRequest(const HttpRequest& failed, int count) {
  AddRequestLog(
      Format("\nrequest failed count = {} currentHttpRequest.State = {}", count, ToText(failed.State())));
  if (failed.State() == HttpState::Finished) {
    AddRequestLog(
        Format("currentHttpRequest.Response.IsSuccess = {}", failed.HasSucceeded() ? "True" : "False"));
  }
}

void InitFailLogger::LogAbortWithError(const HttpRequest* first) {
  AddRequestLog("AbortWithError");
  if (!first || first->ErrorText().empty()) return;
  AddRequestLog("firstHttpRequest.Exception.Message = " + first->ErrorText());
  AddRequestLog("firstHttpRequest.Exception.exceptionInfo = " + first->SocketError());
}

void InitFailLogger::CheckConection() {
  if (!IsLogEnabled) return;
  checkConnectionTimer =
      GameLoad::Instance->TimerManager->MakeTimer(TimeSpan::Seconds(CHECKCONNECTION_STAGE));
  checkConnectionTimer->OnTimer.Add(this, &InitFailLogger::VerifyReachability);
}

void InitFailLogger::StopCheckConnection() {
  if (!IsLogEnabled) return;
  stopCheckConnection = true;
  if (const auto timer = std::exchange(checkConnectionTimer, nullptr)) timer->Stop(false);
}

void InitFailLogger::VerifyReachability() {
  checkConnectionTimer = nullptr;
  stopCheckConnection = false;
  if (!reachabilityVerifier) {
    reachabilityVerifier = session_->Object().FindOrAdd<ReachabilityVerifier>();
    reachabilityVerifier->StatusChanged.Add(this, &InitFailLogger::OnStatus);
  }
  selectedMethod = 0;
  reachabilityVerifier->method = DetectionMethod::DeviceDefault;
  reachabilityVerifier->Verify();
}

// One way to find out may be blocked where another is not.
void InitFailLogger::OnStatus(ReachabilityStatus status) {
  AddRequestLog(Format("{} Status = {}", ToText(reachabilityVerifier->method), ToText(status)));
  const bool failed =
      status != ReachabilityStatus::PendingVerification && status != ReachabilityStatus::NetVerified;
  if (!failed || stopCheckConnection) return;
  const auto methods = ValuesOf<DetectionMethod>();
  if (++selectedMethod >= methods.size()) return;
  reachabilityVerifier->method = methods[selectedMethod];
  reachabilityVerifier->Verify();
}

}  // namespace Ostrel
