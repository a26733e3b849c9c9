/*
 * Tells the city's own server about windows, payments and diamonds spent, as network requests and
 * not as analytics events. Every method ends in Send, which builds the request and passes it to
 * the NetworkController, or drops it when there is no network or profile. Spending takes the way
 * through SendCash, and through SendCashForEach when one payment may serve several quest needs.
 * Callers get no result, so a method that finds nothing to report just returns.
 */
#include "city/config/goods/items_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/net/network_controller.h"
#include "city/net/requests/statistics_requests.h"
#include "city/offer_windows/bank_type.h"
#include "city/profile/profile_controller.h"
#include "city/quests/consumers_manager.h"
#include "city/quests/exercises/exercise.h"
#include "telemetry/city/analytics.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using namespace NetworkRequests;

namespace {

// Nobody waits for an answer, and no window fails because its opening could not be told.
template <class Make>
void Send(Make make) {
  // Both are looked up at each call, since either may be absent, for instance before the city is
  // loaded. What is told then is dropped and not repeated later.
  const auto& network = NetworkController::Instance;
  const auto& profile = ProfileController::Instance;
  if (!network || !profile) return;
  // The request is built inside the Fence too, so an error while reading the profile is held there
  // as well as one from sending. An empty request from make means that there is nothing to tell.
  Fence([&] {
    if (const RequestPtr request = make(*profile)) network->SendRequest(request);
  });
}

void SendCash(const CashSpent& spent) {
  Send([&](const ProfileController&) { return QuestCashSpendRequest(spent); });
}

void SendCashForEach(const std::vector<BaseNeeds>& needs, QuestCashSpendType type, int cash, int entityId) {
  // Sends one request per need, each with the full amount, and marks all but the first as
  // duplicates: 50 diamonds that serve three needs give three requests of 50, of which the last
  // two must not be added up. Whether a need is the first is told by its address, so the loop must
  // go by reference; a copy would make every request a duplicate. With no needs nothing is sent.
  for (const BaseNeeds& need : needs) {
    SendCash({.Type = type,
              .Cash = cash,
              .QuestType = need.QuestType,
              .QuestId = need.QuestId,
              .ExerciseIndex = need.ExerciseIndex,
              .PromotionId = need.PromotionId,
              .ItemId = need.AnalyticsItemId,
              .EntityId = entityId,
              .IsDuplicate = &need != &needs.front()});
  }
}

}  // namespace

void Analytics::TrackBilling(std::string_view product_id, int step_id, std::string_view result) {
  Send([=](const ProfileController&) { return LogProcessPaymentRequest(product_id, step_id, result); });
}

void Analytics::TrackSuperbucksConfirmation(SuperBucksConfirmationEvent type, int price) {
  Send([=](const ProfileController& profile) -> RequestPtr {
    // Without a player id there is nobody to name in the request, so an empty one is returned and
    // Send skips it.
    if (!profile.PlayerId) return {};
    return SuperBucksConfirmationRequest(*profile.PlayerId, profile.Level->Value.Get(), type, price);
  });
}

void Analytics::TrackNoQuestsLeft(int questId) {
  Send([=](const ProfileController& profile) -> RequestPtr {
    if (!profile.PlayerId) return {};
    return ClientEventRequest(*profile.PlayerId, profile.Level->Value.Get(), ClientEvent::no_active_quests,
                              std::to_string(questId));
  });
}

// --- Windows

void Analytics::TrackWindow(std::string_view windowType, WindowEvent trackEvent) {
  Send([=](const ProfileController& profile) {
    return BankWindowClickRequest(windowType, trackEvent, profile.Level->Value.Get());
  });
}

