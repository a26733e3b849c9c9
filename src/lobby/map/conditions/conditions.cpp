/*
 * Answers whether a single condition holds, from the orders, the shop, the game time, the camera
 * or the garden's saved values. Each check reads the present state and remembers nothing, so
 * callers must ask again when something changes. Orders and garden values offer a Changes stream
 * for that; for the others the caller picks its own signal. DialogueMoment instead compares a
 * message with the line it waits for.
 */
#include "lobby/map/conditions/conditions.h"

#include "core/reactive/uni_rx_assistant.h"
#include "lobby/map/camera/camera_controller.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/shop_controller.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"
#include "scene/stage/scene_messages.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ActiveByQuestData) { FIELDS(questId, activeQuestType); }
DESCRIBE(ActiveByPurchaseData) { FIELDS(shopKey, activePurchaseType); }
DESCRIBE(ActiveByTimeData) { FIELDS(date, activeTimeType); }
DESCRIBE(ActiveByZoomData) { FIELDS(value, activeTimeType); }
DESCRIBE(ActiveByMapAdditionalData) { FIELDS(key, value); }
DESCRIBE(DialogueMoment) { FIELDS(dialogueGroup, dialogueIndex, isStart, delaySec); }

bool ActiveByQuestData::CheckCondition() const {
  // Without a save even the "before" types fail, so nothing appears too early.
  if (!UserData::Instance) return false;
  const QuestLocal& quests = *TheSave().Quest;
  const bool isOpened = quests.Opened.Contains(questId), isCleared = quests.Completed.Contains(questId);
  switch (activeQuestType) {
    case ActiveQuestType::IsOpened:
      return isOpened;
    case ActiveQuestType::IsCleared:
      return isCleared;
    case ActiveQuestType::BeforeCleared:
      return !isCleared;
    case ActiveQuestType::BeforeOpened:
      // Both are tested, so a cleared order never counts as unopened, whether or not it is still
      // listed as opened.
      return !isCleared && !isOpened;
    default:
      return false;
  }
}

SignalStream ActiveByQuestData::Changes() { return TheOrders().ObservableQuestOpenComplete(); }

bool ActiveByPurchaseData::CheckCondition() const {
  const Ref<ShopController> shop = ShopController::Instance;
  const BaseShopData* const entry = DataShop::GetData(shopKey);
  // An unknown key fails for every type, including those that ask for no purchase.
  if (!shop || !entry || activePurchaseType == ActivePurchaseType::None) return false;
  if (activePurchaseType == ActivePurchaseType::IsSoldOut) return shop->IsPurchasable(*entry);
  // With 3 purchases only EverPurchased holds; with 0 it fails and the opposite type holds.
  return (shop->GetPurchaseCount(shopKey) > 0) == (activePurchaseType == ActivePurchaseType::EverPurchased);
}

bool ActiveByTimeData::CheckCondition() const {
  // The exact moment of the date already counts as After.
  const bool isBefore = AppUtils::GetGameTime() < AppUtils::GetDateParse(date);
  return activeTimeType == (isBefore ? ActiveTimeType::Before : ActiveTimeType::After);
}

bool ActiveByZoomData::CheckCondition() const {
  // A size equal to value counts as Bigger.
  const bool isCloser = CameraController::GetScreenSize() < value;
  return activeTimeType == (isCloser ? ActiveZoomType::Smaller : ActiveZoomType::Bigger);
}

bool ActiveByMapAdditionalData::CheckCondition() const {
  // The save is tested first because Saved goes straight through it.
  return UserData::Instance && Saved().CheckValue(key, value);
}

MapAdditionalDataLocal& ActiveByMapAdditionalData::Saved() { return *TheSave().MapData->MapAdditionalData; }

// Watches the whole collection, so a change to any key signals. Subscribe only once the save is
// there.
SignalStream ActiveByMapAdditionalData::Changes() { return UniRxAssistant::ObserveChange(Saved().ETCDatas); }

bool DialogueMoment::Is(const DialoguePassed& passed) const {
  // delaySec takes no part in the match; the receiver applies it afterwards.
  return passed.Group == dialogueGroup && passed.Index == dialogueIndex && passed.IsStart == isStart;
}

}  // namespace Vestra
