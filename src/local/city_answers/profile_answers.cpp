#include <algorithm>

#include "local/city.h"

// The player's own things: balances, items, settings, names, advertisements.
namespace Vestra {

using namespace platform;

namespace {

// The change was made in the game already, which also knows what it may not go below.
JsonObject ChangeBalance(LocalCity& city, const JsonObject& question) {
  city.Add(question.GetText("type"), question.GetInt("count", 0), question.GetInt("itemId", 0));
  return {};
}

JsonObject BuyItems(LocalCity& city, const JsonObject& question) {
  for (const JsonValue& item : question.GetArray("itemIds").value_or(JsonArray()))
    city.Add("item", 1, item.ToInt());
  return {};
}

JsonObject BuyResource(LocalCity& city, const JsonObject& question) {
  city.Add(question.GetText("resource"), question.GetInt("quantity", 0));
  return {};
}

// Some items are things for the map: they stand there from now on.
JsonObject UseItem(LocalCity& city, const JsonObject& question) {
  city.Add("item", -1, question.GetNonNullInt("itemId"));
  if (question.Contains("sceneId")) {
    const JsonObject entity = JsonObject::Parse(question.ToJson());
    entity.Set("method", "Entity\\SaveEntity");
    entity.Set("stored", false);
    AnswerInCity(city, entity);
  }
  return {{"result", JsonArray()}};
}

JsonObject SaveSettings(LocalCity& city, const JsonObject& question) {
  const JsonObject settings = city.Section("settings");
  for (const char* name : {"music", "sound", "payConfirm"})
    settings.Set(name, question.GetBool(name, false) ? 1 : 0);
  settings.Set("quality", question.GetInt("quality", 0));
  return {};
}

JsonObject SetClientVar(LocalCity& city, const JsonObject& question) {
  const JsonObject variables = city.Section("clientVars");
  const JsonValue* value = question.Find("value");
  const std::string name = question.GetNonEmptyString("name");
  if (value && !value->IsNull()) {
    variables.Set(name, *value);
  } else {
    variables.Remove(name);
  }
  return {};
}

JsonObject SetCityName(LocalCity& city, const JsonObject& question) {
  city.Player().Set("city_name", question.GetNonEmptyString("name"));
  return {};
}

JsonObject SetUserName(LocalCity& city, const JsonObject& question) {
  city.Player().Set("name", question.GetNonEmptyString("name"));
  return {};
}

JsonObject SetUserAvatar(LocalCity& city, const JsonObject& question) {
  city.Player().Set("user_avatar", question.GetNonEmptyString("avatar"));
  return {};
}

JsonObject SetGreetingMessage(LocalCity& city, const JsonObject& question) {
  city.Profile().Set("greetingMessage", question.GetText("message"));
  return {};
}

JsonObject Ping(LocalCity&, const JsonObject&) { return {{"success", true}}; }

// The placements in the order of their numbers, which begin at 1.
constexpr const char* placements[] = {
    "luckyWheel", "energy",        "expeditionenergy", "doubleaward_dailybonus", "doubleaward_quest",
    "ad_award",   "ad_accelerate", "ad_bank_cash",     "ad_bank_money",          "ad_bank_material"};

JsonObject ShowAd(LocalCity& city, const JsonObject& question) {
  const int number = question.GetInt("placement", 0);
  if (number < 1 || number > static_cast<int>(std::size(placements)))
    Raise("There is no advertisement {}", number);
  const JsonObject placement = SectionOf(city.Section("showAd"), placements[number - 1]);
  const JsonObject left = SectionOf(placement, "current_ads");
  left.Set("count", std::max(0, left.GetInt("count", 0) - 1));
  left.Set("timer", ServerSeconds() + SectionOf(placement, "settings").GetInt("timeout", 0));

  const JsonArray awards;
  if (number == 2 || number == 3) {
    const char* pool = number == 2 ? "basic" : "expedition";
    const JsonObject energies = SectionOf(city.Player(), "energies");
    awards.Add(JsonObject{{"type", number == 2 ? "energy" : "expedition_energy"},
                          {"count", SectionOf(energies, pool).GetInt("restoreCountByWatchingAd", 0)}});
  }
  city.AddAwards(awards);
  return {{"current_ads", left}, {"transaction_id", question.GetText("transaction_id")}, {"awards", awards}};
}

// The game names what the film earns: it is what its own window has promised.
JsonObject GetAdAward(LocalCity& city, const JsonObject& question) {
  const JsonArray awards = question.GetArray("awards").value_or(JsonArray());
  city.AddAwards(awards);
  return {{"awards", awards}};
}

JsonObject GetProtectEnergyInfo(LocalCity& city, const JsonObject&) {
  city.FollowClock();
  return {{"protectEnergy", SectionOf(city.Player(), "protectEnergy")}};
}

const CityAnswers answers{
    {"Merge", ChangeBalance},
    {"Cheat", ChangeBalance},
    {"BuyItems", BuyItems},
    {"UseItem", UseItem},
    {"Bank\\BuyResource", BuyResource},
    {"SaveSettings", SaveSettings},
    {"SetClientVar", SetClientVar},
    {"SetCityName", SetCityName},
    {"SetUserName", SetUserName},
    {"SetUserAvatar", SetUserAvatar},
    {"SetGreetingMessage", SetGreetingMessage},
    {"Ping", Ping},
    {"ShowAd", ShowAd},
    {"GetAdAward", GetAdAward},
    {"GetProtectEnergyInfo", GetProtectEnergyInfo},
};

}  // namespace
}  // namespace Vestra
