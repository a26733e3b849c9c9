#pragma once

#include <deque>
#include <string>

#include "local/city/city_register.h"
#include "platform/net/http_service.h"

namespace Vestra {

// The city's game server inside the program. It checks signatures, sessions, message indexes and lengths as
// one far away would, and can be told to misbehave.
class LocalCityServer final : public platform::HttpService {
 public:
  LocalCityServer(platform::Ptr<LocalCity> city, std::string shippedFolder);
  ~LocalCityServer() override;

  const platform::Ptr<CityRegister> cities;
  // A deed that was answered then outlasts any kill. How many frames an answer takes depends on the disk.
  bool answersOnceSaved = false;
  std::string pushHost;  // where a game hears of what others do; may be empty

  void Serve(platform::Ptr<platform::HttpExchange> exchange) override;

  // How the next answer to a request of the game goes wrong. Several wait in their order.
  enum class Mishap { Late, Never, Twice, WrongSignature, Stranger, Fault, Refusal };
  void Plan(Mishap mishap, float seconds = 0, int refusalCode = 0, platform::JsonObject refusalData = {}) {
    mishaps_.push_back({mishap, seconds, refusalCode, std::move(refusalData)});
  }

 private:
  struct PlannedMishap {
    Mishap kind;
    float seconds;
    int refusalCode;
    platform::JsonObject refusalData;
  };

  void AnswerContent(platform::HttpExchange& exchange, std::string_view published);
  void AnswerGame(platform::Ptr<platform::HttpExchange> exchange);
  platform::Task<> AnswerLater(platform::Ptr<platform::HttpExchange> exchange, std::string body,
                               float seconds);
  platform::Task<> AnswerOnceSaved(platform::Ptr<platform::HttpExchange> exchange, std::string body);
  void AnswerWrongly(platform::HttpExchange& exchange, const PlannedMishap& mishap,
                     const std::string& payload);

  // The text that answers a request's text.
  std::string PayloadFor(std::string_view body);
  std::string Respond(const std::string& question);
  platform::JsonObject ExecuteWholly(const std::string& action, const platform::JsonObject& data);
  platform::JsonObject Execute(const std::string& action, const platform::JsonObject& data);
  platform::JsonObject ExecuteBatch(const platform::JsonObject& data, const platform::JsonArray& members);
  platform::JsonObject OpenSession(const platform::JsonObject& data);
  platform::JsonObject Contents() const;

  std::string shipped_;
  std::deque<PlannedMishap> mishaps_;

  std::string session_;
  int lastIndex_ = 0;
  // A request may arrive again when its answer was lost: it must not be applied twice.
  std::string lastQuestion_, lastAnswer_;
};

}  // namespace Vestra
