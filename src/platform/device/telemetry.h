#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/device/service_script.h"

namespace platform {

class ServiceMemory;

// Everything that the game tells others about itself: analytics, attribution, crash reports. It only leaves
// the game; the few things that can be read back stand here. Tests read the script's journal.
class Telemetry final : public Counted {
 public:
  Telemetry(Ptr<ServiceScript> script, Ptr<ServiceMemory> memory);

  // Decides over Firebase and the crash reports: the empty text when both are available, else the reason.
  Task<std::string> CheckFirebase();
  void SetFirebaseCollection(bool on);
  void SetFirebaseUser(std::string_view id);
  void SetFirebaseProperty(std::string_view name, std::string_view value);
  void SendToFirebase(std::string_view event, const EventValues& values = {});

  // The event analytics with its properties.
  void Track(std::string_view event, const EventValues& values = {});
  // The service itself counts such an event once per check id.
  void TrackFirst(std::string_view event, const EventValues& values, std::string_view checkId = {});
  // They change with every event, so the device keeps them once in a while: over restarts, none on a fresh
  // one.
  const std::optional<EventValues>& SuperProperties() const { return superProperties_; }
  void SetSuperProperties(EventValues all);
  void SetUser(const EventValues& values);
  void SetUserOnce(const EventValues& values);
  void AddToUser(const EventValues& numbers);
  void LogIn(std::string_view account);
  void SetAutoTrack(int kinds);
  void CalibrateClock(std::string_view server);
  std::string DeviceId() const;

  // Attribution and app events.
  void SendToKochava(std::string_view event, const EventValues& values = {});
  void SendPurchaseToKochava(std::string_view product, double dollars);
  void SendToAdjust(std::string_view token);
  void SendToFacebook(std::string_view event, const EventValues& values = {}, std::optional<float> sum = {});

  // Crash reports.
  void SetCrashKey(std::string_view key, std::string_view value);
  void SetCrashUser(std::string_view id);
  void LogForCrash(std::string_view line);
  void ReportError(std::string_view text, std::string_view stack);

 private:
  void Send(std::string_view call, std::string_view name, const EventValues& values);
  void KeepSuperProperties();

  Ptr<ServiceScript> script_;
  Ptr<ServiceMemory> memory_;
  std::optional<EventValues> superProperties_;
  Ptr<Tie> keepsSoon_;
};

}  // namespace platform
