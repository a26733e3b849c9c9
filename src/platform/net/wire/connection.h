#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/net/http_message.h"

namespace platform::internal {

struct ConnectionEnd {
  enum class Why { Closed, CannotConnect, Broken, Silent } why = Why::Closed;
  std::string text;  // for people
  std::string name;  // "ConnectionRefused"
};

// Bytes to and from another machine, plain or secure. It lives on the network's thread, and the class above
// it says what the bytes mean. That one may delete itself in any of these calls.
class Connection {
 public:
  Connection() = default;
  Connection(const Connection&) = delete;
  Connection& operator=(const Connection&) = delete;
  virtual ~Connection() { HangUp(); }

  void Open(const HttpAddress& address);  // https and wss are secure, with a checked certificate
  void Take(int socket);                  // one that somebody else opened to us
  void TakeOver(Connection& other);       // from now on its bytes come here
  void Write(std::string bytes);
  void CloseAfterWriting();  // nothing more is told, but what was written still leaves
  void HangUp();             // nothing more is told

  // The end when nothing comes for so long. 0: never.
  void SetPatience(int seconds);

 protected:
  virtual void OnOpen() = 0;
  virtual void OnBytes(std::string_view bytes) = 0;
  virtual void OnEnd(const ConnectionEnd& end) = 0;

 private:
  class Line;
  Line* line_ = nullptr;
  int patience_ = 60;
};

// Waits for connections to this machine's own address. Port 0 takes a free one. Returns the port; raises when
// it is taken.
class Listener {
 public:
  virtual ~Listener() = default;
  virtual void OnSocket(int socket) = 0;  // on the network's thread
};
std::uint16_t StartListening(std::uint64_t number, std::uint16_t port, Listener* listener);  // takes it over
void StopListening(std::uint64_t number);

}  // namespace platform::internal
