/*
 * Passes user, session, messages and keys on to the crash reports once Firebase is ready.
 * Everything that is written asks CrashReports first and is skipped while that is empty. On start
 * a task checks Firebase and opens this way by setting FirebaseEnabled. The marks are also kept in
 * a list here, and each change writes the whole list under one key.
 */
#include "telemetry/crashlytics_helper.h"

#include <algorithm>

#include "platform/device/services.h"
#include "platform/object/described.h"
#include "platform/text/texts.h"
#include "telemetry/analytics/analytics_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(CrashlyticsHelper) { BASE(Component); }

namespace {
constexpr std::string_view markersKey = "Markers";
}

Ref<Telemetry> CrashlyticsHelper::CrashReports() {
  const Ref<Services> services = Services::Instance();
  return FirebaseEnabled && services ? services->telemetry : nullptr;
}

void CrashlyticsHelper::OnWake() {
  SingletonBehaviour::OnWake();
  Object().SurviveLoads();
}

void CrashlyticsHelper::OnStart() { WaitForFirebase().OwnedBy(this); }

Task<> CrashlyticsHelper::WaitForFirebase() {
  const Ref<Services> services = Services::Instance();
  // The flag is static, so a later instance finds it set and does not check again.
  if (!services || FirebaseEnabled) co_return;
  const std::string problem = co_await services->telemetry->CheckFirebase();
  if (!problem.empty()) {
    LogError("Could not resolve all Firebase dependencies: {}", problem);
    // The flag stays false, so reports remain switched off after a failed check.
    co_return;
  }
  services->telemetry->SetFirebaseCollection(true);
  AnalyticsController::SetCommonParameters_Firebase();
  // Set last, so that nobody gets the reports before collection is on and the common parameters
  // are set.
  FirebaseEnabled = true;
}

void CrashlyticsHelper::SetUserId(std::string_view userId) {
  const auto reports = CrashReports();
  if (!reports) return;
  reports->SetCrashKey("Device Id", TheDevice().uniqueId);
  reports->SetCrashUser(userId);
}

void CrashlyticsHelper::SetSessionId(std::string_view sessionId) { SetCustomKey("Session Id", sessionId); }

void CrashlyticsHelper::Log(std::string_view message) {
  if (const auto reports = CrashReports()) reports->LogForCrash(message);
}

void CrashlyticsHelper::SetCustomKey(std::string_view key, std::string_view value) {
  if (const auto reports = CrashReports()) reports->SetCrashKey(key, value);
}

void CrashlyticsHelper::AddMarker(std::string_view key) {
  // A mark is held once however often it is added, so a single RemoveMarker takes it away. Adding
  // "bank" and "quest" shows "bank, quest".
  if (std::ranges::find(markers_, key) != markers_.end()) return;
  markers_.emplace_back(key);
  ShowMarkers();
}

void CrashlyticsHelper::RemoveMarker(std::string_view key) {
  if (std::erase(markers_, key) > 0) ShowMarkers();
}

void CrashlyticsHelper::ShowMarkers() { SetCustomKey(markersKey, platform::Joined(markers_, ", ")); }

}  // namespace Vestra
