/*
 * Carries texts between a WebSocket and its other end, which is either a line on the network or a
 * second WebSocket in this program. Both kinds stand in one map by number: news comes with a
 * number, and what finds no entry there is dropped, so nothing is heard after Close. A partner_ of
 * 0 means the network; otherwise texts and ends go to the partner's number in a later frame.
 */
#include "platform/net/web_socket.h"

#include <map>

#include "platform/loop/waits.h"
#include "platform/net/http_hosts.h"
#include "platform/net/reachability.h"
#include "platform/net/wire/wire.h"

namespace platform {

namespace {

std::map<std::uint64_t, Ref<WebSocket>>& Sockets() {
  static std::map<std::uint64_t, Ref<WebSocket>> sockets;
  return sockets;
}

Ptr<WebSocket> Find(std::uint64_t number) {
  const auto found = Sockets().find(number);
  return found == Sockets().end() ? nullptr : Ptr<WebSocket>(found->second);
}

}  // namespace

struct WebSocketNews {
  // The visitor takes the number set aside for it and has the opener as its partner: if the opener
  // is 7 with partner 8, the visitor is 8 with partner 7. Welcome runs before Open, so the service
  // has added its listeners by the time the opener hears that it is open.
  static void Meet(WebSocket& socket, const Ref<HttpService>& service, const std::string& target) {
    if (!service) return End(socket, "nobody answers");
    const auto visitor = New<WebSocket>(socket.partner_);
    visitor->partner_ = socket.number_;
    visitor->open_ = true;
    service->Welcome(visitor, target);
    Open(socket);
  }
  static void Open(WebSocket& socket) {
    socket.open_ = true;
    socket.Opened();
  }
  static void End(WebSocket& socket, const std::string& error) {
    // Out of the map first: a Close from a listener, or later from the destructor, then finds
    // nothing and tells the other end nothing more.
    Sockets().erase(socket.number_);
    socket.open_ = false;
    socket.Ended(error);
  }
};

WebSocket::WebSocket(std::string_view address) : WebSocket(internal::NextWireNumber()) {
  const auto parsed = HttpAddress::Parse(address);
  if (parsed && IsNetworkReachable()) {
    if (const auto service = internal::ServiceOf(parsed->host)) {
      partner_ = internal::NextWireNumber();
      InNextFrame(this,
                  [this, service, target = parsed->target] { WebSocketNews::Meet(*this, service, target); });
    } else {
      internal::OpenWebSocket(number_, *parsed);
    }
  } else {
    // Told a frame later, because nobody can have added a listener to Ended while the constructor
    // still runs.
    InNextFrame(this, [this, error = parsed ? "there is no network" : "this is no address"] {
      WebSocketNews::End(*this, error);
    });
  }
}

WebSocket::WebSocket(std::uint64_t visitor) : number_(visitor) { Sockets()[number_] = *this; }

WebSocket::~WebSocket() { Close(); }

void WebSocket::Send(std::string text) {
  if (partner_ == 0) return internal::SendOnWebSocket(number_, std::move(text));
  // The number travels and not a pointer, since the other end may be gone by then. A text sent
  // right after construction needs Meet to have run first, so the order of what is asked for the
  // next frame matters here.
  InNextFrame(Program(), [to = partner_, text = std::move(text)] { internal::OnWebSocketText(to, text); });
}

void WebSocket::Close() {
  if (Sockets().erase(number_) == 0) return;
  open_ = false;
  if (partner_ == 0) return internal::CloseWebSocket(number_);
  InNextFrame(Program(), [to = partner_] { internal::OnWebSocketEnd(to, ""); });
}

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
