#pragma once

#include "core/constants/settings.h"
#include "local/city/city_server.h"
#include "platform/data/encoding.h"
#include "platform/files/cipher.h"

namespace Vestra {

// A session with the city's server that needs no game and no frames: for tests, fuzzers and benchmarks.
class CityCaller {
 public:
  explicit CityCaller(platform::Ptr<LocalCityServer> server) : server_(std::move(server)) { Open(); }

  // The whole city. Raises when the server cannot hand it out.
  platform::JsonObject Open() {
    const auto city =
        Send("execute", {{"method", "Initialize"}, {"msgidx", index_ = 1}})["response"].AsObject();
    session_ = city.GetText("sid");
    return city;
  }

  // One batch. The answer has a "response" or an "exception"; it is empty while the server holds it back.
  platform::JsonObject Ask(std::initializer_list<platform::JsonObject> questions) {
    for (const platform::JsonObject& question : questions) question.Set("msgidx", ++index_);
    return Send(
        "executeBatch",
        {{"batchlist", platform::JsonArray::From(questions)}, {"msgidx", ++index_}, {"sid", session_}});
  }
  bool HasAnswer() const { return !last_->answer.IsEmpty(); }

 private:
  struct Exchange final : platform::HttpExchange {
    using HttpExchange::HttpExchange;
    void Deliver(platform::HttpAnswer given) override {
      const std::string text = platform::Masked(given.body, Settings::Get().requestMask);
      answer = platform::JsonObject::Parse(text)["payload"].AsObject();
    }
    platform::JsonObject answer;
  };

  platform::JsonObject Send(std::string_view action, const platform::JsonObject& data) {
    using namespace platform;
    const Settings& settings = Settings::Get();
    const JsonObject payload{{"action", action}, {"data", data}};
    const JsonObject body{{"sig", ToHex(Md5(settings.ProductionAppKey + payload.ToJson()))},
                          {"payload", payload}};
    last_ = New<Exchange>(
        HttpQuestion{HttpMethod::Post, "/game.php", {}, Masked(body.ToJson(), settings.requestMask)});
    server_->Serve(last_);
    return last_->answer;
  }

  platform::Ptr<LocalCityServer> server_;
  platform::Ptr<Exchange> last_;
  std::string session_;
  int index_ = 0;
};

}  // namespace Vestra
