#pragma once

#include "local/city/city_register.h"
#include "platform/net/http_service.h"

namespace Vestra {

// Tells the running game what the residents do. Only the session that is open may listen.
class LocalCityPush final : public platform::HttpService {
 public:
  static constexpr std::string_view Host = "push.city.localhost";
  explicit LocalCityPush(platform::Ptr<CityRegister> cities);
  ~LocalCityPush() override;

  void Serve(platform::Ptr<platform::HttpExchange> exchange) override;
  void Welcome(platform::Ptr<platform::WebSocket> visitor, const std::string& target) override;

 private:
  void OnMade() override { Run().OwnedBy(this); }
  void Hear(const std::string& text);
  platform::Task<> Run();

  const platform::Ptr<CityRegister> cities_;
  platform::Ptr<platform::WebSocket> visitor_;
  std::string token_;
};

}  // namespace Vestra
