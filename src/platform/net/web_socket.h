#pragma once

#include <cstdint>
#include <string>

#include "platform/stream/event.h"

namespace platform {

// A lasting connection that carries texts both ways. What it hears is told on the main thread, in a later
// frame.
class WebSocket final : public Counted {
 public:
  explicit WebSocket(std::string_view address);  // "ws://..." or "wss://..."
  explicit WebSocket(std::uint64_t visitor);     // somebody who came to a server of ours
  ~WebSocket() override;

  Event<> Opened;
  Event<std::string> Received;
  Event<std::string> Ended;  // what went wrong; empty when it was closed in order. Not raised after Close.

  void Send(std::string text);  // before it is open the text waits
  void Close();
  bool IsOpen() const { return open_; }

 private:
  friend struct WebSocketNews;

  std::uint64_t number_;
  std::uint64_t partner_ = 0;  // the other end, when that is inside the program
  bool open_ = false;
};

}  // namespace platform
