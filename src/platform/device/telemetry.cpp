/*
 * Notes analytics, attribution and crash calls in the script's journal, each as a name with
 * values. The super properties also live on in ServiceMemory: the constructor reads them,
 * SetSuperProperties replaces them and starts a timer, and KeepSuperProperties writes them back
 * when the timer ends or the application quits. Each value is kept as text beside the name of its
 * kind, so writing and reading must agree on those names.
 */
#include "platform/device/telemetry.h"

#include <array>
#include <charconv>

#include "platform/device/service_memory.h"
#include "platform/scenes/application.h"

namespace platform {

namespace {

constexpr float secondsUntilKept = 5;
// KeepSuperProperties picks the name by the index of the value's type, so the order must be that
// of the alternatives in EventValue. A new alternative needs its name here and a branch in
// Restored, else it comes back empty.
constexpr std::array kindNames{"none", "text", "int", "long", "float", "double", "bool", "date"};

template <class T>
EventValue Number(std::string_view text) {
  // Text that is no number, or one too large for T, leaves the zero. T also decides which
  // alternative of EventValue comes out, so an int does not return as a long.
  T value{};
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value;
}

EventValue Restored(const ServiceMemory::Property& kept) {
  if (kept.kind == "text") return kept.value;
  if (kept.kind == "int") return Number<int>(kept.value);
  if (kept.kind == "long") return Number<std::int64_t>(kept.value);
  if (kept.kind == "float") return Number<float>(kept.value);
  if (kept.kind == "double") return Number<double>(kept.value);
  if (kept.kind == "bool") return kept.value == "True";
  // A date that cannot be read falls through to the empty value, as does a kind without a branch.
  if (DateTime date; kept.kind == "date" && date.Unspell(kept.value)) return date;
  return {};
}

}  // namespace

Telemetry::Telemetry(Ptr<ServiceScript> script, Ptr<ServiceMemory> memory)
    : script_(std::move(script)), memory_(std::move(memory)) {
  // The flag tells properties that were set, even to none at all, from those never set. In the
  // second case the optional stays empty.
  if (memory_->hasSuperProperties) {
    superProperties_.emplace();
    for (const auto& kept : memory_->superProperties) superProperties_->Set(kept.name, Restored(kept));
  }
  // Without this, changes of the last few seconds before the end would be lost, as their timer has
  // not run out.
  Application::OnQuit().Add(this, &Telemetry::KeepSuperProperties);
}

Task<std::string> Telemetry::CheckFirebase() {
  script_->Note("firebase.check");
  const Outcome outcome = co_await script_->Answer("firebase.check");
  // An empty result means success, so a failure without a reason must get a text of its own.
  co_return outcome.IsOk() ? "" : outcome.reason.empty() ? "UnavailableOther" : outcome.reason;
}

void Telemetry::SetFirebaseCollection(bool on) { script_->Note("firebase.collection", {{"on", on}}); }
void Telemetry::SetFirebaseUser(std::string_view id) {
  script_->Note("firebase.user", {{"id", std::string(id)}});
}
void Telemetry::SetFirebaseProperty(std::string_view name, std::string_view value) {
  script_->Note("firebase.property", {{std::string(name), std::string(value)}});
}
void Telemetry::SendToFirebase(std::string_view event, const EventValues& values) {
  Send("firebase.event", event, values);
}

void Telemetry::Track(std::string_view event, const EventValues& values) {
  Send("analytics.track", event, values);
}
void Telemetry::TrackFirst(std::string_view event, const EventValues& values, std::string_view checkId) {
  // The check id becomes part of the call's name: the id "day1" gives "analytics.first(day1)".
  Send(checkId.empty() ? "analytics.first" : "analytics.first(" + std::string(checkId) + ")", event, values);
}

void Telemetry::SetSuperProperties(EventValues all) {
  script_->Note("analytics.superProperties", all);
  superProperties_ = std::move(all);
  // A running timer is not started anew. Ten calls within the five seconds lead to one save, which
  // holds the values of the last call, and steady changes cannot put the save off for ever.
  if (!keepsSoon_) keepsSoon_ = InSeconds(secondsUntilKept, this, [this] { KeepSuperProperties(); });
}

void Telemetry::KeepSuperProperties() {
  // The timer also marks that something is unsaved, so quitting without changes writes nothing. It
  // is set only after superProperties_ got a value, which makes the access below valid.
  if (!keepsSoon_) return;
  keepsSoon_->Cut();
  // Emptied so that the next SetSuperProperties starts a timer again.
  keepsSoon_ = nullptr;
  memory_->hasSuperProperties = true;
  memory_->superProperties.clear();
  for (const auto& [name, value] : *superProperties_) {
    memory_->superProperties.push_back({name, kindNames[value.index()], TextOf(value)});
  }
  memory_->Save();
}

void Telemetry::SetUser(const EventValues& values) { script_->Note("analytics.userSet", values); }
void Telemetry::SetUserOnce(const EventValues& values) { script_->Note("analytics.userSetOnce", values); }
void Telemetry::AddToUser(const EventValues& numbers) { script_->Note("analytics.userAdd", numbers); }
void Telemetry::LogIn(std::string_view account) {
  script_->Note("analytics.logIn", {{"id", std::string(account)}});
}
void Telemetry::SetAutoTrack(int kinds) { script_->Note("analytics.autoTrack", {{"kinds", kinds}}); }
void Telemetry::CalibrateClock(std::string_view server) {
  script_->Note("analytics.clock", {{"server", std::string(server)}});
}
std::string Telemetry::DeviceId() const { return memory_->deviceId; }

void Telemetry::SendToKochava(std::string_view event, const EventValues& values) {
  Send("kochava.event", event, values);
}
void Telemetry::SendPurchaseToKochava(std::string_view product, double dollars) {
  script_->Note("kochava.purchase", {{"product", std::string(product)}, {"dollars", dollars}});
}
void Telemetry::SendToAdjust(std::string_view token) {
  script_->Note("adjust.event", {{"token", std::string(token)}});
}
void Telemetry::SendToFacebook(std::string_view event, const EventValues& values, std::optional<float> sum) {
  // The sum goes into a copy, since the caller's values must not change. Without a sum there is no
  // such entry, which differs from a sum of zero.
  EventValues all = values;
  if (sum) all.Set("sum", *sum);
  Send("facebook.event", event, all);
}

void Telemetry::SetCrashKey(std::string_view key, std::string_view value) {
  script_->Note("crash.key", {{std::string(key), std::string(value)}});
}
void Telemetry::SetCrashUser(std::string_view id) { script_->Note("crash.user", {{"id", std::string(id)}}); }
void Telemetry::LogForCrash(std::string_view line) {
  script_->Note("crash.log", {{"line", std::string(line)}});
}
void Telemetry::ReportError(std::string_view text, std::string_view stack) {
  script_->Note("crash.error", {{"text", std::string(text)}, {"stack", std::string(stack)}});
}

void Telemetry::Send(std::string_view call, std::string_view name, const EventValues& values) {
  // Call and event share one text with a space between, as in "kochava.event start"; whoever
  // searches the journal has to look for both together.
  script_->Note(std::string(call) + " " + std::string(name), values);
}

}  // namespace platform
