/*
 * Asks HTTP questions, each over a connection of its own, and reports how they went. Start hands
 * the request to the network's thread, where Calls owns the HttpCall until Finish or StopOnWire
 * takes it out. The outcome is posted to the main thread, or goes through Waiting to a thread that
 * blocks in AskOverWire. Finish deletes the call, so nothing may touch its members afterwards.
 */
#include <atomic>
#include <map>
#include <memory>
#include <optional>
#include <semaphore>

#include "platform/loop/frame.h"
#include "platform/net/http_reader.h"
#include "platform/net/wire/network_thread.h"
#include "platform/net/wire/wire.h"
#include "platform/object/errors.h"

namespace platform::internal {

namespace {

class HttpCall;

// Where the main thread waits for an outcome.
struct Waiting {
  WireOutcome outcome;
  std::binary_semaphore isThere{0};
};

std::map<std::uint64_t, std::unique_ptr<HttpCall>>& Calls() {
  static auto& calls =
      *new std::map<std::uint64_t, std::unique_ptr<HttpCall>>;  // the thread outlives static objects
  return calls;
}

class HttpCall final : public Connection {
 public:
  explicit HttpCall(WireRequest request, std::shared_ptr<Waiting> waiting = {})
      : request_(std::move(request)), waiting_(std::move(waiting)) {}

  void Start() {
    try {
      bytes_ = WriteQuestion(request_.question, request_.address);
    } catch (const Error& error) {
      return Finish({.fault = {ConnectionEnd::Why::Broken, error.what(), ""}});
    }
    Open(request_.address);
  }

 protected:
  void OnOpen() override { Write(std::move(bytes_)); }

  void OnBytes(std::string_view bytes) override {
    try {
      reader_.Take(bytes);
    } catch (const Error& error) {
      return Finish({.fault = {ConnectionEnd::Why::Broken, error.what(), "ProtocolError"}});
    }
    if (reader_.IsDone()) return Finish({.answer = reader_.TakeAnswer(), .answered = true});
    PostToMainThread([number = request_.number, received = reader_.Received(),
                      expected = reader_.Expected()] { OnWireBytes(number, received, expected); });
  }

  void OnEnd(const ConnectionEnd& end) override {
    // With 2 resends there are up to three attempts. The question in bytes_ is still whole then,
    // as OnOpen alone gives it away and a connection that has opened no longer ends with
    // CannotConnect.
    if (end.why == ConnectionEnd::Why::CannotConnect && request_.resends-- > 0) return Open(request_.address);
    if (end.why == ConnectionEnd::Why::Closed && EndsWithTheConnection()) {
      return Finish({.answer = reader_.TakeAnswer(), .answered = true});
    }
    Finish({.fault = end});
  }

 private:
  // Some answers have no length and are complete only when the connection ends. The reader
  // decides: if it raises or is still not done, the end counts as a fault.
  bool EndsWithTheConnection() {
    try {
      reader_.TakeEnd();
      return reader_.IsDone();
    } catch (const Error&) {
      return false;
    }
  }

  void Finish(WireOutcome outcome) {
    outcome.time = DateTime::UtcNow();
    // Copied because the erase below needs it while it destroys request_.
    const std::uint64_t number = request_.number;
    if (waiting_) {
      waiting_->outcome = std::move(outcome);
      waiting_->isThere.release();
    } else {
      PostToMainThread([number, outcome = std::move(outcome)] { OnWireEnd(number, outcome); });
    }
    Calls().erase(number);  // this ends here
  }

  WireRequest request_;
  std::shared_ptr<Waiting> waiting_;
  std::string bytes_;
  HttpReader reader_{HttpReader::Reads::Answer};
};

void Start(const WireRequest& request, const std::shared_ptr<Waiting>& waiting = {}) {
  OnNetwork([request, waiting] {
    auto& call = Calls()[request.number];
    call = std::make_unique<HttpCall>(request, waiting);
    call->Start();
  });
}

}  // namespace

std::uint64_t NextWireNumber() {
  // The first number is 1, which leaves 0 to mean none, as in partner_ of WebSocket and question_
  // of ServerCall.
  static std::atomic<std::uint64_t> last = 0;
  return ++last;
}

void SendOverWire(WireRequest request) { Start(request); }

WireOutcome AskOverWire(WireRequest request, int seconds) {
  // Shared with the call, so an outcome that arrives just after the time ran out still has a place
  // to go. The semaphore wakes the caller directly; a posted message could not reach a main thread
  // that is blocked here.
  const auto waiting = std::make_shared<Waiting>();
  Start(request, waiting);
  if (waiting->isThere.try_acquire_for(std::chrono::seconds(seconds))) return std::move(waiting->outcome);
  StopOnWire(request.number);
  return {.fault = {ConnectionEnd::Why::Broken, "no answer in time", "TimedOut"}};
}

void StopOnWire(std::uint64_t request) {
  OnNetwork([request] { Calls().erase(request); });
}

}  // namespace platform::internal
