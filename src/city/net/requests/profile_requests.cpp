#include "city/net/requests/profile_requests.h"

#include "platform/object/described.h"

namespace Ostrel::NetworkRequests {

using namespace platform;
using Simple = NetworkRequetsSimple;
using enum NetworkRequestStickerbook;

RequestPtr SetUserNameRequest(std::string_view name) { return Call(Simple::SetUserName, {{"name", name}}); }
RequestPtr SetUserAvatarRequest(std::string_view avatarName) {
  return Call(Simple::SetUserAvatar, {{"avatar", avatarName}});
}
RequestPtr AcceptPrivacyRequest() { return Call(NetworkRequestPrivacy::Accept); }

// --- Awards

Ptr<JsonRequest<Resources>> Assistance::GetAwardRequest(int id, std::optional<int> promotionId, bool stop) {
  return New<JsonRequest<Resources>>(Simple::GetAward, ForPromotion({{"award_id", id}}, promotionId, stop),
                                     &AwardsOf);
}

Ptr<JsonRequest<Resources>> GetAdAwardRequest(std::string_view type, std::string_view transactionId,
                                              const JsonArray& awards) {
  return New<JsonRequest<Resources>>(
      Simple::GetAdAward, JsonObject{{"type", type}, {"transaction_id", transactionId}, {"awards", awards}},
      &AwardsOf);
}

RequestPtr ShowAdRequest(Callback<ShowAdResponse> callback, AdPlacementType placementType,
                         std::string_view transactionId) {
  return Ask(Simple::ShowAd,
             {{"provider", 0},
              {"transaction_id", transactionId},
              {"placement", static_cast<int>(placementType) + 1}},
             callback,
             [callback](const JsonObject& answer) { callback(ReadContract<ShowAdResponse>(answer)); });
}

RequestPtr BuyChestRequest(int chestId, Callback<Resources> callback) {
  return Ask(NetworkRequestChests::BuyChest, {{"chest_id", chestId}}, callback,
             [callback](const JsonObject& answer) {
               callback(Resource::DeserializeFromJsonArray(answer["awards"].AsArray()));
             });
}

// --- Expeditions

DESCRIBE(ExpeditionState) {}

RequestPtr ExpeditionGetFreeEnergy(Callback<JsonObject> callback) {
  return Ask(NetworkRequestExpedition::GetDailyEnergy, {}, callback);
}
Ptr<DataContractRequest<ExpeditionState>> ExpeditionGetStateRequest() {
  return New<DataContractRequest<ExpeditionState>>(NetworkRequestExpedition::GetState, JsonObject(),
                                                   &ReadContract<ExpeditionState>);
}

// --- News, stickers, skins and the fortune wheel

RequestPtr MarkNewsReadRequest() { return Call(NetworkRequestNews::MarkRead); }
RequestPtr GetNewsAwardRequest(int id, Callback<Resources> callback) {
  return AskAwards(NetworkRequestNews::GetAward, {{"article_id", id}}, callback);
}

RequestPtr UnlockStickerbookRequest() { return Call(UnlockStickerbook); }
RequestPtr LearnStickerRequest(const std::vector<int>& stickerIds) {
  return Call(LearnSticker, {{"stickerIds", JsonArray::From(stickerIds)}});
}
RequestPtr SeeStickerRequest(const std::vector<int>& stickerIds) {
  return Call(SeeSticker, {{"stickerIds", JsonArray::From(stickerIds)}});
}
RequestPtr AchieveStickerRequest(int stickerId) { return Call(AchieveSticker, {{"stickerId", stickerId}}); }
RequestPtr PasteStickerRequest(int stickerId, Callback<Resources> callback) {
  return AskAwards(PasteSticker, {{"stickerId", stickerId}}, callback);
}
RequestPtr FinishStageRequest(int stageId, Callback<FinishStageResponse> callback) {
  return Ask(FinishStage, {{"stageId", stageId}}, callback,
             [callback](const JsonObject& answer) { callback(ReadContract<FinishStageResponse>(answer)); });
}
RequestPtr FinishCollectionRequest(int collectionId, Callback<FinishCollectionResponse> callback) {
  return Ask(
      FinishCollection, {{"collectionId", collectionId}}, callback,
      [callback](const JsonObject& answer) { callback(ReadContract<FinishCollectionResponse>(answer)); });
}

RequestPtr SetSkinRequest(int sceneId, std::optional<int> skinId) {
  return Call(NetworkRequestSkins::ChangeForSceneObject, With({{"scene_id", sceneId}}, "skin_id", skinId));
}
RequestPtr RemoveFlagNewRequest(int skinId) {
  return Call(NetworkRequestSkins::RemoveFlagNew, {{"skin_id", skinId}});
}

RequestPtr GetWheelRequest(Callback<JsonObject> callback) {
  return Ask(NetworkRequestFortuneWheel::GetWheel, {}, callback);
}
RequestPtr SpinWheelRequest(Callback<JsonObject> callback, std::string_view spinMethod) {
  return Ask(NetworkRequestFortuneWheel::SpinWheel, {{"spin_method", spinMethod}}, callback);
}

}  // namespace Ostrel::NetworkRequests
