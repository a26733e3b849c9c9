#pragma once

#include "city/net/objects/player_data.h"
#include "city/net/requests/wire_values.h"
#include "telemetry/ads/ad_placement.h"

// Calls about the player himself and what he has.
namespace Ostrel::NetworkRequests {

RequestPtr SetUserNameRequest(std::string_view name);
RequestPtr SetUserAvatarRequest(std::string_view avatarName);
RequestPtr AcceptPrivacyRequest();

// --- Awards, for those who give them themselves

namespace Assistance {
platform::Ptr<JsonRequest<Resources>> GetAwardRequest(int id, std::optional<int> promotionId, bool stop);
}

platform::Ptr<JsonRequest<Resources>> GetAdAwardRequest(std::string_view type, std::string_view transactionId,
                                                        const platform::JsonArray& awards);
RequestPtr ShowAdRequest(Callback<ShowAdResponse> callback, AdPlacementType placementType,
                         std::string_view transactionId);
RequestPtr BuyChestRequest(int chestId, Callback<Resources> callback);

// --- Expeditions

RequestPtr ExpeditionGetFreeEnergy(Callback<platform::JsonObject> callback);
struct ExpeditionState {
  static void Describe(platform::Description<ExpeditionState>);
  std::optional<platform::JsonArray> ObstaclesJson;
  void PostProcess(const platform::JsonObject& json) { ObstaclesJson = json.GetArray("obstacles"); }
};
platform::Ptr<DataContractRequest<ExpeditionState>> ExpeditionGetStateRequest();

// --- News, stickers, skins and the fortune wheel

RequestPtr MarkNewsReadRequest();  // all of them
RequestPtr GetNewsAwardRequest(int id, Callback<Resources> callback);

RequestPtr UnlockStickerbookRequest();
RequestPtr LearnStickerRequest(const std::vector<int>& stickerIds);
RequestPtr SeeStickerRequest(const std::vector<int>& stickerIds);
RequestPtr AchieveStickerRequest(int stickerId);
RequestPtr PasteStickerRequest(int stickerId, Callback<Resources> callback = {});
RequestPtr FinishStageRequest(int stageId, Callback<FinishStageResponse> callback);
RequestPtr FinishCollectionRequest(int collectionId, Callback<FinishCollectionResponse> callback);

RequestPtr SetSkinRequest(int sceneId, std::optional<int> skinId);  // none takes it off
RequestPtr RemoveFlagNewRequest(int skinId);

RequestPtr GetWheelRequest(Callback<platform::JsonObject> callback);
RequestPtr SpinWheelRequest(Callback<platform::JsonObject> callback,
                            std::string_view spinMethod);  // "item", "cash"

}  // namespace Ostrel::NetworkRequests
