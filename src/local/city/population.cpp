#include "local/city/population.h"

#include "local/city/city.h"

namespace Vestra::Residents {

using namespace platform;

std::vector<JsonObject> All() {
  std::vector<JsonObject> residents;
  for (const JsonValue& resident : ListOf(ServerContent("population.json"), "residents"))
    residents.push_back(resident.AsObject());
  return residents;
}

std::optional<JsonObject> Find(int playerId) {
  return FindIn(ListOf(ServerContent("population.json"), "residents"), "player_id", playerId);
}

JsonObject PlayerRecord(const JsonObject& resident) {
  const int level = resident.GetNonNullInt("level");
  const JsonObject record{{"experience", 40 * level * level},
                          {"maxPopulation", 100 * level},
                          {"lastActivity", ServerSeconds() - 3600 * resident.GetInt("hoursAway", 0)}};
  for (const char* name : {"player_id", "bot", "name", "city_name", "gender", "level", "user_avatar"}) {
    if (const JsonValue* value = resident.Find(name)) record.Set(name, *value);
  }
  return record;
}

}  // namespace Vestra::Residents
