/*
 * Reads HTTP messages piece by piece with the parser of Boost.Beast, and writes them as text. Take
 * feeds the parser and keeps in unread_ what it could not use yet; TakeEnd tells it that the other
 * side has closed. Once IsDone holds, the message is taken out, and TakeRest gives the bytes
 * behind it. WriteQuestion and WriteAnswer go the other way and put each header through
 * AppendHeader.
 */
#include "platform/net/http_reader.h"

#include <boost/asio/buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/websocket/rfc6455.hpp>

#include "platform/object/errors.h"

namespace platform {

namespace {

namespace http = boost::beast::http;
using boost::system::error_code;

constexpr std::uint32_t mostHeaderBytes = 64 << 10;

// Names that occur several times stay separate entries, in their order.
template <class Fields>
std::vector<HttpHeader> HeadersOf(const Fields& fields) {
  std::vector<HttpHeader> headers;
  for (const auto& field : fields)
    headers.push_back({std::string(field.name_string()), std::string(field.value())});
  return headers;
}

// A line break in a value would end the header and begin another one, so it is refused before
// anything is appended.
void AppendHeader(std::string& text, std::string_view name, std::string_view value) {
  if (name.find_first_of("\r\n: ") != std::string_view::npos ||
      value.find_first_of("\r\n") != std::string_view::npos) {
    Raise("The header {} cannot be sent", name);
  }
  text += name;
  text += ": ";
  text += value;
  text += "\r\n";
}

}  // namespace

// Beast has separate parser types for questions and answers. This common face lets HttpReader
// choose between them at run time.
class HttpReader::Parser {
 public:
  virtual ~Parser() = default;
  // Gives the number of bytes used, which may be fewer than were offered.
  virtual std::size_t Put(std::string_view bytes, error_code& error) = 0;
  virtual void PutEnd(error_code& error) = 0;
  virtual bool IsDone() const = 0;
  virtual std::uint64_t Expected() const = 0;
  virtual bool IsInChunks() const = 0;
  virtual std::string& Body() = 0;
  // This and Question move the body out, so each message can be taken only once.
  virtual HttpAnswer Answer() = 0;
  virtual HttpQuestion Question() = 0;
  virtual bool AsksForWebSocket() const = 0;
  virtual bool KeepsAlive() const = 0;
};

template <bool isRequest>
class HttpReader::ParserOf final : public Parser {
 public:
  explicit ParserOf(std::uint64_t mostBytes) {
    // Otherwise the parser would stop after the head and not go on to the body in the same call.
    parser_.eager(true);
    parser_.body_limit(mostBytes);
    parser_.header_limit(mostHeaderBytes);
  }

  std::size_t Put(std::string_view bytes, error_code& error) override {
    return parser_.put(boost::asio::buffer(bytes.data(), bytes.size()), error);
  }
  void PutEnd(error_code& error) override {
    // The parser may only be told of the end when it has got something. Without a single byte this
    // error stays; otherwise put_eof replaces it, with success for an answer whose body lasts
    // until the closing.
    error = http::error::end_of_stream;
    if (parser_.got_some()) parser_.put_eof(error);
  }
  bool IsDone() const override { return parser_.is_done(); }
  std::uint64_t Expected() const override {
    // Before the head is complete no length is known, and a body in chunks never states one.
    return parser_.is_header_done() ? parser_.content_length().value_or(0) : 0;
  }
  bool IsInChunks() const override { return parser_.is_header_done() && parser_.chunked(); }
  std::string& Body() override { return parser_.get().body(); }
  HttpAnswer Answer() override {
    HttpAnswer answer;
    // A reader of questions gives a default answer here, with status 200 and no body. Question
    // does likewise for a reader of answers.
    if constexpr (!isRequest) {
      auto& message = parser_.get();
      answer = {static_cast<int>(message.result_int()), std::string(message.reason()), HeadersOf(message),
                std::move(message.body())};
    }
    return answer;
  }
  HttpQuestion Question() override {
    HttpQuestion question;
    if constexpr (isRequest) {
      auto& message = parser_.get();
      // Methods other than POST all come out as Get.
      question = {message.method() == http::verb::post ? HttpMethod::Post : HttpMethod::Get,
                  std::string(message.target()), HeadersOf(message), std::move(message.body())};
    }
    return question;
  }
  bool AsksForWebSocket() const override {
    if constexpr (isRequest) return boost::beast::websocket::is_upgrade(parser_.get());
    return false;
  }
  bool KeepsAlive() const override { return parser_.get().keep_alive(); }

