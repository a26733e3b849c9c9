#pragma once

#include <string>

#include "local/answer_table.h"
#include "platform/data/json_object.h"
#include "platform/draw/bitmap.h"
#include "platform/loop/task.h"
#include "platform/net/http_service.h"

namespace Vestra {

class CityRegister;
class LocalBackend;

// The merge game's small HTTP API inside the program. Questions and answers are enciphered JSON. It also
// hands out the tables, dated for whoever plays in the city.
class LocalMergeApi final : public platform::HttpService {
 public:
  LocalMergeApi(std::string key, platform::Ref<CityRegister> cities, platform::Ref<LocalBackend> backend = {})
      : key_(std::move(key)), cities_(std::move(cities)), backend_(std::move(backend)) {}
  void Serve(platform::Ptr<platform::HttpExchange> exchange) override;

 private:
  std::string Tables() const;

  std::string key_;
  platform::Ref<CityRegister> cities_;
  platform::Ref<LocalBackend> backend_;  // keeps the guilds and their bingo
};

// What it answers, by path.
using MergeAnswer = platform::JsonObject (*)(const platform::JsonObject& question);
using MergeAnswers = AnswerTable<MergeAnswer>;

// The country that this device's language settings name, in place of a look-up by its address.
class LocalCountry final : public platform::HttpService {
 public:
  explicit LocalCountry(std::string region) : region_(std::move(region)) {}
  void Serve(platform::Ptr<platform::HttpExchange> exchange) override;

 private:
  std::string region_;
};

// The publisher's links to other things, another game of his, and their pictures: "/links.json", "/game",
// "/NAME.png".
class LocalPromo final : public platform::HttpService {
 public:
  void Serve(platform::Ptr<platform::HttpExchange> exchange) override;

 private:
  platform::Task<> AnswerPicture(platform::Ptr<platform::HttpExchange> exchange, platform::Bitmap picture);
};

}  // namespace Vestra
