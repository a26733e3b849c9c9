#include "city/net/requests/map_requests.h"

#include "core/constants/city_game.h"

namespace Ostrel::NetworkRequests {

using namespace platform;
using enum NetworkRequestBuilding;
using enum NetworkRequestEntity;
using enum NetworkRequestCraft;

RequestPtr BuildBuildingRequest(int sceneId, bool isCooldownCompletion, Callback<Resources> callback) {
  return AskAwards(BuildBuilding, {{"sceneId", sceneId}, {"isCooldownCompletion", isCooldownCompletion}},
                   callback);
}

RequestPtr FinishBuildingRequest(int sceneId, Callback<Resources, std::vector<int>> callback) {
  return Ask(FinishBuilding, {{"sceneId", sceneId}, {"bonus", nullptr}, {"enabled", true}}, callback,
             [callback](const JsonObject& answer) {
               const bool hasStickers = answer.GetArray("stickers").has_value();
               callback(AwardsOf(answer), hasStickers ? IntsOf(answer, "stickers") : std::vector<int>());
             });
}

RequestPtr UpgradeBuildingRequest(int sceneId, int entityId) {
  return Call(UpgradeBuilding, {{"sceneId", sceneId}, {"entityId", entityId}});
}
RequestPtr BuyProductionSlotRequest(int sceneId) { return Call(BuyProductionSlot, {{"sceneId", sceneId}}); }

RequestPtr BuyEntityRequest(const EntityOnMap& entity, Callback<int, std::optional<Resources>> callback,
                            std::optional<int> promotionId) {
  const JsonObject data{{"entityId", entity.EntityId},
                        {"sceneId", entity.SceneId},
                        {"x", entity.x},
                        {"y", entity.y},
                        {"dir", Consts::GetDirection(entity.Facing)},
                        {"stored", entity.Stored},
                        {"enable", entity.Enabled},
                        {"location", entity.Location}};
  return Ask(BuyEntity, With(data, "promotion_id", promotionId), callback,
             [callback, sceneId = entity.SceneId](const JsonObject& answer) {
               callback(sceneId, Resource::DeserializeAwardsFromJsonObj(answer));
             });
}

RequestPtr SellEntityRequest(int sceneId, Callback<Resources> callback) {
  return AskAwards(SellEntity, {{"sceneId", sceneId}}, callback);
}

RequestPtr DamageEntityRequest(int sceneId, int energyCount, Callback<DamageEntityResponse> callback) {
  const auto read = [](const JsonObject& answer, std::string_view name) {
    return answer.Contains(name) ? Resource::DeserializeFromJsonArray(answer[name].AsArray()) : Resources();
  };
  return Ask(DamageEntity, {{"sceneId", sceneId}, {"energyCount", energyCount}}, callback,
             [callback, read](const JsonObject& answer) {
               callback({.Awards = read(answer, "awards"), .AwardsLeft = read(answer, "awards_left")});
             });
}

RequestPtr CraftItemRequest(int sceneId, int craftId) {
  return Call(CraftItem, {{"id", craftId}, {"sceneId", sceneId}});
}
RequestPtr CraftAwardRequest(int sceneId, int slotIndex) {
  return Call(CraftAward, {{"sceneId", sceneId}, {"slotIndex", slotIndex}});
}

Ptr<JsonRequest<JsonObject>> OpenLocationRequest(std::string_view location, bool withCash) {
  return New<JsonRequest<JsonObject>>(NetworkRequestLocation::OpenLocation,
                                      WithTrue({{"location", location}}, "unlock", withCash),
                                      [](const JsonObject& answer) { return answer; });
}

std::string_view GetTypeString(FlushTimerType type) {
  constexpr std::string_view texts[] = {"", "craft", "flushEvent", "flushStepCd"};
  return texts[static_cast<int>(type)];
}

RequestPtr FlushTimerRequest(FlushTimerType type, int sceneId, int cash, std::optional<int> eventId,
                             bool isFree) {
  const std::string_view text = GetTypeString(type);
  JsonObject data = With({}, "type", text.empty() ? std::nullopt : std::optional(text));
  data = With(data, "eventId", eventId);
  data.Add("sceneId", sceneId);
  data.Add("cash", cash);
  data.Add("free_tutor", isFree);
  return Call(NetworkRequetsSimple::FlushTimer, data);
}

}  // namespace Ostrel::NetworkRequests
