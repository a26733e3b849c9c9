/*
 * Reads the residents from the shipped population table, puts their two names into the game's
 * language, and turns a resident into the player record that the game gets from the server.
 */
#include "local/city/population.h"

#include "local/city/city.h"

namespace Vestra::Residents {

using namespace platform;

static JsonObject InLanguage(const JsonObject& resident) {
  for (const char* name : {"name", "city_name"}) resident.Set(name, InGameLanguage(resident[name]));
  return resident;
}

std::vector<JsonObject> All() {
  std::vector<JsonObject> residents;
  for (const JsonValue& resident : ListOf(ServerContent("population.json"), "residents"))
    residents.push_back(InLanguage(resident.AsObject()));
  return residents;
}

std::optional<JsonObject> Find(int playerId) {
  const auto found = FindIn(ListOf(ServerContent("population.json"), "residents"), "player_id", playerId);
  return found ? std::optional(InLanguage(*found)) : std::nullopt;
}

JsonObject PlayerRecord(const JsonObject& resident) {
  const int level = resident.GetNonNullInt("level");
  // Level 10 gives 40 * 10 * 10 = 4000 experience and a population of 1000. The last activity is
  // reckoned back from now, so a resident is equally long away whenever the record is made.
  const JsonObject record{{"experience", 40 * level * level},
                          {"maxPopulation", 100 * level},
                          {"lastActivity", ServerSeconds() - 3600 * resident.GetInt("hoursAway", 0)}};
  // Members that the resident lacks are left out of the record instead of being set to null.
  for (const char* name : {"player_id", "bot", "name", "city_name", "gender", "level", "user_avatar"}) {
    if (const JsonValue* value = resident.Find(name)) record.Set(name, *value);
  }
  return record;
}

}  // namespace Vestra::Residents
