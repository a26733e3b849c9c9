/*
 * Carries a request from Send to its end, whether a file, a service inside this program or the
 * network answers. Send gives it a number and enters it in Underway; each source reports back with
 * that number through OnWireEnd, which finds the request and ends it. A number no longer in
 * Underway is ignored, and that is how answers after an abort or a time limit are dropped.
 * FetchNow goes without all this and waits for its answer on the spot.
 */
#include "platform/net/http_request.h"

#include <map>

#include "platform/files/files.h"
#include "platform/loop/frame.h"
#include "platform/net/http_hosts.h"
#include "platform/net/reachability.h"
#include "platform/net/wire/network_thread.h"
#include "platform/net/wire/wire.h"

namespace platform {

namespace {

using internal::ConnectionEnd;

std::map<std::uint64_t, HttpRequest*>& Underway() {
  static std::map<std::uint64_t, HttpRequest*> requests;
  return requests;
}

// None when the address is not that of a file.
std::optional<std::string> FilePath(std::string_view address) {
  if (address.starts_with("file://")) return Unescape(address.substr(7));
  if (address.find("://") == std::string_view::npos) return std::string(address);
  return {};
}

void AnswerFromFile(std::uint64_t number, std::string path) {
  // The file is read on the network thread, so a slow disk doesn't hold up the frame. The outcome
  // goes back to the main thread, as Underway has no lock.
  internal::OnNetwork([=] {
    internal::WireOutcome outcome{.answered = true, .time = DateTime::UtcNow()};
    try {
      outcome.answer.body = ReadFile(path);
    } catch (const Error& error) {
      // A file that cannot be read counts as answered: the request finishes with status 404 and
      // not with an error.
      outcome.answer = {.status = 404, .message = error.what()};
    }
    PostToMainThread([number, outcome = std::move(outcome)] { internal::OnWireEnd(number, outcome); });
  });
}

HttpState StateAfter(const ConnectionEnd& end) {
  // The name tells that time ran out, and the reason whether that was before a connection existed.
  if (end.name != "TimedOut") return HttpState::Error;
  return end.why == ConnectionEnd::Why::CannotConnect ? HttpState::ConnectionTimedOut : HttpState::TimedOut;
}

// A question to a service inside this program.
class ExchangeInside final : public HttpExchange {
 public:
  ExchangeInside(std::uint64_t number, HttpQuestion question)
      : HttpExchange(std::move(question)), number_(number) {}

 protected:
  void Deliver(HttpAnswer answer) override {
    // Captures the number and not the exchange, which may be gone by then. Waiting a frame keeps
    // the request from ending in the midst of the service's work.
    InNextFrame(Program(), [number = number_, time = asked_, answer = std::move(answer)] {
      internal::OnWireEnd(number, {.answer = answer, .answered = true, .time = time});
    });
  }

 private:
  std::uint64_t number_;
  DateTime asked_ = DateTime::UtcNow();
};

// Another one that must be answered at once.
class ExchangeNow final : public HttpExchange {
 public:
  using HttpExchange::HttpExchange;
  // Stays empty until the service has answered.
  std::optional<HttpAnswer> answer;

 protected:
  void Deliver(HttpAnswer given) override { answer = std::move(given); }
};

struct QuestionInside {
  Ref<HttpService> service;
  HttpQuestion question;
};

// By the numbers of their requests, which is their order.
std::map<std::uint64_t, QuestionInside>& OnTheirWayInside() {
  static std::map<std::uint64_t, QuestionInside> questions;
  return questions;
}

void AskInside(std::uint64_t number) {
  // Both the next frame and AskServicesInside may come here with the same number. Taking the
  // question out lets only the first of them ask it.
  const auto asked = OnTheirWayInside().extract(number);
  // The request can have ended while its question waited.
  if (!asked || !Underway().contains(number)) return;
  const Ref<HttpService>& service = asked.mapped().service;
  // Send stores only services that exist. If the reference is empty by now, the request ends as if
  // the connection had been refused.
  if (!service) {
    return internal::OnWireEnd(
        number, {.fault = {ConnectionEnd::Why::CannotConnect, "nobody answers", "ConnectionRefused"}});
  }
  const auto exchange = New<ExchangeInside>(number, asked.mapped().question);
  // A service that fails must not leave the request open, so it is answered with a 500.
  if (!Fence([&] { service->Serve(exchange); })) {
    exchange->Answer({.status = 500, .message = "Internal Server Error"});
  }
}

}  // namespace

void internal::AskServicesInside() {
  // AskInside takes entries out of the map, so the numbers are copied before. Questions that come
  // up meanwhile are not among them.
  std::vector<std::uint64_t> numbers;
  for (const auto& [number, _] : OnTheirWayInside()) numbers.push_back(number);
  for (const std::uint64_t number : numbers) AskInside(number);
}

std::optional<HttpAnswer> FetchNow(std::string_view address, int seconds) {
  const auto parsed = HttpAddress::Parse(std::string(address));
  if (!parsed || !IsNetworkReachable()) return {};
  const HttpQuestion question{.target = parsed->target};
  if (const auto service = internal::ServiceOf(parsed->host)) {
    const auto exchange = New<ExchangeNow>(question);
    // The service has to answer before Serve returns, or the result is none. The seconds count
    // only for the wire.
    Fence([&] { service->Serve(exchange); });
    return exchange->answer;
  }
  const auto outcome = internal::AskOverWire({internal::NextWireNumber(), *parsed, question}, seconds);
  // An answer with an error status is still an answer; none means that nobody gave one.
  return outcome.answered ? std::optional(outcome.answer) : std::nullopt;
}

// Keeps a request until it has ended. The end of the program breaks it off.
class HttpRequest::Running final : public Tie {
 public:
  explicit Running(HttpRequest& request) : request_(request), number_(request.number_) {
    // Entered before anything is sent, so that no answer can come too early to find its request.
    Underway()[number_] = &request;
    TieTo(Program());
  }

