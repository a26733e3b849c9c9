#pragma once

#include <string>
#include <vector>

#include "platform/device/service_script.h"

namespace platform {

// Messages that the device shows when the program is away, and those that a server pushes to it.
class Notifications final : public Counted {
 public:
  struct Pending {
    std::string channel, title, text;
    DateTime time;  // local
  };

  explicit Notifications(Ptr<ServiceScript> script) : script_(std::move(script)) {}

  void AddChannel(std::string_view id, std::string_view name, std::string_view description);
  void Send(std::string_view channel, std::string_view title, std::string_view text, DateTime time);
  void CancelAll();  // also those that are shown
  void CancelChannel(std::string_view channel);
  const std::vector<Pending>& All() const { return pending_; }

  // This device's address for push messages comes one frame after somebody asks for it.
  void AskForToken();
  Event<std::string> TokenReceived;
  Event<std::string> MessageReceived;  // who sent it

 private:
  Task<> ShowWhenDue();

  Ptr<ServiceScript> script_;
  std::vector<Pending> pending_;
  Ptr<Job> watch_;
};

}  // namespace platform
