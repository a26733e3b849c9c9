#pragma once

#include "city/net/net_status.h"
#include "core/results/singletons.h"
#include "platform/loop/task.h"

namespace Ostrel {

// Keeps one line about what ended the game, and sends it at the next start.
class DelayedLogSender final : public Vestra::Singleton<DelayedLogSender> {
 public:
  void AddForceReloadLog(std::string_view msg, NetStatus status, std::string_view method,
                         std::string_view exceptionInfo = {});
  void AddContactUsLog(std::string_view msg, NetStatus status);
  void TrySendLogs();

 private:
  void TrySetMessage(std::string text);
  platform::Task<> Send(std::string stored);

  bool sending_ = false;
};

}  // namespace Ostrel