 protected:
  void OnCut() override {
    // After FailSoon the number is gone already, and the wire is not told a second time.
    if (Underway().erase(number_) > 0) internal::StopOnWire(number_);
    request_ = nullptr;
  }

 private:
  Ptr<HttpRequest> request_;
  std::uint64_t number_;
};

HttpRequest::HttpRequest(std::string address, HttpMethod method)
    : address_(std::move(address)), method_(method) {}
HttpRequest::~HttpRequest() = default;

void HttpRequest::Send() {
  // A request serves only once; another attempt needs a new object.
  if (state_ != HttpState::Initial) Raise("The request to {} was sent already", WithoutQuery(address_));
  state_ = HttpState::Processing;
  number_ = internal::NextWireNumber();
  running_ = New<Running>(*this);
  // A limit of 0 or less means none. The clock starts before the question is on its way, so
  // waiting for a connection counts too.
  if (limit > 0) EndAtLimit().OwnedBy(this);

  // Files come first, because they need neither a full address nor a network.
  if (auto path = FilePath(address_)) return AnswerFromFile(number_, *path);
  const auto address = HttpAddress::Parse(address_);
  if (!address) return FailSoon(HttpState::Error, "this is no address");
  if (!IsNetworkReachable()) return FailSoon(HttpState::Error, "there is no network", "NetworkUnreachable");
  HttpQuestion question{method_, address->target, headers, body};
  if (const auto service = internal::ServiceOf(address->host)) {
    // The question waits in the map and not in the callback, so that AskServicesInside can reach
    // it earlier.
    OnTheirWayInside()[number_] = {service, std::move(question)};
    InNextFrame(Program(), [number = number_] { AskInside(number); });
  } else {
    internal::SendOverWire({number_, *address, std::move(question), resends});
  }
}

void HttpRequest::Abort() {
  // The state stays Processing until the next frame. A second call before then does no harm, since
  // End acts only once.
  if (state_ == HttpState::Processing) FailSoon(HttpState::Aborted, "the request was aborted");
}

Task<> HttpRequest::EndAtLimit() {
  co_await UnscaledSeconds(limit);
  // The request may have ended while this slept, and its result must stand.
  if (state_ == HttpState::Processing) End(HttpState::TimedOut, "no answer in time", "TimedOut");
}

// Ends the request in the next frame, so that Send and Abort return before anybody who waits goes
// on.
void HttpRequest::FailSoon(HttpState state, std::string_view error, std::string_view socketError) {
  Underway().erase(number_);  // what still comes is dropped
  internal::StopOnWire(number_);
  InNextFrame(this, [this, state, error = std::string(error), socketError = std::string(socketError)] {
    End(state, error, socketError);
  });
}

void HttpRequest::End(HttpState state, std::string_view error, std::string_view socketError) {
  // The first end wins: a limit that strikes between FailSoon and its callback leaves the callback
  // nothing to do.
  if (IsDone()) return;
  state_ = state;
  error_ = error;
  socketError_ = socketError;
  if (const auto running = std::exchange(running_, nullptr)) running->Cut();
  // Comes last, so that whoever waits finds the state and the errors already set.
  ended_.Set();
}

// Gives 0 while the length is unknown. With 512 of 2048 bytes it is 0.25, and a request that
// failed keeps its last value.
float HttpRequest::Progress() const {
  if (state_ == HttpState::Finished) return 1;
  return expected_ == 0 ? 0
                        : static_cast<float>(static_cast<double>(received_) / static_cast<double>(expected_));
}

// The functions that the wire calls belong to no class; through this one they reach the fields of
// a request.
struct HttpNews {
  static void Bytes(HttpRequest& request, std::uint64_t received, std::uint64_t expected) {
    request.received_ = received;
    request.expected_ = expected;
  }
  static void End(HttpRequest& request, const internal::WireOutcome& outcome) {
    if (!outcome.answered)
      return request.End(StateAfter(outcome.fault), outcome.fault.text, outcome.fault.name);
    request.answer_ = outcome.answer;
    request.answerTime_ = outcome.time;
    // The length may never have been announced, so both counts are set to the true size.
    request.received_ = request.expected_ = outcome.answer.body.size();
    // Every status ends here as Finished, a 404 as well. The fields above must be filled before,
    // since this wakes those who wait.
    request.End(HttpState::Finished);
  }
};

void internal::OnWireBytes(std::uint64_t number, std::uint64_t received, std::uint64_t expected) {
  const auto found = Underway().find(number);
  if (found != Underway().end()) HttpNews::Bytes(*found->second, received, expected);
}

void internal::OnWireEnd(std::uint64_t number, const WireOutcome& outcome) {
  const auto found = Underway().find(number);
  if (found == Underway().end()) return;
  // Ending cuts Running, whose hold on the request may be the last. This one keeps it alive until
  // End has returned.
  const Ptr<HttpRequest> request = found->second;
  HttpNews::End(*request, outcome);
}

}  // namespace platform
