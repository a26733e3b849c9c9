/*
 * Keeps one report line in the preferences, so that it outlives a reload, and sends it to Kibana
 * later. Both Add methods go through TrySetMessage, which stores the text as JSON together with
 * the time and ids of that moment. TrySendLogs reads it back, and Send clears it only after
 * success. There is room for a single line.
 */
#include "telemetry/delayed_log_sender.h"

#include "city/windows/loading/loader_manager.h"
#include "core/behaviours/game_load.h"
#include "core/time/time_manager.h"
#include "platform/data/json_object.h"
#include "platform/files/key_value_file.h"
#include "platform/object/places.h"
#include "telemetry/kibana_logger.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view ForceReloadMessage = "ForceReloadMessage";

void Store(std::string_view text) {
  Preferences().Set(ForceReloadMessage, text);
  // Written out at once, because the program may be about to reload. Storing empty text is how the
  // line is cleared.
  Preferences().Flush();
}

// The time is stored as Unix seconds.
JsonObject ToStored(const LogMeta& meta) {
  const JsonObject stored{{"time", Vestra::TimeManager::DateTimeToTimestamp(meta.Time)}};
  // Ids that are not known are left out, so FromStored can tell a missing id from an empty one.
  if (meta.PlayerId) stored.Set("playerId", *meta.PlayerId);
  if (meta.PlatformId) stored.Set("platformId", *meta.PlatformId);
  if (meta.SessionId) stored.Set("sessionId", *meta.SessionId);
  return stored;
}
LogMeta FromStored(const JsonObject& stored) {
  LogMeta meta{.Time = Vestra::TimeManager::TimestampToDateTime(stored["time"].AsWhole()),
               .PlayerId = stored.GetInt("playerId")};
  if (stored.Contains("platformId")) meta.PlatformId = stored.GetText("platformId");
  if (stored.Contains("sessionId")) meta.SessionId = stored.GetText("sessionId");
  return meta;
}

// Of the loading screen that is shown; empty without one.
std::string LoadingTag() { return Vestra::GameLoad::Instance ? TheLoader().GetTag() : ""; }

struct StoredLine {
  std::string message;
  std::optional<LogMeta> meta;
};

// What is no JSON is the line itself.
StoredLine Read(const std::string& stored) {
  JsonObject object;
  try {
    object = JsonObject::Parse(stored);
  } catch (const Error&) {
    // The line is still sent, just without meta.
    return {stored, {}};
  }
  StoredLine line{object.GetText("message"), {}};
  const auto meta = object.GetObject("meta");
  if (!meta) return line;
  // Meta that cannot be read costs only itself: the error is logged and the message still goes
  // out.
  try {
    line.meta = FromStored(*meta);
  } catch (const Error& error) {
    LogError(
        "DelayedLogSender: TrySendAndClear: Exception on parsing saved {} - probably structure changed in "
        "new "
        "client version, discarding saved data. Exception: {}",
        meta->ToJson(), error.what());
  }
  return line;
}

}  // namespace

void DelayedLogSender::AddForceReloadLog(std::string_view msg, NetStatus status, std::string_view method,
                                         std::string_view exceptionInfo) {
  TrySetMessage(Fill("ForceReload [{0}] {1}\n[{2}]\n{3}", status, msg, method, exceptionInfo));
}
void DelayedLogSender::AddContactUsLog(std::string_view msg, NetStatus status) {
  TrySetMessage(Fill("ContactUs [{0}] {1}", status, msg));
}

// A line that is stored stays until it has been sent.
void DelayedLogSender::TrySetMessage(std::string text) {
  // A newer message is dropped here, not queued, so the first cause is the one that survives.
  if (sending_ || !Preferences().GetText(ForceReloadMessage).empty()) return;
  // The tag is added now because another loading screen, or none, may be shown when the line is
  // sent.
  if (const std::string tag = LoadingTag(); !tag.empty()) text += "\nLoading tag: " + tag;
  Store(JsonObject{{"message", text}, {"meta", ToStored(LogMeta::CreateDefault())}}.ToJson());
}

void DelayedLogSender::TrySendLogs() {
  const std::string stored = Preferences().GetText(ForceReloadMessage);
  if (!stored.empty() && KibanaLogger::Instance) Send(stored).OwnedBy(KibanaLogger::Instance);
}

Task<> DelayedLogSender::Send(std::string stored) {
  sending_ = true;
  // Resets the flag on every way out, also when sending throws.
  const Finally done([this] { sending_ = false; });
  StoredLine line = Read(stored);
  // On failure the stored line stays, and the next TrySendLogs tries it again.
  if (co_await KibanaLogger::Instance->Send(std::move(line.message), LogLevel::error, std::move(line.meta))) {
    Store("");
  }
}

}  // namespace Ostrel
