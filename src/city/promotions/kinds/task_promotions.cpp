/*
 * Gives an award for something the player does: coming back and waiting, connecting to Facebook,
 * putting up a building, or trading items in. The constructors turn the parameters into conditions
 * and triggers, which move the status on. Coming back also keeps its end time in the client vars
 * so that the wait survives a reload, and the exchange leaves the awards to the server's answer.
 */
#include "city/promotions/kinds/task_promotions.h"

#include "city/config/bundles/bundle_set.h"
#include "city/economy/client_vars.h"
#include "city/economy/inventory.h"
#include "city/net/network_controller.h"
#include "city/net/requests/promotion_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/triggers/conditions.h"
#include "city/promotions/triggers/triggers.h"
#include "core/time/time_manager.h"

namespace Ostrel {

using namespace platform;

// --- Coming back

ComeBackPromotion::ComeBackPromotion(const PromotionSource& source)
    : Promotion(PromotionType::come_back, source),
      duration(TimeSpan::Seconds(source.Parameters()["latency"].ToInt())) {
  // A promotion loaded as already started takes its saved end time, turned back from server to
  // client time.
  if (Status() != PromotionStatus::started) return;
  const std::int64_t endTime = source.Vars.value_or(JsonObject())["endTime"].ToLong();
  WaitUntil(Vestra::TheTime().ServerTimestampToClientTime(endTime));
}

void ComeBackPromotion::SetState(PromotionStatus state, bool initial) {
  if (state != PromotionStatus::started) timer = nullptr;
  // Only an initial start works out the end. Doing it again later would count the full duration
  // from that moment and move the end back.
  if (state != PromotionStatus::started || !initial) return;
  const DateTime endTime = DateTime::Now() + duration;
  WaitUntil(endTime);
  clientVars->SaveVar("endTime", Vestra::TheTime().ClientTimeToServerTimestampSec(endTime));
}

// The timer feeds TimeProgress, while the trigger changes the status; both get the same end.
void ComeBackPromotion::WaitUntil(DateTime endTime) {
  timer = TheProfile().TimerManager->MakeTimer(endTime);
  AddTrigger(PromotionStatus::canTakeAward, New<TimeTrigger>(endTime));
}

// With 60 minutes in all and 45 left this gives 0.25; with 57 left, 0.05 is raised to 0.1. Without
// a timer it is 1. The divisor is at least one minute, which avoids division by zero.
float ComeBackPromotion::TimeProgress() const {
  const double minutesLeft = timer ? timer->TimeLeft().TotalMinutes() : 0;
  return static_cast<float>(std::max(0.1, 1 - minutesLeft / std::max(1.0, duration.TotalMinutes())));
}

// --- Connecting and building

ConnectFBPromotion::ConnectFBPromotion(const PromotionSource& source)
    : Promotion(PromotionType::connect_fb, source, Starts::ByItself) {
  AddCondition(PromotionStatus::showed, FBConnectedCondition(false));
  AddTrigger(PromotionStatus::canTakeAward, New<ConnectFBTrigger>());
}

BuildEntityPromotion::BuildEntityPromotion(const PromotionSource& source)
    : Promotion(PromotionType::build_entity, source),
      EntityId(source.Parameters()["entityId"].ToInt()),
      DescKey(source.Parameters().GetText("descKey")) {
  AddTrigger(PromotionStatus::canTakeAward, New<BuildEntityTrigger>(EntityId));
}

void BuildEntityPromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  bundleSet.FillByEntityId(EntityId);
  bundleSet.FillByAsset(ContentPath(PrefabsPrefix));
}

// --- The exchange

ItemExchangePromotion::ItemExchangePromotion(const PromotionSource& source)
    : Promotion(PromotionType::item_exchange, source, Starts::ByItself),
      DescriptionKey(source.Parameters().GetText("descriptionKey")) {
  for (const auto& [key, worth] : source.Parameters()["items"].AsObject()) {
    // The JSON key is text; its number goes into Items and also serves as the key for the item's
    // worth.
    const int id = Items.emplace_back(JsonValue(key).ToInt());
    Item2Cashs[id] = Resource::DeserializeFromJson(worth.AsArray()[0].AsObject());
  }
  AddCondition(PromotionStatus::showed, HasAnyItemCondition(Items));
  AddTrigger(PromotionStatus::finished, New<ItemsAllEmptyTrigger>(Items));
}

// Three items worth 50 and two worth 20 make 3 * 50 + 2 * 20 = 190.
int ItemExchangePromotion::TotalCash() const {
  int total = 0;
  for (const auto& [id, worth] : Item2Cashs) total += TheInventory().GetItemCount(id) * worth->Count();
  return total;
}

void ItemExchangePromotion::ExChange(Vestra::Callback<bool> callback) {
  // Items are taken away only once the server has answered, and the awards given are those in the
  // answer, not a sum from TotalCash. The caller hears last, when the inventory is already up to
  // date.
  const Vestra::Callback<Resources> onExchanged(this, [this, callback](const Resources& awards) {
    RemoveAllOf(Items);
    AwardController::GiveAwards(awards, ShowAwardType);
    callback(true);
  });
  NetworkController::Instance->SendRequest(NetworkRequests::Promotion::ExchangeItemsRequest(Id, onExchanged));
}

}  // namespace Ostrel