void Analytics::TrackBankWindow(WindowEvent trackEvent, BankType bankType, bool promoActive) {
  using enum BankWindowClick::Window;
  // Only the cash bank has a separate window for an active promotion; promoActive changes nothing
  // for the others. Coins and Resources share one window. There is no default branch, so a value
  // outside the listed kinds falls through to Raise, which runs before Send and therefore outside
  // its Fence.
  const auto window = [&] {
    switch (bankType) {
      case BankType::Cash:
        return promoActive ? bank_cash_promo : bank_cash;
      case BankType::Material:
        return bank_material;
      case BankType::Special:
        return bank_special;
      case BankType::Coins:
      case BankType::Resources:
        return bank_money;
    }
    Raise("there is no bank {}", static_cast<int>(bankType));
  };
  TrackWindow(NameOf(window()), trackEvent);
  // Opening the cash bank also counts as an analytics event, besides the request to the server.
  // Closing it, or opening another bank, does not.
  if (bankType == BankType::Cash && trackEvent == WindowEvent::Opened) TrackOpenCashBank();
}

void Analytics::TrackMultipleNotEnoughWindow(WindowEvent trackEvent, const Resources& resources) {
  // Each missing resource is reported for itself: lacking money and material gives two requests,
  // lacking money and an item gives one, for the money. Other kinds have no window name here and
  // are passed over.
  for (const Ptr<Resource>& missing : resources) {
    if (missing->Type == AwardType::money) TrackWindow("deficit_money", trackEvent);
    if (missing->Type == AwardType::material) TrackWindow("deficit_material", trackEvent);
  }
}

void Analytics::TrackRateApp(RateAppType type) {
  Send([=](const ProfileController&) { return RateAppRequest(type); });
}
void Analytics::TrackZoneUnlocked(std::string_view locationId, int zoneId) {
  Send([=](const ProfileController&) { return TrackZoneUnlockedRequest(locationId, zoneId); });
}

// --- Diamonds

void Analytics::TrackBuyBankMaterial(int cash, int entityId) {
  SendCash({.Type = CashSpendType::buyBankMaterial, .Cash = cash, .EntityId = entityId});
}
void Analytics::TrackBuyBankMoney(int cash, int entityId) {
  SendCash({.Type = CashSpendType::buyBankMoney, .Cash = cash, .EntityId = entityId});
}
void Analytics::TrackBuyEnergyRecharge(int cash, int entityId) {
  SendCash({.Type = CashSpendType::buyEnergyRecharge, .Cash = cash, .EntityId = entityId});
}
void Analytics::TrackBuyUnlock(int cash, int entityId) {
  SendCash({.Type = CashSpendType::buyUnlock, .Cash = cash, .EntityId = entityId});
}
void Analytics::TrackBuyExpansion(int cash, int entityId) {
  SendCash({.Type = CashSpendType::buyExpansion, .Cash = cash, .EntityId = entityId});
}
void Analytics::TrackBuyProductionSlot(int cash, int entityId, int promotionId) {
  SendCash({.Type = CashSpendType::buyProductionSlot,
            .Cash = cash,
            .PromotionId = promotionId,
            .EntityId = entityId});
}

void Analytics::TrackBuyQuestSpeedUp(int cash, Ostrel::QuestType questType, int promotionId) {
  // Type is left open here because the switch below either sets it or leaves the method before
  // anything is sent.
  CashSpent spent{.Cash = cash, .QuestType = questType, .PromotionId = promotionId};
  switch (questType) {
    case QuestType::RandomBingo:
      spent.Type = CashSpendType::bingoQuestCooldownSpeedUp;
      break;
    // These three kinds are reported under one type; the server can still tell them apart by the
    // QuestType in the same request.
    case QuestType::RandomPromotion:
    case QuestType::Orderboard:
    case QuestType::SeaOrderBoard:
      spent.Type = CashSpendType::randomQuestCooldownSpeedUp;
      break;
    default:
      return Vestra::Report::Error("Unsupported quest type: " + ToText(questType));
  }
  SendCash(spent);
}

