#include "platform/net/web_socket.h"

#include <map>

#include "platform/loop/waits.h"
#include "platform/net/reachability.h"
#include "platform/net/wire.h"

namespace platform {

namespace {

std::map<std::uint64_t, Ref<WebSocket>>& Sockets() {
  static std::map<std::uint64_t, Ref<WebSocket>> sockets;
  return sockets;
}

}  // namespace

struct WebSocketNews {
  static void Open(WebSocket& socket) {
    socket.open_ = true;
    socket.Opened();
  }
  static void End(WebSocket& socket, const std::string& error) {
    Sockets().erase(socket.number_);
    socket.open_ = false;
    socket.Ended(error);
  }
};

WebSocket::WebSocket(std::string_view address) : WebSocket(internal::NextWireNumber()) {
  const auto parsed = HttpAddress::Parse(address);
  if (parsed && IsNetworkReachable()) {
    internal::OpenWebSocket(number_, *parsed);
  } else {
    InNextFrame(this, [this, error = parsed ? "there is no network" : "this is no address"] {
      WebSocketNews::End(*this, error);
    });
  }
}

WebSocket::WebSocket(std::uint64_t visitor) : number_(visitor) { Sockets()[number_] = *this; }

WebSocket::~WebSocket() { Close(); }

void WebSocket::Send(std::string text) { internal::SendOnWebSocket(number_, std::move(text)); }

void WebSocket::Close() {
  if (Sockets().erase(number_) == 0) return;
  open_ = false;
  internal::CloseWebSocket(number_);
}

namespace {
Ptr<WebSocket> Find(std::uint64_t number) {
  const auto found = Sockets().find(number);
  return found == Sockets().end() ? nullptr : Ptr<WebSocket>(found->second);
}
}  // namespace

void internal::OnWebSocketOpen(std::uint64_t number) {
  if (const auto socket = Find(number)) WebSocketNews::Open(*socket);
}
void internal::OnWebSocketText(std::uint64_t number, const std::string& text) {
  if (const auto socket = Find(number)) socket->Received(text);
}
void internal::OnWebSocketEnd(std::uint64_t number, const std::string& error) {
  if (const auto socket = Find(number)) WebSocketNews::End(*socket, error);
}

}  // namespace platform
