#include "local/city_answers/social/city_push.h"

#include "local/city_answers/social/social_life.h"
#include "platform/net/web_socket.h"

namespace Vestra {

using namespace platform;

LocalCityPush::LocalCityPush(Ptr<CityRegister> cities) : cities_(std::move(cities)) {}
LocalCityPush::~LocalCityPush() = default;

void LocalCityPush::Serve(Ptr<HttpExchange> exchange) {
  exchange->AnswerText(JsonObject{{"url", Format("http://{}", Host)}}.ToJson());
}

void LocalCityPush::Welcome(Ptr<WebSocket> visitor, const std::string&) {
  if (visitor_) visitor_->Received.Remove(this, &LocalCityPush::Hear);
  token_.clear();
  visitor_ = std::move(visitor);
  visitor_->Received.Add(this, &LocalCityPush::Hear);
  visitor_->Send(R"(0{"sid":"city"})");
}

// "40" joins; "42", a number and a list is an event that wants an answer. The only one is the log-in.
void LocalCityPush::Hear(const std::string& text) {
  if (text == "40") return visitor_->Send(R"(40{"sid":"city"})");
  const std::size_t list = text.find('[');
  if (!text.starts_with("42") || list == std::string::npos) return;
  const JsonArray event = JsonArray::Parse(text.substr(list));
  token_ = event.Size() == 2 ? event[1].AsObject().GetText("sig") : "";
  const bool success = token_ == cities_->Current().Profile().GetText("sid");
  visitor_->Send("43" + text.substr(2, list - 2) + JsonArray::Of(JsonObject{{"success", success}}).ToJson());
}

Task<> LocalCityPush::Run() {
  for (;;) {
    co_await UnscaledSeconds(1);
    if (token_.empty() || token_ != cities_->Current().Profile().GetText("sid")) continue;
    for (const JsonObject& message : SocialLife::Advance(cities_->Current()))
      visitor_->Send("42" +
                     JsonArray::Of("acceptEvent", 1, JsonObject{{"message", message}}.ToJson()).ToJson());
  }
}

}  // namespace Vestra