 private:
  http::parser<isRequest, http::string_body> parser_;
};

HttpReader::HttpReader(Reads what, std::uint64_t mostBytes)
    : parser_(what == Reads::Answer ? static_cast<Parser*>(new ParserOf<false>(mostBytes))
                                    : new ParserOf<true>(mostBytes)) {}

// HttpReader owns the parser through a plain pointer, which is why it cannot be copied.
HttpReader::~HttpReader() { delete parser_; }

void HttpReader::Take(std::string_view bytes) {
  // The parser wants the whole head at once, so what it leaves is offered again together with what follows.
  if (!unread_.empty()) {
    unread_ += bytes;
    bytes = unread_;
  }
  // Stops at the end of the message, so that bytes of a following one stay for TakeRest.
  while (!bytes.empty() && !parser_->IsDone()) {
    // A body in chunks ends with five bytes, and the parser counts on having them together.
    if (parser_->IsInChunks() && bytes.size() < 5) break;
    error_code error;
    const std::size_t taken = parser_->Put(bytes, error);
    bytes.remove_prefix(taken);
    // Without progress the loop would never end, so it waits for more bytes.
    if (error == http::error::need_more || (!error && taken == 0)) break;
    if (error) Raise("This is no HTTP: {}", error.message());
  }
  // The view may point into unread_ itself, so a new string is made before the old one is
  // replaced.
  unread_ = std::string(bytes);
}

void HttpReader::TakeEnd() {
  // Closing after a complete message is no failure.
  if (parser_->IsDone()) return;
  error_code error;
  parser_->PutEnd(error);
  if (error) Raise("The message is cut off: {}", error.message());
}

bool HttpReader::IsDone() const { return parser_->IsDone(); }
std::uint64_t HttpReader::Received() const { return parser_->Body().size(); }
std::uint64_t HttpReader::Expected() const { return parser_->Expected(); }
HttpAnswer HttpReader::TakeAnswer() { return parser_->Answer(); }
HttpQuestion HttpReader::TakeQuestion() { return parser_->Question(); }
bool HttpReader::AsksForWebSocket() const { return parser_->AsksForWebSocket(); }
bool HttpReader::KeepsAlive() const { return parser_->KeepsAlive(); }
std::string HttpReader::TakeRest() { return std::move(unread_); }

// The target is taken from the address; the one in the question is not looked at.
std::string WriteQuestion(const HttpQuestion& question, const HttpAddress& address) {
  const bool posts = question.method == HttpMethod::Post;
  std::string text = (posts ? "POST " : "GET ") + address.target + " HTTP/1.1\r\n";
  AppendHeader(text, "Host", address.HostAndPort());
  for (const HttpHeader& header : question.headers) AppendHeader(text, header.name, header.value);
  // A POST states its length even when it is 0, a GET only when it has a body.
  if (posts || !question.body.empty())
    AppendHeader(text, "Content-Length", std::to_string(question.body.size()));
  // A Connection header among those of the question takes the place of this one.
  if (FindHeader(question.headers, "Connection").empty()) AppendHeader(text, "Connection", "close");
  return text + "\r\n" + question.body;
}

std::string WriteAnswer(const HttpAnswer& answer, bool keepAlive) {
  std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " " + answer.message + "\r\n";
  for (const HttpHeader& header : answer.headers) AppendHeader(text, header.name, header.value);
  // This header and the length are always written here, so the answer's own headers should hold
  // neither.
  AppendHeader(text, "Connection", keepAlive ? "keep-alive" : "close");
  AppendHeader(text, "Content-Length", std::to_string(answer.body.size()));
  return text + "\r\n" + answer.body;
}

}  // namespace platform
