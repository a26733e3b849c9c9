#pragma once

#include <string>
#include <string_view>

#include "platform/net/http_message.h"
#include "platform/object/counted.h"

namespace platform {

class WebSocket;

// One question that was put to a service, and the way back to the one who asked.
class HttpExchange : public Counted {
 public:
  explicit HttpExchange(HttpQuestion question) : question(std::move(question)) {}

  // At once or in any later frame. A second answer goes nowhere, as between machines.
  void Answer(HttpAnswer answer);
  void AnswerText(std::string body, std::string_view type = "application/json; charset=utf-8");

  const HttpQuestion question;

 protected:
  virtual void Deliver(HttpAnswer answer) = 0;

 private:
  bool answered_ = false;
};

// What a server does, on the main thread: behind a socket (HttpServer), or inside the program (ServeHost).
class HttpService : public Counted {
 public:
  virtual void Serve(Ptr<HttpExchange> exchange) = 0;
  virtual void Welcome(Ptr<WebSocket> visitor, const std::string& target);  // closes it, unless overridden
};

// Requests to this host go to the service as long as that lives, and touch no socket.
void ServeHost(std::string_view host, HttpService& service);

// A service behind a port of this machine's own address, for as long as the server lives.
class HttpServer final : public Counted {
 public:
  explicit HttpServer(Ptr<HttpService> service, int port = 0);  // 0: a free one
  ~HttpServer() override;

  int Port() const { return port_; }
  std::string Address() const;  // "http://127.0.0.1:8080/"

 private:
  std::uint64_t number_;
  Ptr<HttpService> service_;
  int port_;
};

}  // namespace platform
