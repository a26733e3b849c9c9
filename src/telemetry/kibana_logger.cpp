/*
 * Sends log lines as JSON requests made by Network. Log and LogOnce both end in Send, which wraps
 * the text with PayloadOf and takes the ids from LogMeta::CreateDefault unless the caller gives
 * its own. The ids come from KibanaLogger::session, so it has to be filled beforehand; those still
 * unknown are left out of the payload.
 */
#include "telemetry/kibana_logger.h"

#include "city/net/network.h"
#include "core/time/time_manager.h"
#include "platform/device/services.h"
#include "platform/net/http_request.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(KibanaLogger) { BASE(Component); }

LogMeta LogMeta::CreateDefault() {
  const KibanaLogger::Session& session = KibanaLogger::session;
  // Filled by position, and LogMeta has PlatformId before SessionId while Session declares them
  // the other way round. Both are optional strings, so a swap would still compile.
  LogMeta meta{DateTime::Now(), session.playerId, session.platformId, session.sessionId};
  const Ref<Services> services = Services::Instance();
  if (!meta.PlatformId && services) meta.PlatformId = services->device->uniqueId;
  return meta;
}

namespace {

JsonObject PayloadOf(std::string_view message, LogLevel level, const LogMeta& meta) {
  const JsonObject data{{"method", "Log"},
                        {"message", message},
                        {"log_level", static_cast<int>(level)},
                        {"timestamp", Vestra::TimeManager::DateTimeToTimestamp(meta.Time)}};
  if (meta.PlayerId) data.Set("game_id", *meta.PlayerId);
  if (meta.PlatformId) data.Set("platform_id", *meta.PlatformId);
  if (meta.SessionId) data.Set("sid", *meta.SessionId);
  return {{"action", "execute"}, {"data", data}};
}

}  // namespace

void KibanaLogger::LogOnce(std::string_view message, std::string_view stackTrace, LogLevel level) {
  std::string text = std::string(message).append("\n").append(stackTrace);
  // Checked before the insert, so after 10,000 different texts even a new one is dropped.
  if (reported_.size() >= mostReported) return;
  if (reported_.insert(std::hash<std::string>()(text)).second) Log(std::move(text), level);
}

void KibanaLogger::Log(std::string message, LogLevel level) { Send(std::move(message), level).OwnedBy(this); }

Task<bool> KibanaLogger::Send(std::string message, LogLevel level, std::optional<LogMeta> meta) {
  if (failedSending_ || onTheirWay_ >= mostOnTheirWay) co_return false;
  // Set ahead of the steps that may raise: if one does, the flag stays up and later calls return
  // false at once.
  failedSending_ = true;
  const Ptr<HttpRequest> request =
      Network::CreateGameRequest(PayloadOf(message, level, meta ? *meta : LogMeta::CreateDefault()));
  platform::Log("[Kibana] >>> [{}] {}", ToText(level), message);
  request->Send();
  failedSending_ = false;  // nothing of this has raised
  ++onTheirWay_;
  // Counts down when the wait raises, too; otherwise such requests would use up the 100 places.
  const Finally arrived([this] { --onTheirWay_; });
  co_await request->Sent();
  co_return request->HasSucceeded();
}

}  // namespace Ostrel