void Analytics::TrackBuySeaJourneysItemToDemolishObstacle(int itemId, int cashPrice) {
  // No Type is named, so the one that CashSpent starts with goes out, as in
  // TrackBuyCraftIngredient.
  SendCash({.Cash = cashPrice, .QuestType = QuestType::SeaOrderBoard, .ItemId = itemId});
}
void Analytics::TrackBuySeaOrderMissingItems(int price) {
  SendCash({.Type = CashSpendType::buyMissingItems, .Cash = price, .QuestType = QuestType::SeaOrderBoard});
}

void Analytics::TrackBuyCraftIngredient(const Resource& resource, int craftBuildingId) {
  // The cast gives null for a resource that is not an item, and then item is null as well. Such
  // resources, and items from any source but the sea order board, are left unreported.
  const auto* bought = dynamic_cast<const ItemResource*>(&resource);
  const Ptr<ItemData> item = bought ? bought->Data() : nullptr;
  if (!item || item->Source != ItemSource::SeaOrderBoard) return;
  // The amount is the price of one item times the number bought: 4 items at 3 diamonds are
  // reported as 12.
  SendCash({.Cash = item->CashPrice * bought->Count(),
            .QuestType = QuestType::SeaOrderBoard,
            .ItemId = item->Id,
            .EntityId = craftBuildingId});
}

void Analytics::TrackBuyExercise(const Exercise& exercise, int cash, Ostrel::QuestType questType, int questId,
                                 int exerciseIndex, int promotionId, std::optional<int> boosterId) {
  // Relies on the order of the QuestType enum: whatever is declared after Regular is reported as
  // an error and not sent. Moving or inserting a value there changes which quests are accepted.
  if (questType > QuestType::Regular)
    return Vestra::Report::Error("Unsupported quest type: " + ToText(questType));
  // The general type holds unless one of the two random kinds below replaces it.
  CashSpendType type = CashSpendType::buyExercise;
  if (questType == QuestType::RandomBingo) type = CashSpendType::bingoQuestBuyExercise;
  if (questType == QuestType::RandomPromotion) type = CashSpendType::randomQuestBuyExercise;
  SendCash({.Type = type,
            .Cash = cash,
            .QuestType = questType,
            .QuestId = questId,
            .ExerciseIndex = exerciseIndex,
            .PromotionId = promotionId,
            .ItemId = exercise.AnaliticsItemId(),
            .EntityId = exercise.AnaliticsEntityId(),
            .BoosterId = boosterId});
}

void Analytics::TrackBuyItem(int cash, const std::vector<BaseNeeds>& needs) {
  // No building takes part in buying an item, so the entity id is 0.
  SendCashForEach(needs, CashSpendType::buyItem, cash, 0);
}

void Analytics::TrackBuyBuilding(const Entity& entity, const Resources& price) {
  int cash = 0;
  // Only the diamond part of the price counts, added up over all entries: 20 diamonds, 500 coins
  // and 5 diamonds make 25. A building paid without diamonds is not reported.
  for (const Ptr<Resource>& part : price) cash += part->Type == AwardType::cash ? part->Count() : 0;
  if (cash == 0) return;
  // The requests depend on the needs that this building fulfils; when it fulfils none, the
  // spending is not sent at all.
  SendCashForEach(TheProfile().ConsumersManager->NeedsFulfilledBy(entity, false), CashSpendType::buyBuilding,
                  cash, entity.Id());
}

void Analytics::TrackBuyProductionSpeedUp(int entitySceneId, int cash) {
  const ProfileController& profile = TheProfile();
  // The caller knows the building by its id in the scene, but the request carries entity->Id(). If
  // the building is no longer found, nothing is sent.
  const Ptr<Entity> entity = profile.EntityController->Entities.TryGetEntityBySceneId(entitySceneId);
  if (!entity) return;
  SendCashForEach(profile.ConsumersManager->NeedsFulfilledBy(*entity, true), CashSpendType::buildingSpeedUp,
                  cash, entity->Id());
}

}  // namespace Ostrel
