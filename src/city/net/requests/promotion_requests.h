#pragma once

#include "city/net/objects/quest_data.h"
#include "city/net/requests/wire_values.h"
#include "city/promotions/promotion_type.h"

// Calls of the promotions.
namespace Ostrel::NetworkRequests::Promotion {

using Ostrel::PromotionStatus;

RequestPtr SetPromotionVarRequest(int id, std::string_view name, platform::JsonValue val);
RequestPtr RemovePromotionVarRequest(int id, std::string_view name);
RequestPtr GetPromotionVarRequest(int promotionId, std::string_view name,
                                  Callback<platform::JsonValue> callback);
RequestPtr PromotionStateRequest(int promotionId, PromotionStatus state);
RequestPtr GetPromotionsRequest(Callback<platform::JsonObject> callback);
RequestPtr RestartPromotionRequest(int promotionId);
RequestPtr GiveStartGiftsRequest(int promotionId);
RequestPtr RemoveItemsAtShowedRequest(int promotionId);
RequestPtr PlaceEntitiesRequest(int id, const std::vector<int>& sceneIds);
RequestPtr ExchangeItemsRequest(int id, Callback<Resources> callback);
// What the player has paid since then.
RequestPtr GetPaymentSumByTimeRequest(std::int64_t timestamp, Callback<float> callback);

struct Prolonged {
  static void Describe(platform::Description<Prolonged>);
  std::int64_t endTimeSeconds = 0, nextProlongationTimeSeconds = 0;
  int NextProlongationPriceSuperbacks = 0;
  platform::TimeSpan TimeLeft;  // never negative
  platform::TimeSpan NextProlongationTime;
  void PostProcess(const platform::JsonObject& json);
};
platform::Ptr<DataContractRequest<Prolonged>> ProlongPromotionRequest(int promotionId);

// --- Quests, which sit in numbered slots

RequestPtr GiveQuestRequest(int promotionId, int slotId, int stage, bool speedUp,
                            Callback<platform::JsonObject> callback);
RequestPtr PromotionCollectExerciseRequest(int promotionId, int slotId, int exerciseId, int collect,
                                           int total);
RequestPtr PromotionSkipExerciseRequest(int promotionId, int slotId, int exerciseId, int skipCost,
                                        std::optional<int> boosterId);
RequestPtr UnitCostExerciseRequest(int promotionId, int slotId, int exerciseId, float itemPrice);
RequestPtr PromotionCompleteQuestRequest(int promotionId, int slotId);
RequestPtr PromotionRemoveQuestRequest(int promotionId, int slotId);
RequestPtr PromotionSpeedUpQuestRequest(int promotionId, int slotId);

// --- Lotteries. The promotions read the state of their lottery themselves.

struct DrawnStamps {
  int Packet = 0;
  Resources Awards;
  platform::JsonObject LotteryStampsStatus;
};
RequestPtr BuyLotteryStampsRequest(int id, int lotteryId, bool buyOnce, bool isFree,
                                   Callback<int, DrawnStamps> callback);

struct BoughtScratchCard {
  platform::JsonObject ScratchCard, LotteryStatus;
};
RequestPtr BuyScratchCardRequest(int lotteryId, Callback<int, BoughtScratchCard> callback);
RequestPtr ScratchSlotRequest(int scratchCardId, int slotIndex);
RequestPtr GetCardAwardsRequest(int scratchCardId);

}  // namespace Ostrel::NetworkRequests::Promotion
