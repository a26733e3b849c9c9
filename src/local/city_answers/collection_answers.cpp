/*
 * Keeps the state of each feature in its own section or list of the city, and works on it in two
 * ways: session steps refresh what is on offer, and answers change it when the game asks by method
 * name. The two tables at the end bind the functions to their names. Awards go through city.Give,
 * whose result becomes the answer. JSON objects are shared handles, so even a const one taken from
 * a section changes that section.
 */
#include "local/city/city.h"
#include "local/city_answers/buildings/buildings.h"
#include "platform/object/random.h"

// News, skins, chests and the daily energy.
namespace Vestra {

using namespace platform;

namespace {

// --- News

// A new player has enough to look at: they come when he is back, and some from a certain level on.
void ListNews(LocalCity& city) {
  const JsonObject news = city.Section("news");
  if (news.GetBool("hasPlayed", false)) {
    const JsonArray items = ListOf(news, "items");
    items.Clear();
    for (const JsonValue& item : ServerContent("news.json")["items"].AsArray()) {
      // An item with a fromLevel of 5 is left out at level 4 and joins in the first session at
      // level 5.
      if (item.AsObject().GetInt("fromLevel", 1) <= city.Player().GetInt("level", 1)) items.Add(item);
    }
  }
  news.Set("hasPlayed", true);
  city.HasChanged();
}

JsonObject MarkNewsRead(LocalCity& city, const JsonObject&) {
  const JsonObject news = city.Section("news");
  // The read ids are kept apart from the items, so they outlast the clearing in ListNews.
  for (const JsonValue& item : ListOf(news, "items"))
    AddId(ListOf(news, "read"), item.AsObject().GetNonNullInt("id"));
  return {};
}

// Once each.
JsonObject GetNewsAward(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("article_id");
  const JsonObject news = city.Section("news");
  const auto item = FindIn(ListOf(news, "items"), "id", id);
  const JsonArray awarded = ListOf(news, "awarded");
  // RemoveId tells whether the id was there; adding it back afterwards keeps it listed once.
  const bool again = RemoveId(awarded, id);
  awarded.Add(id);
  return city.Give(item && !again ? item->GetArray("awards").value_or(JsonArray()) : JsonArray());
}

// --- Skins. A building wears one at most.

JsonObject ChangeSkin(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("scene_id");
  const JsonArray skins = city.List("skins");
  // Taken off every skin first, so a skin_id that matches none leaves the building without a skin.
  for (const JsonValue& skin : skins) RemoveId(ListOf(skin.AsObject(), "used"), sceneId);
  if (const auto worn = FindIn(skins, "id", question.GetInt("skin_id", 0)))
    AddId(ListOf(*worn, "used"), sceneId);
  return {};
}
JsonObject RemoveFlagNew(LocalCity& city, const JsonObject& question) {
  if (const auto skin = FindIn(city.List("skins"), "id", question.GetNonNullInt("skin_id")))
    skin->Set("isNew", false);
  return {};
}

// --- Chests and the daily energy

void ListChests(LocalCity& city) {
  city.Section("chests").Set("settings", ServerContent("chests.json")["settings"]);
}

// Free chests go first: 3 left become 2, the last one removes its entry, and only with none left
// is the price charged.
void PayForChest(LocalCity& city, const JsonObject& chest) {
  const JsonObject free = SectionOf(city.Section("chests"), "freeChests");
  const std::string id = std::to_string(chest.GetNonNullInt("id"));
  const int left = free.GetInt(id, 0);
  if (left > 1) return free.Set(id, left - 1);
  free.Remove(id);
  if (left == 1) return;
  Buildings::Charge(city, chest.GetArray("price").value_or(JsonArray()));
}

JsonObject BuyChest(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("chest_id");
  const auto chest = FindIn(ListOf(city.Section("chests"), "settings"), "id", id);
  if (!chest) Raise("There is no chest {}", id);
  PayForChest(city, *chest);
  const JsonArray possible = ListOf(*chest, "availableAwards");
  if (possible.IsEmpty()) return city.Give({});
  // Copied by way of its text, because setting the count on the shared object would overwrite the
  // range in the settings with the number drawn.
  const JsonObject award =
      JsonObject::Parse(possible[RandomInt(0, static_cast<int>(possible.Size()))].ToJson());
  const JsonObject range = SectionOf(award, "count");
  // The upper bound is exclusive, hence the + 1: from 2 to 5 draws from RandomInt(2, 6).
  award.Set("count", RandomInt(range.GetInt("from", 1), range.GetInt("to", 1) + 1));
  return city.Give(JsonArray::Of(award));
}

void RenewDailyEnergy(LocalCity& city) {
  const JsonObject daily = city.Section("dailyExpeditionEnergy");
  daily.Set("have_award_energy", daily.GetLong("next_free_energy_time", 0) <= ServerSeconds());
}

JsonObject GetDailyEnergy(LocalCity& city, const JsonObject&) {
  constexpr int day = 86400;
  // Renewed here too, since the energy may have fallen due, or been taken, since the session
  // began.
  RenewDailyEnergy(city);
  const JsonObject daily = city.Section("dailyExpeditionEnergy");
  const JsonArray awards;
  if (daily.GetBool("have_award_energy", false)) {
    daily.Set("next_free_energy_time", ServerSeconds() + day);
    awards.Add(JsonObject{{"type", "expedition_energy"}, {"count", daily.GetInt("award_energy_count", 0)}});
  }
  const JsonObject answer = city.Give(awards);
  answer.Set("next_free_energy_time", daily["next_free_energy_time"]);
  return answer;
}

const SessionSteps collectionSteps{
    {"news", ListNews}, {"chests", ListChests}, {"daily energy", RenewDailyEnergy}};

const CityAnswers collectionAnswers{
    {"News\\MarkRead", MarkNewsRead},
    {"News\\GetAward", GetNewsAward},
    {"Skins\\ChangeForSceneObject", ChangeSkin},
    {"Skins\\RemoveFlagNew", RemoveFlagNew},
    {"Chests\\BuyChest", BuyChest},
    {"Expedition\\GetDailyEnergy", GetDailyEnergy},
};

}  // namespace
}  // namespace Vestra
