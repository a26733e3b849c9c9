#include <algorithm>

#include "local/city/city.h"

// Films that earn something. Each place has a few, which come back one at a time, also while the game is
// closed.
namespace Vestra {

using namespace platform;

namespace {

// In the order of their numbers, which begin at 1.
constexpr std::string_view placements[] = {
    "luckyWheel", "energy",        "expeditionenergy", "doubleaward_dailybonus", "doubleaward_quest",
    "ad_award",   "ad_accelerate", "ad_bank_cash",     "ad_bank_money",          "ad_bank_material"};

// What is left at the place now, after so many have been watched.
JsonObject CountAds(LocalCity& city, std::string_view place, int watched) {
  const JsonObject placement = SectionOf(city.Section("showAd"), place);
  const JsonObject settings = SectionOf(placement, "settings"), left = SectionOf(placement, "current_ads");
  const int most = settings.GetInt("count", 0), timeout = std::max(1, settings.GetInt("timeout", 0));
  const std::int64_t now = ServerSeconds();
  int count = left.GetInt("count", 0);
  std::int64_t next = left.GetLong("timer", now + timeout);
  for (; count < most && next <= now; next += timeout) ++count;
  if (count >= most) next = now + timeout;
  count = std::max(0, count - watched);
  left.Set("count", count);
  left.Set("timer", count < most ? JsonValue(next) : JsonValue());
  return left;
}

JsonArray EnergyForAd(LocalCity& city, std::string_view type, std::string_view pool) {
  const JsonObject energy = SectionOf(SectionOf(city.Player(), "energies"), pool);
  return JsonArray::Of(JsonObject{{"type", type}, {"count", energy.GetInt("restoreCountByWatchingAd", 0)}});
}

// At the other places the game claims it afterwards.
JsonArray AwardsOfAd(LocalCity& city, std::string_view place) {
  if (place == "energy") return EnergyForAd(city, "energy", "basic");
  if (place == "expeditionenergy") return EnergyForAd(city, "expedition_energy", "expedition");
  if (place != "luckyWheel") return {};
  const auto ticket = SectionOf(SectionOf(city.Section("luckyWheel"), "settings"), "cost").GetInt("item");
  return ticket ? JsonArray::Of(JsonObject{{"type", "item"}, {"itemId", *ticket}, {"count", 1}})
                : JsonArray();
}

JsonObject ShowAd(LocalCity& city, const JsonObject& question) {
  const int number = question.GetInt("placement", 0);
  if (number < 1 || number > std::ssize(placements)) Raise("There is no advertisement {}", number);
  const JsonObject answer = city.Give(AwardsOfAd(city, placements[number - 1]));
  answer.Set("current_ads", CountAds(city, placements[number - 1], 1));
  answer.Set("transaction_id", question.GetText("transaction_id"));
  return answer;
}

// The game names what the film earns: it is what its own window has promised.
JsonObject GetAdAward(LocalCity& city, const JsonObject& question) {
  return city.Give(ListOf(question, "awards"));
}

void BringAdsBack(LocalCity& city) {
  for (const std::string_view place : placements) CountAds(city, place, 0);
}

const SessionSteps adSteps{{"ads", BringAdsBack}};
const CityAnswers adAnswers{{"ShowAd", ShowAd}, {"GetAdAward", GetAdAward}};

}  // namespace
}  // namespace Vestra
