#pragma once

#include "city/net/requests/wire_values.h"

// Calls that change the map. The buildings and the objects that make them send them.
namespace Ostrel::NetworkRequests {

// --- Buildings

RequestPtr BuildBuildingRequest(int sceneId, bool isCooldownCompletion, Callback<Resources> callback);
// The awards, and the stickers if the building brings any.
RequestPtr FinishBuildingRequest(int sceneId, Callback<Resources, std::vector<int>> callback);
RequestPtr UpgradeBuildingRequest(int sceneId, int entityId);  // to this kind
RequestPtr BuyProductionSlotRequest(int sceneId);

// --- Whatever stands on the map

// The scene id, and the awards if the server speaks of them.
RequestPtr BuyEntityRequest(const EntityOnMap& entity, Callback<int, std::optional<Resources>> callback,
                            std::optional<int> promotionId = {});
RequestPtr SellEntityRequest(int sceneId, Callback<Resources> callback = {});
struct DamageEntityResponse {
  Resources Awards, AwardsLeft;
};
RequestPtr DamageEntityRequest(int sceneId, int energyCount, Callback<DamageEntityResponse> callback);

// --- Crafts, locations and waiting times

RequestPtr CraftItemRequest(int sceneId, int craftId);
RequestPtr CraftAwardRequest(int sceneId, int slotIndex);
platform::Ptr<JsonRequest<platform::JsonObject>> OpenLocationRequest(std::string_view location,
                                                                     bool withCash);

ENUM(FlushTimerType, Production, Craft, Event, BuildStep);
std::string_view GetTypeString(FlushTimerType type);  // empty for productions
RequestPtr FlushTimerRequest(FlushTimerType type, int sceneId, int cash, std::optional<int> eventId,
                             bool isFree);

}  // namespace Ostrel::NetworkRequests
