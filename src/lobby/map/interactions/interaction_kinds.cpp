/*
 * Carries out what happens when the player taps things in the garden: an animation, a talk, a
 * treasure, a popup or an offer of the shop. OnClicked does the work of the tap, while the talk
 * and the offers also decide whether their object is shown, by the save, the clock or the shop.
 * The booster pack goes the longest way: it waits for its quest, asks the shop through its base
 * class, listens for its purchase and may then open its popup unasked.
 */
#include "lobby/map/interactions/interaction_kinds.h"

#include "core/reactive/uni_rx_assistant.h"
#include "core/time/time_util.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/island/island_popups.h"
#include "merge/shop/shop_controller.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/shop.h"
#include "scene/game_time.h"
#include "ui/game_messages.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/attention.h"

namespace Vestra {

using namespace platform;

DESCRIBE(AnimationInteractionObj) {
  BASE(InteractionObj);
  FIELDS(_animator, _triggerValue);
}
DESCRIBE(DialogueInteractionObj) {
  BASE(InteractionObj);
  FIELDS(key);
}
DESCRIBE(ItemInteractionObj::Item) { FIELDS(item, itemCount); }
DESCRIBE(ItemInteractionObj) {
  BASE(InteractionObj);
  FIELDS(itemInteractionType, _itemDatas, currency, cost);
}
DESCRIBE(ItemInteractionMysteryObj) {
  BASE(ItemInteractionObj);
  FIELDS(completeQuestID);
}
DESCRIBE(PopupInteractionObj) {
  BASE(InteractionObj);
  FIELDS(viewName);
}
DESCRIBE(PeriodicalEventInteractionObj) {
  BASE(InteractionObj);
  FIELDS(viewType);
}
DESCRIBE(ShopInteractionObj) { BASE(InteractionObj); }
DESCRIBE(PackageInteractionObj) { BASE(ShopInteractionObj); }
DESCRIBE(BoosterPackInteractionObj) { BASE(PackageInteractionObj); }

namespace {

constexpr const char* magnolia = "Magnolia";
constexpr int magnoliasFirstTalk = 2022072702;
constexpr std::string_view flowerBoard = "FlowerBoardQuest";

void ShowFlowerBoard() { UIViewController::ShowView(flowerBoard); }

template <class Message>
SignalStream OfChangePopup() {
  return Receive<Message>()
      .Filter(
          [](const Message& m) { return m.View && m.View->ViewName() == ChangeObjectController::ViewName; })
      .Signal();
}

}  // namespace

int ShopSetting(std::string_view key) {
  const auto row = GDEDataManager::Get<GDEShop_BaseData>(key);
  // A missing row raises an error, so a mistyped key is noticed at once instead of passing as 0.
  if (!row) Raise("The settings of the shop lack {}", key);
  return row->Var_3;
}

Task<> WaitUntilCleared(int quest) {
  const Record<QuestLocal> quests = TheSave().Quest;
  // A change may concern another quest, so the list is looked at again after each one. A quest
  // already completed ends the wait at once.
  while (!quests->Completed.Contains(quest))
    co_await NextOf(UniRxAssistant::ObserveChange(quests->Completed));
}

void AnimationInteractionObj::OnClicked() {
  if (_animator) _animator->SetTrigger(_triggerValue);
}

// --- Somebody to talk to

void DialogueInteractionObj::OnStart() {
  // The messages below tell of later changes only, so a popup that is already open has to be asked
  // for here.
  isChoosing_ = UIViewController::CheckView(ChangeObjectController::ViewName);
  Merge(OfChangePopup<UIViewPush>().Map([](Nothing) { return true; }),
        OfChangePopup<UIViewPop>().Map([](Nothing) { return false; }))
      .Subscribe(this, [this](bool isChoosing) {
        isChoosing_ = isChoosing;
        Refresh();
      });
  // Nobody reports that the hour of return has come, so the visibility is worked out again as time
  // passes.
  TimeUtil::IntervalRemainTime().Subscribe(this, &DialogueInteractionObj::Refresh);
}

void DialogueInteractionObj::Refresh() { Object().SetActive(!isChoosing_ && IsVisible()); }

DateTime DialogueInteractionObj::ReturnAfter(DateTime talk) {
  constexpr int afternoon = 14;
  // A talk at 10:00 brings the return at 14:00 of the same day; one at 14:00 or 15:00 brings it at
  // 14:00 of the next day.
  return TimeUtil::Midnight(talk, talk.Hour() < afternoon ? 0 : 1) + TimeSpan::Hours(afternoon);
}

bool DialogueInteractionObj::IsVisible() const {
  if (key != magnolia) return true;
  const auto talks = TheSave().LobbyObjectData->GetInteractiveDialogueData(key);
  return AppUtils::GetGameTime() > ReturnAfter(talks.latestInteractTime);
}

void DialogueInteractionObj::OnClicked() {
  if (key != magnolia) return;
  LobbyObjectDataLocal& saved = *TheSave().LobbyObjectData;
  const int talk = saved.GetInteractiveDialogueData(key).index;
  // Saves the next index but plays the talk read before: index 5 plays 2022072707.
  saved.SetInteractiveDialogueIndex(key, NextTalk(talk));
  DialogueController::Play(magnoliasFirstTalk + talk);
  Refresh();
}

// --- Treasures and popups

void ItemInteractionObj::OnClicked() {
  if (itemInteractionType != ItemInteractionType::ShowTreasurePopup) return;
  std::vector<RewardItemInfo> contents;
  for (const Item& each : _itemDatas) contents.emplace_back(each.item, each.itemCount);
  // The treasure is not settled by the tap. The popup gets the price and the contents, and
  // OnReceived runs through its callback; for the mystery object this is what completes the quest.
  if (const auto popup = UIViewController::GetView<TreasureRewardPopup>("TreasureReward", false))
    popup->SetView({currency, cost}, std::move(contents), {this, [this] { OnReceived(); }});
}

void ItemInteractionMysteryObj::OnReceived() { TheOrders().CompleteQuest(completeQuestID); }

void PopupInteractionObj::OnClicked() {
  if (viewName == flowerBoard) return ShowFlowerBoard();
  UIViewController::ShowView(viewName);
}

void PeriodicalEventInteractionObj::OnClicked() {
  if (viewType == ViewType::FlowerBoard) return ShowFlowerBoard();
  PeriodicalEventController& season = *PeriodicalEventController::Instance;
  // The season is checked first, since the popup about the end of the pass is tried only while the
  // event is valid. If that one answers true, the notice is left out.
  if (viewType == ViewType::Notice && season.IsEventValid() && !season.CheckShowPassEndPopup())
    UIViewController::ShowView(season.GetEventData()->NoticeName);
}

// --- Entries of the shop

Task<bool> PackageInteractionObj::InteractableFuncAsync() {
  // targetKey has to be set before this is asked, which is why the booster pack sets it first.
  return ShopController::Instance->CheckCanPurchase(targetKey);
}

Task<> PackageInteractionObj::InitializeAsync() {
  const bool isOnSale = co_await InteractableFuncAsync();
  Object().SetActive(isOnSale);
}

void BoosterPackInteractionObj::OnClicked() { UIViewController::ShowView("BoosterPack"); }

Task<> BoosterPackInteractionObj::InitializeAsync() {
  targetKey = "BoosterPack_0";
  // Stays hidden while the quest is open, since the wait below can last for a long time.
  Object().SetActive(false);
  const int quest = ShopSetting("BoosterPack_AppearQuest");
  // Has to be read before the wait, after which the quest is completed in any case. It is true
  // when the quest is cleared while the garden is running, so the popup does not open by itself on
  // later visits.
  const bool opensNow = !TheSave().Quest->Completed.Contains(quest);
  co_await WaitUntilCleared(quest);
  co_await PackageInteractionObj::InitializeAsync();
  // The shop does not sell it, so there is no purchase to listen for and no popup to open.
  if (!Object().IsSwitchedOn()) co_return;
  Receive<PurchasedMsg>().DelayFrames(1).Subscribe(this, [this](const PurchasedMsg& purchase) {
    if (purchase.ShopKey == targetKey) Object().SetActive(false);
  });
  if (!opensNow) co_return;
  co_await Attention::Turn();  // the order may have brought a new level, too
  // While it waited for its turn the pack may have been bought and switched off, so this is asked
  // again.
  if (!Object().IsSwitchedOn()) co_return;
  Attention::TakeOffersTurn();
  OnClicked();
}

}  // namespace Vestra
