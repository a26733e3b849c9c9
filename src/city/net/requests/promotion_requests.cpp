#include "city/net/requests/promotion_requests.h"

#include <algorithm>

#include "core/behaviours/game_load.h"
#include "platform/object/described.h"

namespace Ostrel::NetworkRequests::Promotion {

using namespace platform;
using enum NetworkRequestPromotion;
using enum NetworkRequestScratchCards;

RequestPtr SetPromotionVarRequest(int id, std::string_view name, JsonValue val) {
  return Call(SetPromotionVar, {{"promotion_id", id}, {"name", name}, {"value", val}});
}
RequestPtr RemovePromotionVarRequest(int id, std::string_view name) {
  return Call(SetPromotionVar, {{"promotion_id", id}, {"name", name}});
}
RequestPtr GetPromotionVarRequest(int promotionId, std::string_view name, Callback<JsonValue> callback) {
  return AtOnce(Ask(GetPromotionVar, {{"promotion_id", promotionId}, {"name", name}}, callback,
                    [callback](const JsonObject& answer) { callback(answer["var"]); }));
}
RequestPtr PromotionStateRequest(int promotionId, PromotionStatus state) {
  return Call(PromotionState, {{"promotion_id", promotionId}, {"state", NameOf(state)}});
}
RequestPtr GetPromotionsRequest(Callback<JsonObject> callback) { return Ask(GetPromotions, {}, callback); }
RequestPtr RestartPromotionRequest(int promotionId) {
  return Call(RestartPromotion, {{"promotion_id", promotionId}});
}
RequestPtr GiveStartGiftsRequest(int promotionId) {
  return Call(GiveStartGifts, {{"promotion_id", promotionId}});
}
RequestPtr RemoveItemsAtShowedRequest(int promotionId) {
  return Call(RemoveItemsAtShowed, {{"promotion_id", promotionId}});
}
RequestPtr PlaceEntitiesRequest(int id, const std::vector<int>& sceneIds) {
  return Call(PlaceEntities, {{"promotion_id", id}, {"scene_ids", JsonArray::From(sceneIds)}});
}
RequestPtr ExchangeItemsRequest(int id, Callback<Resources> callback) {
  return Ask(ExchangeItems, {{"promotion_id", id}}, callback, [callback](const JsonObject& answer) {
    callback(Resource::DeserializeFromJsonArray(answer["awards"].AsArray()));
  });
}
RequestPtr GetPaymentSumByTimeRequest(std::int64_t timestamp, Callback<float> callback) {
  return Ask(GetPaymentSumByTime, {{"time", timestamp}}, callback, [callback](const JsonObject& answer) {
    callback(static_cast<float>(answer.GetNumber("count", 0)));
  });
}

DESCRIBE(Prolonged) {
  FIELD(endTimeSeconds).Named("prolonged_end_time");
  FIELD(nextProlongationTimeSeconds).Named("next_prolongation_time");
  FIELD(NextProlongationPriceSuperbacks).Named("next_prolongation_price");
}

void Prolonged::PostProcess(const JsonObject&) {
  const auto& times = Vestra::GameLoad::Instance->TimeManager;
  TimeLeft = std::max(TimeSpan(), times->ServerTimestampToClientTime(endTimeSeconds) - DateTime::Now());
  NextProlongationTime = TimeSpan::Seconds(static_cast<double>(nextProlongationTimeSeconds));
}

Ptr<DataContractRequest<Prolonged>> ProlongPromotionRequest(int promotionId) {
  return New<DataContractRequest<Prolonged>>(ProlongPromotion, JsonObject{{"promotion_id", promotionId}},
                                             &ReadContract<Prolonged>);
}

// --- Quests

namespace {
JsonObject Slot(int promotionId, int slotId) { return {{"promotion_id", promotionId}, {"slot_id", slotId}}; }
}  // namespace

RequestPtr GiveQuestRequest(int promotionId, int slotId, int stage, bool speedUp,
                            Callback<JsonObject> callback) {
  const JsonObject data{
      {"stage_id", stage}, {"promotion_id", promotionId}, {"quest_id", slotId}, {"slot_id", slotId}};
  return Ask(GiveQuest, WithTrue(data, "speed_up", speedUp), callback);
}
RequestPtr PromotionCollectExerciseRequest(int promotionId, int slotId, int exerciseId, int collect,
                                           int total) {
  return Call(CollectExercise, {{"quest_id", slotId},
                                {"promotion_id", promotionId},
                                {"slot_id", slotId},
                                {"exercise_id", exerciseId},
                                {"collect", collect},
                                {"total", total}});
}
RequestPtr PromotionSkipExerciseRequest(int promotionId, int slotId, int exerciseId, int skipCost,
                                        std::optional<int> boosterId) {
  const JsonObject data{{"exercise_id", exerciseId},
                        {"promotion_id", promotionId},
                        {"slot_id", slotId},
                        {"skip_cash", skipCost}};
  return Call(SkipExercise, With(data, "skip_booster_id", boosterId));
}
RequestPtr UnitCostExerciseRequest(int promotionId, int slotId, int exerciseId, float itemPrice) {
  return Call(UnitCostExercise, {{"promotion_id", promotionId},
                                 {"slot_id", slotId},
                                 {"exercise_id", exerciseId},
                                 {"unit_cost", itemPrice}});
}
RequestPtr PromotionCompleteQuestRequest(int promotionId, int slotId) {
  return Call(CompleteQuest, Slot(promotionId, slotId));
}
RequestPtr PromotionRemoveQuestRequest(int promotionId, int slotId) {
  return Call(RemoveQuest, Slot(promotionId, slotId));
}
RequestPtr PromotionSpeedUpQuestRequest(int promotionId, int slotId) {
  return Call(SpeedUpQuest, Slot(promotionId, slotId));
}

// --- Lotteries

RequestPtr BuyLotteryStampsRequest(int id, int lotteryId, bool buyOnce, bool isFree,
                                   Callback<int, DrawnStamps> callback) {
  return Ask(BuyLotteryStamps, {{"promotion_id", id}, {"buy_once", buyOnce}, {"is_free", isFree}}, callback,
             [callback, lotteryId](const JsonObject& answer) {
               callback(lotteryId, {.Packet = answer.GetNonNullInt("packet"),
                                    .Awards = Resource::DeserializeFromJsonArray(answer["awards"].AsArray()),
                                    .LotteryStampsStatus = answer["lotteryStampsStatus"].AsObject()});
             });
}
RequestPtr BuyScratchCardRequest(int lotteryId, Callback<int, BoughtScratchCard> callback) {
  return Ask(BuyScratchCard, {{"lotteryId", lotteryId}}, callback,
             [callback, lotteryId](const JsonObject& answer) {
               callback(lotteryId, {.ScratchCard = answer["scratchCard"].AsObject(),
                                    .LotteryStatus = answer["lotteryStatus"].AsObject()});
             });
}
RequestPtr ScratchSlotRequest(int scratchCardId, int slotIndex) {
  return Call(ScratchSlot, {{"scratchCardId", scratchCardId}, {"slotIndex", slotIndex}});
}
RequestPtr GetCardAwardsRequest(int scratchCardId) {
  return Call(GetCardAwards, {{"scratchCardId", scratchCardId}});
}

}  // namespace Ostrel::NetworkRequests::Promotion
