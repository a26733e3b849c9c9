/*
 * Keeps one player's city as JSON in a file and answers the game's questions about it.
 * AnswerInCity finds a handler by the question's "method", marks the city as changed and lets the
 * handler work on it. Balances move through Add, which AddAwards calls for every award that is an
 * object. Once the game has handed over a CityBalances, HasChanged and Save let it write its own
 * balances into the city first.
 */
#include "local/city.h"

#include <algorithm>

#include "platform/content/content.h"
#include "platform/device/service_memory.h"
#include "platform/files/files.h"
#include "platform/loop/time.h"

namespace Vestra {

using namespace platform;

namespace {

JsonObject NewCity() {
  const auto text = ReadContent("local/city.json");
  if (!text) Raise("content/local/city.json is missing: there is no city to begin with");
  const JsonObject city = ParseJson(*text, "local/city.json").AsObject();
  const JsonObject player = city["player"].AsObject();
  player.Set("merge_udid", NewGuid());  // the merge game keeps its saves under this name
  player.Set("creationTime", ServerSeconds());
  return city;
}

void AddTo(const JsonObject& object, std::string_view name, int count) {
  // A missing balance counts as 0, and none falls below it: 3 with a count of -5 leaves 0.
  object.Set(name, std::max<std::int64_t>(0, object.GetLong(name, 0) + count));
}

}  // namespace

std::int64_t ServerSeconds() { return static_cast<std::int64_t>(DateTime::UtcNow().ToUnixSeconds()); }

LocalCity::LocalCity(std::string file) : stored_(New<StoredObject>(file, NewCity())) {
  if (FileExists(file)) return;
  // The merge game's saves hang on the name of this player: in the next run he must still have it.
  stored_->HasChanged();
  stored_->Save();
}

void LocalCity::Add(std::string_view type, int count, int itemId) const {
  if (type == "item") return AddTo(Section("inventory"), std::to_string(itemId), count);
  if (type == "experience") return AddTo(Player(), "experienceOnLevel", count);
  if (type == "energy" || type == "expedition_energy") {
    const JsonObject energies = SectionOf(Player(), "energies");
    return AddTo(SectionOf(energies, type == "energy" ? "basic" : "expedition"), "energy", count);
  }
  // A type that is not named here changes nothing and raises nothing.
  if (type == "money" || type == "cash" || type == "material") AddTo(Player(), type, count);
}

void LocalCity::AddAwards(const JsonArray& awards) const {
  for (const JsonValue& award : awards) {
    if (award.Kind() != JsonKind::Object) continue;
    const JsonObject resource = award.AsObject();
    const JsonValue* count = resource.Find("count");
    Add(resource.GetText("type"), count ? count->ToInt() : 0, resource.GetInt("itemId", 0));
  }
}

void LocalCity::HasChanged() {
  if (balances_) balances_->WriteBalances(Player(), Section("inventory"));
  stored_->HasChanged();
}

void LocalCity::Save() {
  // The game may have spent something since the last question, so its balances are fetched before
  // the file is written.
  if (balances_) HasChanged();
  stored_->Save();
}

JsonObject AnswerInCity(LocalCity& city, const JsonObject& question) {
  const CityAnswer answer = CityAnswers::Find(question.GetText("method"));
  if (!answer) return {};
  // This comes before the handler, so that awards are added to what the game holds now and not to
  // older balances.
  city.HasChanged();
  return answer(city, question);
}

}  // namespace Vestra
