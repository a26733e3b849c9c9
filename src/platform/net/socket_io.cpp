/*
 * Speaks the Socket.IO text protocol over one WebSocket. Once the server has opened, Take asks to
 * join with "40"; until the server confirms, Send keeps packets in unsent_, which then leave in
 * their order. Take also replies to pings, passes events on by name and gives each answer to the
 * handler waiting under its number. A refusal or an end of the connection leads to Fail, which
 * drops the socket before it reports.
 */
#include "platform/net/socket_io.h"

#include <charconv>

#include "platform/net/http_message.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

std::string WebSocketAddress(std::string_view address) {
  std::string changed(address);
  if (changed.starts_with("http")) changed.replace(0, 4, "ws");
  changed += changed.find('?') == std::string::npos ? '?' : '&';
  return changed + "EIO=4&transport=websocket";
}

int TakeNumber(std::string_view& text) {
  // Stays -1 when no digits lead the text, which is then left uncut.
  int number = -1;
  const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
  text.remove_prefix(static_cast<std::size_t>(read.ptr - text.data()));
  return number;
}

}  // namespace

SocketIoPacket ReadSocketIo(std::string_view text) {
  using Kind = SocketIoPacket::Kind;
  if (text.empty()) Raise("An empty packet");
  if (text[0] == '0') return {Kind::Open};
  if (text[0] == '1') return {Kind::Closed};
  if (text[0] == '2') return {Kind::Ping};
  if (text[0] != '4') return {};
  if (text.size() < 2) Raise("A message without a kind");
  const char kind = text[1];
  text.remove_prefix(2);
  if (kind == '0') return {Kind::Connected};
  if (kind == '1') return {Kind::Closed};
  if (kind == '4') return {Kind::Refused};
  if (kind != '2' && kind != '3') return {};
  // In 4312["ok"] the 4 and the 3 are already cut off: 12 is the number and ["ok"] the arguments.
  const int answer = TakeNumber(text);
  return {kind == '2' ? Kind::Event : Kind::Answer, JsonArray::Parse(text), answer};
}

std::string WriteSocketIoEvent(std::string_view event, const JsonValue& argument, int answer) {
  // A negative number means that no answer is expected: 42["name",1] without one, 425["name",1]
  // for number 5.
  const std::string number = answer < 0 ? "" : std::to_string(answer);
  return "42" + number + JsonArray::Of(event, argument).ToJson();
}

SocketIo::SocketIo(std::string_view address) : socket_(New<WebSocket>(WebSocketAddress(address))) {
  socket_->Received.Add(this, &SocketIo::Take);
  socket_->Ended.Add(this, &SocketIo::Fail);
}

void SocketIo::Send(std::string packet) {
  // After Close there is no socket, and packets are dropped.
  if (!socket_) return;
  if (connected_) return socket_->Send(std::move(packet));
  unsent_.push_back(std::move(packet));
}

void SocketIo::Take(const std::string& text) {
  using Kind = SocketIoPacket::Kind;
  SocketIoPacket packet;
  try {
    packet = ReadSocketIo(text);
  } catch (const Error& error) {
    // One unreadable packet is logged and skipped; the connection goes on.
    return LogWarning("The push service sends what nobody understands: {}", error.what());
  }
  switch (packet.kind) {
    case Kind::Open:
      return socket_->Send("40");
    case Kind::Ping:
      return socket_->Send("3");
    case Kind::Connected:
      connected_ = true;
      for (std::string& waiting : std::exchange(unsent_, {})) socket_->Send(std::move(waiting));
      return;
    case Kind::Event: {
      if (packet.arguments.IsEmpty() || packet.arguments[0].Kind() != JsonKind::Text) return;
      const std::string name = packet.arguments[0].AsText();
      // The name stands first in the array and is taken off, so listeners get only what follows
      // it.
      packet.arguments.RemoveAt(0);
      return Received(name, packet.arguments);
    }
    case Kind::Answer:
      // The handler leaves the table before it runs, so a repeated answer with the same number
      // finds nobody.
      if (auto waiting = answers_.extract(packet.answer)) waiting.mapped()(packet.arguments);
      return;
    case Kind::Refused:
      return Fail("the server refuses the connection");
    case Kind::Closed:
      return Fail("the server closed the connection");
    case Kind::Other:
      return;
  }
}

void SocketIo::Fail(const std::string& error) {
  // Close empties socket_, so a second reason to fail is not reported again.
  if (!socket_) return;
  Close();
  Failed(error.empty() ? "the server closed the connection" : error);
}

void SocketIo::Close() {
  // socket_ is empty before the socket is told to close, so news that comes back from it stops in
  // Fail.
  if (const auto socket = std::exchange(socket_, nullptr)) socket->Close();
  connected_ = false;
}

}  // namespace platform
