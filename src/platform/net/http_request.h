#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/net/http_message.h"
#include "platform/object/enum.h"

namespace platform {

// Holds the program until the answer is there: only for what it cannot go on without. None when no answer
// comes within these seconds.
std::optional<HttpAnswer> FetchNow(std::string_view address, int seconds);

ENUM(HttpState, Initial, Processing, Finished, Error, Aborted, ConnectionTimedOut, TimedOut);

// One question to a server, or to a file on this device. Its answer comes in a later frame. Once sent it runs
// on when nobody holds it any more.
class HttpRequest final : public Counted {
 public:
  // An absolute address, a file address or the path of a file.
  explicit HttpRequest(std::string address, HttpMethod method = HttpMethod::Get);
  ~HttpRequest() override;

  // Before sending.
  std::vector<HttpHeader> headers;
  std::string body;
  float limit = 0;  // seconds for the whole exchange; 0: no limit as long as data flows
  int resends = 0;  // further attempts when no connection comes about

  void Send();
  void Abort();                                        // the end comes in a later frame
  const Completion<>& Sent() const { return ended_; }  // co_await request->Sent()

  bool IsDone() const { return ended_.IsSet(); }
  HttpState State() const { return state_; }
  // Finished with a status that means success.
  bool HasSucceeded() const { return state_ == HttpState::Finished && answer_.IsSuccess(); }
  // An answer came, but its status means failure.
  bool IsRefused() const { return state_ == HttpState::Finished && !answer_.IsSuccess(); }

  std::uint64_t Received() const { return received_; }  // bytes of the body, also while it runs
  float Progress() const;                               // 0 while the length is unknown, 1 at the end
  const HttpAnswer& Answer() const { return answer_; }
  // In UTC: when the answer came, or a service in this program began with it. In the background the program
  // hears of neither until the player is back.
  DateTime AnswerTime() const { return answerTime_; }
  const std::string& ErrorText() const { return error_; }
  const std::string& SocketError() const {
    return socketError_;
  }  // "ConnectionRefused"; empty for other errors
  const std::string& Address() const { return address_; }

 private:
  friend struct HttpNews;
  class Running;

  void FailSoon(HttpState state, std::string_view error, std::string_view socketError = {});
  void End(HttpState state, std::string_view error = {}, std::string_view socketError = {});
  Task<> EndAtLimit();

  std::string address_;
  HttpMethod method_;
  HttpState state_ = HttpState::Initial;
  HttpAnswer answer_{.status = 0, .message = {}};
  DateTime answerTime_;
  std::string error_, socketError_;
  std::uint64_t received_ = 0, expected_ = 0;
  std::uint64_t number_ = 0;
  Ptr<Tie> running_;
  Completion<> ended_;
};

}  // namespace platform
