#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// The frames of the WebSocket protocol, version 13.
struct WebSocketFrame {
  enum class Kind { Text = 1, Binary = 2, Close = 8, Ping = 9, Pong = 10 };
  Kind kind = Kind::Text;
  std::string content;
};

// A client must mask what it sends.
std::string WriteFrame(const WebSocketFrame& frame, const std::uint32_t* mask);

// Puts whole messages together as their bytes arrive.
class WebSocketReader {
 public:
  // Clients' frames are masked, a server's are not.
  explicit WebSocketReader(bool expectsMask) : expectsMask_(expectsMask) {}

  // What these bytes completed. A breach of the protocol, and a message that is too long, raise.
  std::vector<WebSocketFrame> Take(std::string_view bytes);

 private:
  bool TakeFrame(std::vector<WebSocketFrame>& whole);

  const bool expectsMask_;
  std::string unread_;
  WebSocketFrame begun_;  // of several frames
  bool isBegun_ = false;
};

// What a server answers to the key of a client that wants a WebSocket.
std::string AcceptOfKey(std::string_view key);

}  // namespace platform
