/*
 * Each trigger here turns one fact of the city into a call of Trigger, which sets Triggered and
 * raises OnTriggered. StartTracking unties what was there and calls Watch, where a trigger
 * subscribes to a controller's event in its own name, so that StopTracking can cut the tie.
 * Several also test the fact inside Watch, because an event tells only of changes to come.
 * Listeners must therefore be on OnTriggered before StartTracking, or they miss a firing that
 * happens within it.
 */
#include "city/promotions/triggers/triggers.h"

#include "city/config/entities/entity_data.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/actions_events_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/building_entity.h"
#include "city/offer_windows/billing_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/quest_manager.h"
#include "city/social/social_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

// The product id and the deed are copied into the handler, which outlives this call. The tie
// belongs to the owner, so a deed that captures the owner's `this` goes when the owner is untied.
template <class F>
void WhenBought(Counted& owner, const std::string& productId, F deed) {
  BillingController::Instance->OnPurchaseResult.Add(
      owner, [productId, deed](const std::string& bought, const PurchaseResult& result) {
        if (bought == productId && result.Status == PurchaseStatus::Success) deed();
      });
}

}  // namespace

// A timer that nobody hears any more runs out by itself.
void ITrigger::TriggerAt(DateTime time) {
  if (DateTime::Now() >= time) return Trigger();
  TheProfile().TimerManager->MakeTimer(time)->OnTimer.Add(this, &ITrigger::Trigger);
}

void ObservableTrigger::Watch() {
  // Made at the first tracking and kept for later ones. The virtual call has to wait until here,
  // since from the base constructor it would not reach an override.
  if (!observable) observable = CreateObservable();
  observable->Subscribe(this, [this] { Trigger(); });
}

// --- The city

void BuildEntityTrigger::Watch() {
  const ProfileController& player = TheProfile();
  player.EventManager->OnBuildingFinished.Add(this, [this](BuildingEntity& building) {
    if (building.Data->Id == entityId) Trigger();
  });
  if (player.EntityController->HaveEntity(entityId, true)) Trigger();
}

AllExpansionsUnlockedTrigger::AllExpansionsUnlockedTrigger()
    : expansionCount(TheExpansions().GetExpansionsCount()) {}

void AllExpansionsUnlockedTrigger::Watch() {
  // With 12 expansions counted at construction, the unlock that brings the number to 12 fires.
  TheExpansions().OnExpansionUnlocked.Add(this, [this] {
    if (TheExpansions().GetUnlockedExpansionsCount() >= expansionCount) Trigger();
  });
}

void ConnectFBTrigger::Watch() {
  SocialController& social = TheSocial();
  if (social.IsLoggedIn(Socials::Facebook)) return Trigger();
  social.AddOnLoggedIn(this, [this](Socials network, bool success) {
    if (network == Socials::Facebook && success) Trigger();
  });
}

// True for an empty list, so a trigger without quests fires as soon as it is tracked.
bool QuestFinishedTrigger::AreAllFinished() const {
  return std::ranges::all_of(questIds, [](int id) { return TheQuests().IsQuestFinished(id); });
}

void QuestFinishedTrigger::Watch() {
  if (AreAllFinished()) return Trigger();
  TheQuests().OnQuestFinished.Add(this, [this](int id) {
    // The last quest of the list raises both events, this one first.
    if (std::ranges::count(questIds, id) > 0) OnOneQuestFinished();
    if (AreAllFinished()) Trigger();
  });
}

void PromotionStatusTrigger::Watch() {
  ThePromotions().OnPromotionStatusChanged.Add(this, &PromotionStatusTrigger::Check);
  Check();
}

// Finished and failed are asked of the controller by id; other statuses are read from the
// promotion itself, and an id without one does not count.
void PromotionStatusTrigger::Check() {
  const auto hasStatus = [&](int id) {
    if (status == PromotionStatus::finished) return ThePromotions().IsPromotionFinished(id);
    if (status == PromotionStatus::failed) return ThePromotions().IsPromotionFailed(id);
    const Ptr<Promotion> promotion = ThePromotions().GetPromotion(id);
    return promotion && promotion->Status() == status;
  };
  // Triggered works as a latch: StartTracking does not reset it, so later status changes stay
  // silent.
  if (!Triggered && std::ranges::any_of(promotionIds, hasStatus)) Trigger();
}

// --- Items

CollectItemsTrigger::CollectItemsTrigger(const ItemResource& needed)
    : itemId(needed.ItemId), count(needed.Count()) {}

void CollectItemsTrigger::Watch() {
  TheInventory().OnItemCountChanged.Add(this, [this](int id) {
    if (id == itemId) Check();
  });
  Check();
}

void CollectItemsTrigger::Check() {
  if (!TheInventory().HaveItems(itemId, count)) return;
  // Listeners must hear this before Clear drops them. Whoever tracks it again has to subscribe
  // again.
  Trigger();
  StopTracking();
  Clear();
}

void ItemsAllEmptyTrigger::Watch() {
  TheInventory().OnItemCountChanged.Add(this, [this](int id) {
    if (std::ranges::count(itemIds, id) > 0) Triggle();
  });
  Triggle();
}

void ItemsAllEmptyTrigger::Triggle() {
  const auto isHeld = [](int id) { return TheInventory().HaveItems(id, 1); };
  if (std::ranges::none_of(itemIds, isHeld)) Trigger();
}

// --- Purchases

void PaymentTrigger::Watch() {
  WhenBought(*this, productId, [this] { Trigger(); });
}

MultiPaymentTrigger::MultiPaymentTrigger(const ActionData& action)
    : actionId(action.Id), productId(action.GooglePlayIAP) {}

void MultiPaymentTrigger::Watch() {
  WhenBought(*this, productId, [this] { Check(); });
  Check();
}

void MultiPaymentTrigger::Check() {
  // A purchase is only the occasion to look: one that leaves the action usable passes silently.
  if (!TheProfile().ActionsEventsController->CanUse(actionId)) Trigger();
}

void PaymentCountTrigger::Watch() {
  BillingController::Instance->OnPurchaseCountChanged.Add(this, [this] {
    if (BillingController::Instance->IsPayer() == isPayer) Trigger();
  });
}

}  // namespace Ostrel
