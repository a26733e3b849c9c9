/*
 * Fetches one file by trying root after root, in several rounds with a pause between them.
 * WaitRequest runs the rounds, and TryRoot makes a single attempt, watches its bytes and hands the
 * finished request to ProcessDoneRequest of the derived class. Each attempt is also traced in
 * HaulProgressor, where it must end as failed unless it was accepted. Errors of all attempts
 * gather in _errorsLog for the one report at the end.
 */
#include "city/config/download/request_helper.h"

#include "city/config/download/haul_progressor.h"
#include "city/config/download/outer_site.h"
#include "city/net/network_controller.h"
#include "city/profile/profile_controller.h"
#include "platform/loop/frame.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using Vestra::Report;

namespace {
const BundlesData& Limits() { return OuterSite::Instance().BundlesData; }
}  // namespace

Task<bool> RequestHelper::WaitRequest() {
  _startTime = RealTime();
  for (_retryIdx = 0; _retryIdx < Limits().RetryCountOrDefault(); ++_retryIdx) {
    lastWaitTime_ = 0;
    while (const std::string* root = roots_.Next()) {
      if (co_await TryRoot(*root)) co_return true;
    }
    // The pause is measured from the start of the last wait, not from its end. With a retry
    // timeout of 5 seconds, a root that refused after 1 second leaves 4 to wait.
    co_await UnscaledSeconds(Limits().RetryTimeoutOrDefault() -
                             static_cast<float>(UnscaledGameTime() - lastWaitTime_));
  }
  ReportFailure();
  co_return false;
}

// The root is taken by value because the coroutine needs it after the caller's expression is gone.
Task<bool> RequestHelper::TryRoot(std::string root) {
  const auto request = New<HttpRequest>(root + _requestName);
  const auto item = HaulProgressor::TraceRequest(request, _requestName, _requestLength);
  // This runs on every way out, also when the task is destroyed in the middle of a wait, so the
  // item does not stay in the progress.
  const Finally finish([item] {
    const bool isStopped = !item->Request->IsDone() && item->ErrorMessage.empty();
    if (isStopped) item->Abort("stopped");  // it would run on, and count as done
    item->Dispose();
  });
  request->Send();
  for (std::uint64_t received = 0;; received = request->Received()) {
    lastWaitTime_ = UnscaledGameTime();
    const double limit = lastWaitTime_ + Limits().ProgressTimeoutOrDefault();
    // New bytes do not end the wait; they are looked at when the limit is reached. With 5 seconds,
    // a download that stalls just after a window opens is given up at the end of the next one,
    // after nearly 10.
    co_await Until([&] { return request->IsDone() || UnscaledGameTime() >= limit; });
    if (request->IsDone()) break;
    if (request->Received() != received) continue;
    ErrorLog(*request, "WaitRequest", "progress",
             Format("no progress - retrying: downloaded={}", request->Received()));
    item->Abort("no progress");
    co_return false;
  }
  if (ProcessDoneRequest(*request)) co_return true;
  LogWarning("Request: WaitRequest({}): failed - retrying", request->Address());
  // The request may have succeeded with content that was not accepted. The message marks the item
  // as failed, so its expected size stays for the next root.
  item->Abort("failed");
  co_return false;
}

const std::string* RequestHelper::GetData(const HttpRequest& request) {
  if (HandleRequestError(request, "GetData")) return nullptr;
  Log("Request: GetData '{}' success", request.Address());
  // The pointer leads into the answer of the request and must not outlive it.
  return &request.Answer().body;
}

bool RequestHelper::HandleRequestError(const HttpRequest& request, std::string_view handlerName) {
  if (request.HasSucceeded()) return false;
  if (request.IsRefused()) {
    ErrorLog(request, handlerName, "http",
             Format("HTTP/1.1 {} {}", request.Answer().status, request.Answer().message));
  } else {
    ErrorLog(request, handlerName, "network", request.ErrorText());
  }
  return true;
}

void RequestHelper::ErrorLog(const HttpRequest& request, std::string_view handlerName,
                             std::string_view errorType, std::string_view errorMessage) {
  // The profile is only asked when its controller exists; without a player the brackets in the
  // line stay empty.
  const auto player = ProfileController::Instance ? TheProfile().PlayerId : std::nullopt;
  const std::string line = Format("{} [{}] ({})[{} retry - passed {} sec]: error({}): {}", handlerName,
                                  player ? std::to_string(*player) : "", request.Address(), _retryIdx,
                                  static_cast<int>(RealTime() - _startTime), errorType, errorMessage);
  _errorsLog.append(line) += '\n';
  LogWarning("{}", line);
}

void RequestHelper::ReportFailure() const {
  // Failed attempts leave the expected size in place, so it has to be dropped here or the progress
  // would wait for it without end.
  if (HaulProgressor::Instance) HaulProgressor::Instance->StopPreorderRequest(_requestName);
  const std::string limits = Format("{} retries - timeouts {}/{} sec", Limits().RetryCountOrDefault(),
                                    Limits().ProgressTimeoutOrDefault(), Limits().RetryTimeoutOrDefault());
  const std::string reason = Format("#FailedRequest: WaitRequest-2({})[{}]: failed on every url/retry\n{}",
                                    _requestName, limits, _errorsLog);
  // On a slow network failure is only a warning; without a network controller it is reported as an
  // error.
  const bool isSlow = NetworkController::Instance && NetworkController::Instance->IsSlowNetwork();
  isSlow ? Report::Warn(reason) : Report::Error(reason);
}

}  // namespace Ostrel
