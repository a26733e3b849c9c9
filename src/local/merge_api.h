#pragma once

#include <string>

#include "platform/data/json_object.h"
#include "platform/net/http_service.h"

namespace Vestra {

// The merge game's small HTTP API inside the program. Questions and answers are enciphered JSON.
class LocalMergeApi final : public platform::HttpService {
 public:
  explicit LocalMergeApi(std::string key) : key_(std::move(key)) {}
  void Serve(platform::Ptr<platform::HttpExchange> exchange) override;

 private:
  std::string key_;
};

// What it answers, by path. A feature adds its own paths beside its code for the local API, as with the city.
using MergeAnswer = platform::JsonObject (*)(const platform::JsonObject& question);

class MergeAnswers {
 public:
  struct Entry {
    std::string_view path;
    MergeAnswer answer;
  };
  MergeAnswers(std::initializer_list<Entry> entries);
  static MergeAnswer Find(std::string_view path);
};

// The country that this device's language settings name, in place of a look-up by its address.
class LocalCountry final : public platform::HttpService {
 public:
  explicit LocalCountry(std::string region) : region_(std::move(region)) {}
  void Serve(platform::Ptr<platform::HttpExchange> exchange) override;

 private:
  std::string region_;
};

}  // namespace Vestra
