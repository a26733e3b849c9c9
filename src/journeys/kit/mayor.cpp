/*
 * Sets up a city for a journey and watches what the player gets in it. Add() and Give() write into
 * the city's JSON, while the other methods look at the running game or wait for it.
 */
#include "journeys/kit/mayor.h"

#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "local/stored_object.h"

namespace Journeys {

using namespace platform;
using namespace Ostrel;

// It goes under the fixed addedId, by which Added() finds it again. The entry in "readyBuildings"
// makes it a finished building and not a site.
void Mayor::Add(const JsonObject& city, int entityId, Vestra::Vector2i cell) {
  PutEntity(city, entityId, addedId, cell);
  Vestra::SectionOf(city, "readyBuildings").Set(std::to_string(addedId), JsonObject{{"sceneId", addedId}});
}

// This sets the number; it does not add to what is there.
void Mayor::Give(const JsonObject& city, int itemId, int count) {
  Vestra::SectionOf(city, "inventory").Set(std::to_string(itemId), count);
}

int Mayor::Has(AwardType type) { return TheProfile().GetCurrencyCount(type); }

int Mayor::HasItem(int itemId) { return TheInventory().GetItemCount(itemId); }

Entity& Mayor::Added() { return *OwnCity().Entities.TryGetEntityBySceneId(addedId); }

// `count` is the whole sum he shall have, not the gain: with 50 coins and 20 to come, pass 70.
void Mayor::Gets(AwardType type, int count) {
  WaitsUntil(Format("he has {} {}", count, ToText(type)), [=] { return Has(type) == count; });
}

void Mayor::GetsItem(int itemId, int count) {
  WaitsUntil(Format("he has {} of the item {}", count, itemId), [=] { return HasItem(itemId) == count; });
}

void Mayor::SeesNoWindow() {
  WaitsUntil("all windows are closed", [] { return !TheWindows().IsAnyWindowOpen(); });
}

void Mayor::TapsOn(const Entity& entity) {
  LookAt(entity.IsometricData->Position());
  Waits(0.5f);
  // The footprint is asked for after the view has moved and had half a second to settle.
  Taps(Footprint(entity));
}

}  // namespace Journeys
