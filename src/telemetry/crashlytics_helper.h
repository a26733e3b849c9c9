#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/results/singletons.h"
#include "platform/loop/task.h"

namespace platform {
class Telemetry;
}

namespace Vestra {

// The way to the crash reports. They say who played, and which marks the program had set. What is told before
// the service is ready is lost, except for the marks.
class CrashlyticsHelper final : public SingletonBehaviour<CrashlyticsHelper> {
 public:
  static void Describe(platform::Description<CrashlyticsHelper>);

  static inline bool FirebaseEnabled = false;                // once true it stays so
  static platform::Ref<platform::Telemetry> CrashReports();  // empty before that

  void SetUserId(std::string_view userId);
  void SetSessionId(std::string_view sessionId);
  void Log(std::string_view message);
  void SetCustomKey(std::string_view key, std::string_view value);

  void AddMarker(std::string_view key);
  void RemoveMarker(std::string_view key);

 private:
  void OnWake() override;
  void OnStart() override;
  platform::Task<> WaitForFirebase();
  void ShowMarkers();

  std::vector<std::string> markers_;
};

}  // namespace Vestra
