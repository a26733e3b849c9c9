#include "city/config/configs_lib/quest_tables.h"
#include "core/collections/sequences.h"
#include "local/city/city_tables.h"
#include "local/city/population.h"
#include "local/city_answers/social/social_life.h"
#include "local/shipped_table.h"

// Requests, calls and gifts. Only what the city holds is paid, and only once.
namespace Vestra {

using namespace platform;

namespace {

// --- Between friends

JsonObject SendRequestToFriends(LocalCity& city, const JsonObject& question) {
  const JsonObject about = SectionOf(question, "adinfo");
  if (!about.GetInt("itemId") && !about.GetInt("eventId")) Raise("A request must be for an item or a party");
  for (const JsonValue& id : ListOf(question, "recipients")) {
    const auto resident = Residents::Find(id.ToInt());
    if (!resident || Contains(city.List("requestedPlayers"), id)) continue;
    city.List("requestedPlayers").Add(id);
    if (SocialLife::IsAwake(city, *resident))
      SocialLife::Plan(city, SocialLife::Deed::AnswersRequest, id.ToInt(), about);
  }
  return {};
}

void GrantAnswer(LocalCity& city, const JsonObject& answer) {
  if (const auto itemId = answer.GetInt("itemId")) return city.Add("item", 1, *itemId);
  SocialLife::SeatGuest(city, answer);
}

JsonObject ResolveRequest(LocalCity& city, const JsonObject& question) {
  const JsonObject answers = city.Section("requestsAccepted");
  const JsonArray accepted, granted;
  for (const JsonValue& id : ListOf(question, "accepted"))
    if (city.Section("requests").Remove(std::to_string(id.ToInt()))) accepted.Add(id);
  for (const JsonValue& id : ListOf(question, "expired")) {
    // The letters to a party that has ended go unread. Its reward may still wait, and counts all guests.
    const auto answer = answers.GetObject(std::to_string(id.ToInt()));
    if (answer && answer->Contains("eventId")) SocialLife::SeatGuest(city, *answer);
    answers.Remove(std::to_string(id.ToInt()));
  }
  for (const JsonValue& id : ListOf(question, "granted")) {
    const auto answer = answers.GetObject(std::to_string(id.ToInt()));
    if (!answer) continue;
    GrantAnswer(city, *answer);
    answers.Remove(std::to_string(id.ToInt()));
    granted.Add(id);
  }
  return {{"accepted", accepted}, {"granted", granted}};
}

JsonObject GetRequests(LocalCity& city, const JsonObject&) {
  return {{"requests", city.Section("requests")}, {"requestsAccepted", city.Section("requestsAccepted")}};
}

// --- Those who have stayed away

void PayForWakingUp(LocalCity& city) {
  constexpr int reward = 356;
  for (const auto& action : ShippedTable<ConfigsLib::DbActions>())
    if (action.Id == reward) city.AddAwards(CityTables::Drop(action.Awards));
}

JsonObject WakeUpRequest(LocalCity& city, const JsonObject& question) {
  const JsonArray called = ListOf(city.Section("wake_up"), "not_awakened_friends");
  for (const JsonValue& id : ListOf(question, "recipients")) {
    const auto resident = Residents::Find(id.ToInt());
    if (!resident || SocialLife::IsAwake(city, *resident) || FindIn(called, "playerId", id.ToInt())) continue;
    called.Add(JsonObject{{"playerId", id}, {"time", ServerSeconds()}});
    SocialLife::Plan(city, SocialLife::Deed::Returns, id.ToInt());
  }
  return {};
}

JsonObject GetWakeUpAward(LocalCity& city, const JsonObject& question) {
  const JsonArray paid, left;
  for (const JsonValue& returned : ListOf(city.Section("wake_up"), "awakened_friends")) {
    const JsonValue id = returned.AsObject()["playerId"];
    if (!Contains(ListOf(question, "recipients"), id)) {
      left.Add(returned);
    } else if (!Contains(paid, id)) {
      paid.Add(id);
      PayForWakingUp(city);
    }
  }
  city.Section("wake_up").Set("awakened_friends", left);
  return {{"friendIds", paid}};
}

JsonObject WakeUp(LocalCity& city, const JsonObject&) {
  const bool wasCalled = city.Section("wake_up").GetBool("wake_up", false);
  city.Section("wake_up").Set("wake_up", false);
  if (wasCalled) PayForWakingUp(city);
  return {{"success", wasCalled}};
}

JsonObject GetWakeUpState(LocalCity& city, const JsonObject&) {
  return {{"awakened_friends", ListOf(city.Section("wake_up"), "awakened_friends")}};
}

// --- From the game

JsonObject WaitingGifts(LocalCity& city) { return SectionOf(city.Section("social"), "gifts"); }
JsonArray GiftOrigins() { return ListOf(ServerContent("friendship.json"), "gifts"); }

JsonObject GetEncouragements(LocalCity& city, const JsonObject&) {
  const JsonArray waiting;
  for (const auto& [_, gift] : WaitingGifts(city))
    if (FindIn(GiftOrigins(), "id", gift.AsObject().GetNonNullInt("originId"))) waiting.Add(gift);
  return {{"origins", GiftOrigins()}, {"encouragements", waiting}};
}

JsonObject ResolveEncouragements(LocalCity& city, const JsonObject& question) {
  const JsonArray granted;
  for (const JsonValue& id : ListOf(question, "granted")) {
    const auto gift = WaitingGifts(city).GetObject(std::to_string(id.ToInt()));
    const auto origin = gift ? FindIn(GiftOrigins(), "id", gift->GetNonNullInt("originId")) : std::nullopt;
    if (!origin) continue;
    WaitingGifts(city).Remove(std::to_string(id.ToInt()));
    city.AddAwards(ListOf(*origin, "awards"));
    granted.Add(id);
  }
  return {{"granted", granted}};
}

// A refusal would end the session. So a code that is used up, or unknown, shows a gift that cannot be taken.
JsonObject UseCode(LocalCity& city, const JsonObject& question) {
  const std::string code = question.GetText("code");
  const JsonObject used = SectionOf(city.Section("social"), "usedCodes");
  const auto originId = SectionOf(ServerContent("friendship.json"), "codes").GetInt(code);
  if (originId && !used.Contains(code)) used.Set(code, SocialLife::ListGift(city, *originId)["id"]);
  const auto origin = originId ? FindIn(GiftOrigins(), "id", *originId) : std::nullopt;
  const JsonObject nothing{{"id", 0}, {"type", 0}, {"awards", JsonArray()}};
  return {{"id", used.GetInt(code, 0)}, {"createdAt", ServerSeconds()}, {"origin", origin.value_or(nothing)}};
}

JsonObject GetFbFanAward(LocalCity& city, const JsonObject&) {
  const bool isFan = city.Section("social").GetBool("isFan", false);
  city.Section("social").Set("isFan", true);
  return city.Give(isFan ? JsonArray() : ListOf(ServerContent("friendship.json"), "fanAwards"));
}

const CityAnswers mailAnswers{
    {"Request\\SendRequest", SendRequestToFriends},
    {"Request\\ResolveRequest", ResolveRequest},
    {"Request\\GetRequests", GetRequests},
    {"Request\\WakeUpRequest", WakeUpRequest},
    {"Request\\GetWakeUpAward", GetWakeUpAward},
    {"Request\\WakeUp", WakeUp},
    {"Request\\GetWakeUpState", GetWakeUpState},
    {"Encouragement\\GetEncouragements", GetEncouragements},
    {"Encouragement\\ResolveEncouragements", ResolveEncouragements},
    {"Encouragement\\UseCode", UseCode},
    {"GetFbFanAward", GetFbFanAward},
};

}  // namespace
}  // namespace Vestra
