#pragma once

#include <map>
#include <string>
#include <string_view>

#include "platform/data/json_object.h"
#include "platform/net/web_socket.h"

namespace platform {

// The packets of Engine.IO 4 and Socket.IO 5, as far as events with JSON need them.
struct SocketIoPacket {
  enum class Kind { Open, Ping, Connected, Event, Answer, Refused, Closed, Other } kind = Kind::Other;
  JsonArray arguments;  // of an event: its name first
  int answer = -1;      // the number that an event wants an answer under, or that this answers
};
// What is no packet raises.
SocketIoPacket ReadSocketIo(std::string_view text);
std::string WriteSocketIoEvent(std::string_view event, const JsonValue& argument, int answer);

// Events to and from a server by name, over a WebSocket. It does not connect again by itself.
class SocketIo final : public Counted {
 public:
  // "http://host/socket.io/"
  explicit SocketIo(std::string_view address);

  Event<std::string, JsonArray> Received;  // the event's name, and its arguments
  Event<std::string> Failed;               // an attempt that failed, or a connection that broke: once

  // What is sent before the connection stands waits for it. The answer comes with its arguments.
  template <class Owner, class F>
  void Emit(std::string_view event, const JsonValue& argument, Owner* owner, F answered) {
    const int number = ++lastAnswer_;
    answers_[number].Add(owner, std::move(answered));
    Send(WriteSocketIoEvent(event, argument, number));
  }
  void Emit(std::string_view event, const JsonValue& argument) {
    Send(WriteSocketIoEvent(event, argument, -1));
  }

  void Close();

 private:
  void Send(std::string packet);
  void Take(const std::string& text);
  void Fail(const std::string& error);

  Ptr<WebSocket> socket_;
  std::map<int, Event<JsonArray>> answers_;
  std::vector<std::string> unsent_;
  int lastAnswer_ = 0;
  bool connected_ = false;
};

}  // namespace platform
