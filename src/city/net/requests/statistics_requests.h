#pragma once

#include "city/net/requests/wire_values.h"
#include "core/constants/city_game.h"

// What the player does, for the server's own records. None has an answer.
namespace Ostrel::NetworkRequests {

RequestPtr MobileSessionRequest(platform::DateTime openTime, platform::DateTime closeTime);
RequestPtr LogProcessPaymentRequest(std::string_view product_id, int step_id, std::string_view result);

// What diamonds were spent on.
ENUM(QuestCashSpendType, buyItem, buyProductionSlot, buyBuilding, buildingSpeedUp, buyExercise,
     randomQuestBuyExercise, randomQuestCooldownSpeedUp, bingoQuestBuyExercise, bingoQuestCooldownSpeedUp,
     buyMissingItems, buyBankMaterial, buyBankMoney, buyEnergyRecharge, buyUnlock, buyExpansion);
struct CashSpent {
  QuestCashSpendType Type = QuestCashSpendType::buyItem;
  int Cash = 0;
  std::optional<Ostrel::QuestType> QuestType;
  int QuestId = 0, ExerciseIndex = 0, PromotionId = 0;
  int ItemId = 0, EntityId = 0;
  std::optional<int> BoosterId;
  bool IsDuplicate = false;  // one purchase that serves several needs is told once for each
};
// The analytics hear of it as soon as it is made.
RequestPtr QuestCashSpendRequest(const CashSpent& spent);

namespace BankWindowClick {
ENUM(Window, bank_cash, bank_money, bank_material, bank_special, deficit_money, deficit_material,
     bank_cash_promo);
ENUM(Event, Opened, Closed);
}  // namespace BankWindowClick
// The window is one of these, or another one by its own name.
RequestPtr BankWindowClickRequest(std::string_view windowType, BankWindowClick::Event trackEvent, int level);

ENUM(SuperBucksConfirmationEvent, windowConfirmationSuccess, windowConfirmationStart,
     tooltipConfirmationSuccess, tooltipConfirmationStart, withoutConfirmationSuccess);
RequestPtr SuperBucksConfirmationRequest(int gameId, int level, SuperBucksConfirmationEvent type, int price);

ENUM(ClientEvent, no_active_quests);
RequestPtr ClientEventRequest(int gameId, int level, ClientEvent eventName, std::string_view param);

ENUM(RateAppType, open_window, rate);
RequestPtr RateAppRequest(RateAppType type);

RequestPtr TrackZoneUnlockedRequest(std::string_view locationId, int zoneId);

}  // namespace Ostrel::NetworkRequests
