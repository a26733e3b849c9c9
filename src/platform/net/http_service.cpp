/*
 * Leads questions to services, found by host name inside the program or by a server's number
 * behind a port. The host table keeps plain pointers, and Hosted takes an entry out when its
 * service ends. The server table uses the same number that StartServing and StopServing get, so a
 * question or visitor from the wire finds its service by it. Each wire question becomes an
 * exchange with a number of its own, and its first answer goes back under that number.
 */
#include "platform/net/http_service.h"

#include <map>

#include "platform/net/http_hosts.h"
#include "platform/net/web_socket.h"
#include "platform/net/wire/wire.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

std::map<std::string, HttpService*, std::less<>>& Hosts() {
  static std::map<std::string, HttpService*, std::less<>> hosts;
  return hosts;
}

// Takes a service out of the table when it ends.
class Hosted final : public Tie {
 public:
  Hosted(std::string_view host, HttpService& service) : host_(host), service_(&service) {
    Hosts()[host_] = &service;
    TieTo(service);
  }

 protected:
  void OnCut() override {
    const auto found = Hosts().find(host_);
    // A later ServeHost for the same host overwrites the entry. When the earlier service then
    // ends, the entry points to the other one and must stay.
    if (found != Hosts().end() && found->second == service_) Hosts().erase(found);
  }

 private:
  std::string host_;
  HttpService* service_;
};

std::map<std::uint64_t, Ref<HttpService>>& Servers() {
  static std::map<std::uint64_t, Ref<HttpService>> servers;
  return servers;
}

class ExchangeOverWire final : public HttpExchange {
 public:
  ExchangeOverWire(std::uint64_t number, HttpQuestion question)
      : HttpExchange(std::move(question)), number_(number) {}

 protected:
  void Deliver(HttpAnswer answer) override { internal::AnswerOverWire(number_, std::move(answer)); }

 private:
  std::uint64_t number_;
};

}  // namespace

void HttpExchange::Answer(HttpAnswer answer) {
  // The flag is set before Deliver runs, so an Answer called from within Deliver goes nowhere
  // either.
  if (!std::exchange(answered_, true)) Deliver(std::move(answer));
}

void HttpExchange::AnswerText(std::string body, std::string_view type) {
  Answer({.headers = {{"Content-Type", std::string(type)}}, .body = std::move(body)});
}

void HttpService::Welcome(Ptr<WebSocket> visitor, const std::string&) { visitor->Close(); }

void ServeHost(std::string_view host, HttpService& service) { New<Hosted>(host, service); }

Ref<HttpService> internal::ServiceOf(std::string_view host) {
  const auto found = Hosts().find(host);
  return found == Hosts().end() ? nullptr : Ref(*found->second);
}

// The members are set in the order of their declaration: number_ comes before port_, because
// StartServing needs it. port_ keeps what StartServing returns, which for port 0 is the port
// really in use.
HttpServer::HttpServer(Ptr<HttpService> service, int port)
    : number_(internal::NextWireNumber()),
      service_(std::move(service)),
      port_(internal::StartServing(number_, static_cast<std::uint16_t>(port))) {
  Servers()[number_] = service_;
}

HttpServer::~HttpServer() {
  Servers().erase(number_);
  internal::StopServing(number_);
}

std::string HttpServer::Address() const { return Format("http://127.0.0.1:{}/", port_); }

void internal::OnWireQuestion(std::uint64_t server, std::uint64_t number, const HttpQuestion& question) {
  const auto found = Servers().find(server);
  if (found == Servers().end() || !found->second) return;
  const auto exchange = New<ExchangeOverWire>(number, question);
  // Fence gives false when Serve raises. If Serve had answered before it raised, that answer
  // stands and the 500 is dropped by Answer.
  if (!Fence([&] { found->second->Serve(exchange); })) {
    exchange->Answer({.status = 500, .message = "Internal Server Error"});
  }
}

void internal::OnWireVisitor(std::uint64_t server, std::uint64_t webSocket, const std::string& target) {
  // Made before the lookup, so that there is something to close when the server has no entry any
  // more.
  const Ptr<WebSocket> visitor = New<WebSocket>(webSocket);
  const auto found = Servers().find(server);
  if (found == Servers().end() || !found->second) return visitor->Close();
  found->second->Welcome(visitor, target);
}

}  // namespace platform
