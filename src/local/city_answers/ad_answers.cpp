/*
 * Pays for watched films and counts how many are left at each place. ShowAd gives energy and wheel
 * tickets at once and notes the film as lastFilm; for the other places the game then sends
 * GetAdAward, which checks the claim against that note and removes it before paying. When a
 * session begins, one step brings back films whose time has come and another pays a noted film
 * that was not claimed. CountAds does the counting for both ShowAd and the session.
 */
#include <algorithm>

#include "city/config/configs_lib/quest_tables.h"
#include "core/collections/sequences.h"
#include "local/city/city.h"
#include "local/city/city_tables.h"
#include "local/shipped_table.h"

// Films that earn something. Each place has a few, which come back one at a time, also while the game is
// closed.
namespace Vestra {

using namespace platform;

namespace {

// Where the game notes which quest's reward a film is to double. Without that it doubles an order's.
constexpr std::string_view filmForQuest = "filmForQuest";

// In the order of their numbers, which begin at 1.
constexpr std::string_view placements[] = {
    "luckyWheel", "energy",        "expeditionenergy", "doubleaward_dailybonus", "doubleaward_quest",
    "ad_award",   "ad_accelerate", "ad_bank_cash",     "ad_bank_money",          "ad_bank_material"};

// What is left at the place now, after so many have been watched.
JsonObject CountAds(LocalCity& city, std::string_view place, int watched) {
  // Say 3 films at most, a timeout of 100, 1 left, the timer at 1000 and now 1150. The loop brings
  // one for 1000 and one for 1100, so the place is full and the wait would start afresh at 1250.
  // One watched film leaves 2, with the timer at 1250.
  const JsonObject placement = SectionOf(city.Section("showAd"), place);
  const JsonObject settings = SectionOf(placement, "settings"), left = SectionOf(placement, "current_ads");
  // A timeout of at least one second keeps a timer that is handed out later than now.
  const int most = settings.GetInt("count", 0), timeout = std::max(1, settings.GetInt("timeout", 0));
  const std::int64_t now = ServerSeconds();
  int count = left.GetInt("count", 0);
  std::int64_t next = left.GetLong("timer", now + timeout);
  for (; count < most && next <= now; next += timeout) ++count;
  // At a full place no wait is running, so the next one begins with the film watched now. At a
  // place that is not full, the wait already begun goes on.
  if (count >= most) next = now + timeout;
  count = std::max(0, count - watched);
  left.Set("count", count);
  // Null means that nothing is on its way, as the place is full.
  left.Set("timer", count < most ? JsonValue(next) : JsonValue());
  return left;
}

JsonArray EnergyForAd(LocalCity& city, std::string_view type, std::string_view pool) {
  // The amount belongs to the player's own energy pool and is 0 if the pool names none.
  const JsonObject energy = SectionOf(SectionOf(city.Player(), "energies"), pool);
  return JsonArray::Of(JsonObject{{"type", type}, {"count", energy.GetInt("restoreCountByWatchingAd", 0)}});
}

// At the other places the game claims it afterwards.
JsonArray AwardsOfAd(LocalCity& city, std::string_view place) {
  if (place == "energy") return EnergyForAd(city, "energy", "basic");
  if (place == "expeditionenergy") return EnergyForAd(city, "expedition_energy", "expedition");
  if (place != "luckyWheel") return {};
  // The prize is one piece of the item that a turn of the wheel costs; if the cost names no item,
  // there is none.
  const auto ticket = SectionOf(SectionOf(city.Section("luckyWheel"), "settings"), "cost").GetInt("item");
  return ticket ? JsonArray::Of(JsonObject{{"type", "item"}, {"itemId", *ticket}, {"count", 1}})
                : JsonArray();
}

JsonObject ShowAd(LocalCity& city, const JsonObject& question) {
  const int number = question.GetInt("placement", 0);
  // The numbers begin at 1 and the array at 0: placement 3 is placements[2], "expeditionenergy".
  if (number < 1 || number > std::ssize(placements)) Raise("There is no advertisement {}", number);
  const JsonObject answer = city.Give(AwardsOfAd(city, placements[number - 1]));
  answer.Set("current_ads", CountAds(city, placements[number - 1], 1));
  answer.Set("transaction_id", question.GetText("transaction_id"));
  // Each film replaces the note of the one before, so a claim can be made for the latest film
  // alone.
  city.Profile().Set("lastFilm", JsonObject{{"transaction_id", question.GetText("transaction_id")},
                                            {"place", placements[number - 1]}});
  return answer;
}

// --- What the game claims after a film. Its window has promised it, from the same tables.

bool IsRewardOfDoneQuest(LocalCity& city, const JsonArray& claim) {
  // The claim must equal the whole reward of a completed quest; a part of it or another amount
  // does not match.
  const JsonArray done = ListOf(city.Section("quests"), "complete");
  return std::ranges::any_of(ShippedTable<ConfigsLib::DbQuests>().Quests, [&](const auto& quest) {
    return quest.AwardResources && CityTables::Listed(*quest.AwardResources) == claim &&
           Contains(done, JsonValue(quest.Id));
  });
}

// The game draws the amount.
bool IsPromisedAt(std::string_view place, const JsonArray& claim) {
  const auto promised = ServerContent("film_awards.json").GetObject(place);
  if (!promised || claim.Size() != 1) return false;
  const JsonObject award = claim[0].AsObject();
  // Both bounds belong to the promise: with least 5 and most 10, a claim of 10 passes and one of
  // 11 does not.
  const int count = award.GetInt("count", 0);
  return award.GetText("type") == promised->GetText("type") && count >= promised->GetNonNullInt("least") &&
         count <= promised->GetNonNullInt("most");
}

JsonObject GetAdAward(LocalCity& city, const JsonObject& question) {
  const JsonObject film = city.Section("lastFilm");
  const std::string place = question.GetText("type");
  if (film.GetText("place") != place || film.GetText("transaction_id") != question.GetText("transaction_id"))
    Raise("No film was seen at {}, or it has been paid", place);
  const JsonArray claim = ListOf(question, "awards");
  const bool isDue =
      place == "doubleaward_quest" ? IsRewardOfDoneQuest(city, claim) : IsPromisedAt(place, claim);
  if (!isDue) Raise("A film at {} does not earn {}", place, claim.ToJson());
  // Removed before paying, so the same film cannot be claimed again. A claim refused above leaves
  // the note, and the next session can still pay it.
  city.Profile().Remove("lastFilm");
  return city.Give(claim);
}

JsonArray WhatHeWasPromised(LocalCity& city, std::string_view place) {
  if (const auto promised = ServerContent("film_awards.json").GetObject(place)) {
    // The amount that the game drew is not known here, so he gets the most that was possible.
    return JsonArray::Of(
        JsonObject{{"type", promised->GetText("type")}, {"count", promised->GetNonNullInt("most")}});
  }
  // Without a note the id is 0, and if no quest has that id, the list stays empty.
  const int id = city.Section("clientVars").GetInt(filmForQuest, 0);
  const auto& quests = ShippedTable<ConfigsLib::DbQuests>().Quests;
  const auto quest = std::ranges::find(quests, id, &ConfigsLib::DbQuest::Id);
  return quest != quests.end() && quest->AwardResources ? CityTables::Listed(*quest->AwardResources)
                                                        : JsonArray();
}

// The game may have ended between the film and its claim.
void PayUnclaimedFilm(LocalCity& city) {
  const auto film = city.Profile().GetObject("lastFilm");
  const std::string place = film ? film->GetText("place") : "";
  // Films that ShowAd has paid at once are in neither group, so they are not paid a second time.
  if (place == "doubleaward_quest" || ServerContent("film_awards.json").Contains(place)) {
    city.AddAwards(WhatHeWasPromised(city, place));
    city.Profile().Remove("lastFilm");
  }
  // Comes after the payment, which still reads it. It goes in any case, so an old quest is not
  // taken for that of a later film.
  city.Section("clientVars").Remove(filmForQuest);
}

void BringAdsBack(LocalCity& city) {
  // With no film watched, this just brings the count and timer up to now.
  for (const std::string_view place : placements) CountAds(city, place, 0);
}

const SessionSteps adSteps{{"ads", BringAdsBack}, {"film", PayUnclaimedFilm}};
const CityAnswers adAnswers{{"ShowAd", ShowAd}, {"GetAdAward", GetAdAward}};

}  // namespace
}  // namespace Vestra
