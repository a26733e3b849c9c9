/*
 * Keeps messages in memory until their time comes and then writes them to the log. Send starts one
 * job that looks through the list once a second and ends when the list is empty.
 */
#include "platform/device/notifications.h"

#include <algorithm>

namespace platform {

void Notifications::AddChannel(std::string_view id, std::string_view name, std::string_view description) {
  script_->Note(
      "notifications.channel",
      {{"id", std::string(id)}, {"name", std::string(name)}, {"description", std::string(description)}});
}

void Notifications::Send(std::string_view channel, std::string_view title, std::string_view text,
                         DateTime time) {
  pending_.push_back({std::string(channel), std::string(title), std::string(text), time});
  script_->Note("notifications.send", {{"text", std::string(text)}, {"time", time}});
  // One job serves all pending messages. A new one is needed only when the last has run out of
  // messages and ended.
  if (!watch_ || !watch_->Running()) watch_ = ShowWhenDue().OwnedBy(this);
}

Task<> Notifications::ShowWhenDue() {
  while (!pending_.empty()) {
    co_await UnscaledSeconds(1);
    // Read once for both passes. With a second reading, a message that fell due in between would
    // be erased without having been shown.
    const DateTime now = DateTime::Now();
    for (const Pending& due : pending_) {
      if (due.time <= now) Log("The device shows: {} {}", due.title, due.text);
    }
    std::erase_if(pending_, [now](const Pending& due) { return due.time <= now; });
  }
}

void Notifications::CancelAll() {
  // The job is left alone: it finds the list empty at its next look and ends.
  pending_.clear();
  script_->Note("notifications.cancel");
}

void Notifications::CancelChannel(std::string_view channel) {
  std::erase_if(pending_, [channel](const Pending& one) { return one.channel == channel; });
  script_->Note("notifications.cancel", {{"channel", std::string(channel)}});
}

void Notifications::AskForToken() {
  // Waiting a frame lets a listener that is added right after the request still hear the token.
  InNextFrame(this, [this] { TokenReceived("local-device"); });
}

}  // namespace platform
