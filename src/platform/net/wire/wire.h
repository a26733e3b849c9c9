#pragma once

#include <cstdint>
#include <string>

#include "platform/loop/time.h"
#include "platform/net/http_message.h"
#include "platform/net/wire/connection.h"

// What happens on the network's thread is told to the main thread by number, and the other way round.
namespace platform::internal {

std::uint64_t NextWireNumber();

// Requests that we send.
struct WireRequest {
  std::uint64_t number = 0;
  HttpAddress address;
  HttpQuestion question;
  int resends = 0;  // further attempts while no connection stands
};
struct WireOutcome {
  HttpAnswer answer;
  bool answered = false;
  DateTime time;  // of the answer, in UTC; the main thread may hear of it much later
  ConnectionEnd fault;
};
void SendOverWire(WireRequest request);
// Holds the main thread until the answer is there, at most so many seconds.
WireOutcome AskOverWire(WireRequest request, int seconds);
void StopOnWire(std::uint64_t request);  // nothing more is told about it
void OnWireBytes(std::uint64_t request, std::uint64_t received, std::uint64_t expected);
void OnWireEnd(std::uint64_t request, const WireOutcome& outcome);

// Questions that others ask a server of ours.
std::uint16_t StartServing(std::uint64_t server, std::uint16_t port);
void StopServing(std::uint64_t server);
void AnswerOverWire(std::uint64_t question, HttpAnswer answer);
void OnWireQuestion(std::uint64_t server, std::uint64_t number, const HttpQuestion& question);
void OnWireVisitor(std::uint64_t server, std::uint64_t webSocket, const std::string& target);

// Web sockets, ours and those of visitors.
void OpenWebSocket(std::uint64_t number, HttpAddress address);
void SendOnWebSocket(std::uint64_t number, std::string text);
void CloseWebSocket(std::uint64_t number);
void OnWebSocketOpen(std::uint64_t number);
void OnWebSocketText(std::uint64_t number, const std::string& text);
void OnWebSocketEnd(std::uint64_t number, const std::string& error);  // empty when it was closed in order

}  // namespace platform::internal
