#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/net/http_message.h"

namespace platform {

// Reads one HTTP message as its bytes arrive. What is no HTTP, or too long, raises.
class HttpReader {
 public:
  enum class Reads { Answer, Question };

  explicit HttpReader(Reads what, std::uint64_t mostBytes = 1ull << 30);
  HttpReader(const HttpReader&) = delete;
  HttpReader& operator=(const HttpReader&) = delete;
  ~HttpReader();

  void Take(std::string_view bytes);
  void TakeEnd();  // the other side has closed: some answers end so
  bool IsDone() const;

  std::uint64_t Received() const;  // bytes of the body so far
  std::uint64_t Expected() const;  // 0 while it is unknown

  // When it is done.
  HttpAnswer TakeAnswer();
  HttpQuestion TakeQuestion();
  bool AsksForWebSocket() const;
  bool KeepsAlive() const;
  std::string TakeRest();  // what came after the message

 private:
  class Parser;
  template <bool isRequest>
  class ParserOf;
  Parser* parser_;
  std::string unread_;
};

// The bytes of a message. Headers that hold line breaks raise.
std::string WriteQuestion(const HttpQuestion& question, const HttpAddress& address);
std::string WriteAnswer(const HttpAnswer& answer, bool keepAlive);

}  // namespace platform
