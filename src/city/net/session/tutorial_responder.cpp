#include "city/net/session/tutorial_responder.h"

#include <algorithm>

#include "city/net/network.h"
#include "core/collections/seeded_random.h"
#include "core/constants/environment.h"
#include "core/time/time_util.h"
#include "platform/content/content.h"

namespace Ostrel {

using namespace platform;

namespace {

JsonValue ReadStored(const std::string& name) {
  const auto text = ReadContent(name);
  if (!text) Raise("content/{} is missing", name);
  return ParseJson(*text, name);
}

// The same in every answer.
std::string SessionId() {
  constexpr int seed = 20, length = 64;
  Vestra::Random::SeededGenerator generator(seed);
  std::string id;
  for (int i = 0; i < length; ++i) id += static_cast<char>('a' + generator.Next(0, 26));
  return id;
}

JsonArray ContentRoots(std::string_view end) {
  const auto& settings = Vestra::Settings::Get();
  JsonArray roots;
  for (const std::string& server :
       {Network::ServerDescription().HostUrl, settings.CityHostUrl, settings.CityStagingUrl}) {
    roots.Add(Format("{}resources/{}{}", server, Vestra::GlobalVars::Version(), end));
  }
  return roots;
}

JsonObject FirstCity() {
  const JsonObject city = ReadStored("tutorial/first_city.json").AsObject();
  city.Set("sid", SessionId());
  city.Set("serverTime", Vestra::TimeUtil::GetEpochTimestamp());
  const JsonObject site = city["outerSite"].AsObject();
  const JsonObject bundles = site["bundlesData"].AsObject(), configs = site["configsData"].AsObject();
  bundles.Set("bundlesVersion", 0);
  bundles.Set("rootUrls", ContentRoots("/"));
  configs.Set("configVersion", Vestra::GlobalVars::Version());
  configs.Set("rootUrls", ContentRoots("/config/"));
  return city;
}

// Whether the request has all these members.
bool Fits(const JsonObject& request, const JsonObject& wanted) {
  return std::all_of(wanted.begin(), wanted.end(), [&](const JsonObject::Member& member) {
    const JsonValue* value = request.Find(member.key);
    return value && *value == member.value;
  });
}

std::optional<JsonObject> StoredAnswer(const JsonObject& request) {
  const std::string method = request.GetText("method");
  bool known = false;
  for (const JsonValue& line : ReadStored("tutorial/answers.json").AsArray()) {
    const JsonObject rule = line.AsObject();
    if (rule.GetText("method") != method) continue;
    known = true;
    if (Fits(request, rule.GetObject("when").value_or(JsonObject()))) return rule["answer"].AsObject();
  }
  if (!known) LogError("GetResponseByMethod {}", method);
  return {};
}

}  // namespace

std::optional<JsonObject> TutorialResponder::GetResponseByMethod(const JsonObject& dataObj) {
  const std::string method = dataObj.GetText("method");
  if (method == "Initialize") return FirstCity();
  constexpr int productionTime = 180;  // seconds
  auto answer = method == "Building\\StartProduction"
                    ? JsonObject{{"timeleft", Vestra::TimeUtil::GetEpochTimestamp() + productionTime}}
                    : StoredAnswer(dataObj);
  if (answer) answer->Set("msgidx", dataObj.GetInt("msgidx", 0));
  return answer;
}

JsonObject TutorialResponder::ParseRequestJsonObject(const JsonObject& requestJsonObject) {
  const std::string action = requestJsonObject.GetText("action");
  const JsonObject data = requestJsonObject["data"].AsObject();
  if (action == "execute") return GetResponseByMethod(data).value_or(JsonObject());
  if (action != "executeBatch") return {};
  const JsonArray answers;
  for (const JsonValue& member : data["batchlist"].AsArray())
    answers.Add(GetResponseByMethod(member.AsObject()));
  return {{"batchResponse", answers}};
}

}  // namespace Ostrel
