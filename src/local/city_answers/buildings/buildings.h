#pragma once

#include "city/config/configs_lib/entity_tables.h"
#include "core/geometry/vector2i.h"
#include "local/city/city.h"

// What the answers about the things on the map share.
namespace Vestra::Buildings {

const ConfigsLib::DbEntity& RowAt(LocalCity& city, int sceneId);  // an empty one where nothing stands
// Whether nothing stands where this would, whichever way it is turned.
bool IsFree(LocalCity& city, std::string_view location, int entityId, Vector2i cell);

void Charge(LocalCity& city, const std::vector<ConfigsLib::DbResource>& price);
void Charge(LocalCity& city, const platform::JsonArray& price);
// Every deed is worth a little experience.
platform::JsonObject Reward(LocalCity& city, const platform::JsonArray& awards = {});
void BeginConstruction(LocalCity& city, int sceneId);
void Remove(LocalCity& city, int sceneId);
void Forget(LocalCity& city, int sceneId);  // all that it was doing

void HandOutCrafts(LocalCity& city, int sceneId);  // also those that are still being made
void BeginRent(LocalCity& city, int sceneId);      // of a house; nothing for others
bool HurryCooldown(LocalCity& city, int sceneId);  // ends the wait of a step, if there is one

}  // namespace Vestra::Buildings
