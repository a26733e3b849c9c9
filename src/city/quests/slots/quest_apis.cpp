/*
 * Turns what slots and their quests ask for into requests about one promotion and hands them to
 * the NetworkController. Callers count slots within their own row; slotOffset is added on the way
 * out and taken off again from the answer to GiveQuest. The quest made from that answer gets the
 * same QuestApi, so its later reports carry the same promotion and offset.
 */
#include "city/quests/slots/quest_apis.h"

#include "city/net/network_controller.h"
#include "city/net/requests/promotion_requests.h"
#include "platform/data/json.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
namespace Calls = NetworkRequests::Promotion;

namespace {

void SendAboutSlot(Ptr<Request> request) { NetworkController::Instance->SendRequest(std::move(request)); }

class QuestApiWithSlotOffset final : public IQuestApi {
 public:
  QuestApiWithSlotOffset(int promotionId, int slotOffset)
      : promotionId(promotionId), slotOffset(slotOffset) {}

  void UnitCostExercise(int slotId, int exerciseId, float itemPrice) override {
    // With an offset of 3, slot 1 of this row is slot 4 to the server.
    SendAboutSlot(Calls::UnitCostExerciseRequest(promotionId, slotId + slotOffset, exerciseId, itemPrice));
  }
  void RemoveQuest(int slotId) override {
    SendAboutSlot(Calls::PromotionRemoveQuestRequest(promotionId, slotId + slotOffset));
  }
  void CollectExercise(int slotId, int exerciseIndex, int collected, int total) override {
    SendAboutSlot(Calls::PromotionCollectExerciseRequest(promotionId, slotId + slotOffset, exerciseIndex,
                                                         collected, total));
  }
  void CompleteQuest(int slotId) override {
    SendAboutSlot(Calls::PromotionCompleteQuestRequest(promotionId, slotId + slotOffset));
  }
  void SkipExercise(int slotId, int exerciseInd, int skipCost, std::optional<int> boosterId) override {
    SendAboutSlot(Calls::PromotionSkipExerciseRequest(promotionId, slotId + slotOffset, exerciseInd, skipCost,
                                                      boosterId));
  }

 private:
  const int promotionId, slotOffset;
};

}  // namespace

// charactersVar is kept as a view, so the text behind it has to outlive this object, as a literal
// or a static constant does.
RandomQuestPromoApi::RandomQuestPromoApi(int promotionId, int slotOffset, std::string_view charactersVar)
    : IRandomQuestsApi(New<QuestApiWithSlotOffset>(promotionId, slotOffset)),
      promotionId(promotionId),
      slotOffset(slotOffset),
      charactersVar(charactersVar) {}

void RandomQuestPromoApi::GiveQuest(int slotId, int stage, bool speedUp, Given callback) {
  SendAboutSlot(Calls::GiveQuestRequest(promotionId, slotId + slotOffset, stage, speedUp,
                                        {this, [this, callback](const JsonObject& answer) {
                                           auto data = RandomPromotionQuestData::PromoParse(answer);
                                           // The answer carries the server's number: 4 with an
                                           // offset of 3 becomes 1 again, the number this row
                                           // uses.
                                           data.SlotId -= slotOffset;
                                           callback(New<RandomPromotionQuest>(data, QuestApi));
                                         }}));
}

// The request carries no price, so the second argument is left unnamed.
void RandomQuestPromoApi::SpeedUpQuest(int slotId, int) {
  SendAboutSlot(Calls::PromotionSpeedUpQuestRequest(promotionId, slotId + slotOffset));
}

void RandomQuestPromoApi::SetCharacters(const SavedCharacters& characters) {
  SendAboutSlot(Calls::SetPromotionVarRequest(promotionId, charactersVar, ToJson(characters)));
}

}  // namespace Ostrel
