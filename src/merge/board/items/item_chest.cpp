/*
 * Takes a chest from closed through opening to opened, then hands out its items one tap at a time.
 * The record in the save carries the state, the time passed and the items left, so a chest goes on
 * where it stood when its board is loaded again. TryOpen starts the clock, HandlerProcess moves it
 * on and ends in Open, and paying or watching an ad goes the same way by filling up the time. The
 * player's guide can shorten the wait and choose the items. An announcement on the device runs
 * alongside the wait and has to be taken back when the wait ends early.
 */
#include "merge/board/items/item_chest.h"

#include <algorithm>

#include "merge/board/board_cells.h"
#include "merge/board/calculators.h"
#include "merge/board/item_collection_controller.h"
#include "merge/board/item_registry.h"
#include "merge/board/item_select_controller.h"
#include "merge/board_views/board/board_effects.h"
#include "merge/economy/energy_controller.h"
#include "merge/guide/guide_controller.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/notification_local.h"
#include "savedata/tables/items/data_item.h"
#include "telemetry/analytics/events/board_events.h"

namespace Vestra {

using namespace platform;
using State = Vestra::ChestState;

// The device tells the player when the one chest that is being opened is ready.
constexpr int announcement = static_cast<int>(LocalPushType::Chest);
static auto& Announcements() { return TheSave().Notification->notifications; }

// A box of seeds gives first the two plants that the book still lacks.
static std::optional<ItemType> MissingPlantOf(std::string_view chest) {
  using enum ItemType;
  // The order of the rows is the order of giving. A chest whose name begins with
  // zhiwu_zhongzi_hezi_0 gives zhiwu_lianhua_01 while the book lacks it, then zhiwu_lianhua_02,
  // and after that leaves the choice to chance.
  static constexpr std::pair<std::string_view, ItemType> plants[] = {
      {"zhiwu_zhongzi_hezi_0", zhiwu_lianhua_01},
      {"zhiwu_zhongzi_hezi_0", zhiwu_lianhua_02},
      {"mulan_zhongzi_hezi_0", zhiwu_mulan_01},
      {"mulan_zhongzi_hezi_0", zhiwu_mulan_02}};
  for (const auto& [box, plant] : plants) {
    if (chest.starts_with(box) && !ItemCollectionController::Instance->HasCollection(plant)) return plant;
  }
  return {};
}

ItemChest::ItemChest(ChestLocal& saved, GDEChestData& row) : saved_(saved), row_(row) {
  // A chest without a wait skips Opening and never passes through Open, so it has to get its
  // amount here.
  if (row.OpenTime == 0 && saved.State.Get() == State::NotOpen) {
    saved.ProductAmount = row.Amount;
    saved.State.Set(State::Opened);
  }
  saved.State.Subscribe(this, [this](State state) { PossibleTap.Set(state == State::Opened); });
}

void ItemChest::HandlerInitialize(const ItemSpawnInfo& info) {
  // A step of no length brings the display up to date, and opens a chest whose time was already
  // full.
  HandlerProcess(0);
  for (const auto& merged : info.Merged) {
    // What was left in the merged chests is added: a new amount of 5 and rests of 2 and 0 make 7.
    // A chest that has yet to be opened has no amount to add to.
    if (merged->Chest && saved_->ProductAmount)
      *saved_->ProductAmount += merged->Chest->ProductAmount.value_or(0);
  }
  // Back from the bag, or from a sale.
  if (saved_->State.Get() == State::Opening && !Announcements().Contains(announcement)) Announce();
}

void ItemChest::HandlerItemRemoved() {
  // All chests share one announcement, so a chest that isn't the one being opened must leave it
  // alone.
  if (saved_->State.Get() == State::Opening) Announcements().Remove(announcement);
}

void ItemChest::HandlerDispose() { chests_->ClearIf(*this); }

// --- Opening

// The first chests hardly make the player wait.
std::optional<int> ItemChest::GuidedOpenTime() const {
  const ItemCategory chain = DataItem::GetCategory(ItemType());
  if (chain == ItemCategory::lansede_xiongbu && !guide_->IsFinish(TutorialStep::OpenChest))
    return TutorialOpenChestTime;
  if (chain == ItemCategory::zongsede_xiongbu &&
      !TheSave().Quest->Completed.Contains(QuestIDFinishTutorial_BrownChest)) {
    return TutorialOpenBrownChestTime;
  }
  return {};
}

ItemProducer::Wait ItemChest::CurrentWait() const {
  return {saved_->CumulativeTime, GuidedOpenTime().value_or(row_->OpenTime), row_->SpeedUpJewel,
          row_->SpeedUpAd};
}

// Beginning ends the guide's step, and with it the short time: so a guided chest begins near its end.
void ItemChest::TryOpen() {
  if (saved_->State.Get() != State::NotOpen) return;
  // Asked before the state changes, because the answer may be different once the guide's step is
  // over. Istutorial keeps it for TrySpeedUp.
  const std::optional<int> guided = GuidedOpenTime();
  Istutorial = guided == TutorialOpenChestTime;
  // With an OpenTime of 1800 and a guided 3, the clock starts at 1797 and 3 seconds remain, even
  // when CurrentWait goes back to the full 1800. Without a guide it starts at 0.
  saved_->CumulativeTime = row_->OpenTime - guided.value_or(row_->OpenTime);
  chests_->SetOpeningChest(*this);
  saved_->State.Set(State::Opening);
  Publish(ItemWaitChanged{});
  Announce();
  AnalyticsController::LogEvent_OBJ_CHEST_INFO(ItemType(), false, guided.has_value());
}

void ItemChest::Announce() const {
  if (Left() > TimeSpan())
    TheSave().Notification->AddNotification(LocalPushType::Chest, DateTime::Now() + Left());
}

void ItemChest::HandlerProcess(float deltaTime) {
  if (!ProcessAble() || saved_->State.Get() != State::Opening) return;
  saved_->CumulativeTime += deltaTime;
  // Open puts the clock back to 0, so time beyond the end is dropped, however long the step was.
  if (saved_->CumulativeTime >= CurrentWait().seconds) return Open();
  chests_->SetOpeningChest(*this);
  ShowWaiting(true);
}

void ItemChest::Open() {
  // The buff is counted in here, at the moment of opening. An amount that the record already has
  // is kept.
  if (!saved_->ProductAmount) saved_->ProductAmount = buff_->CalcAmount(row_->Amount);
  saved_->CumulativeTime = 0;
  ShowReady();
  saved_->State.Set(State::Opened);
  chests_->ClearIf(*this);
  Announcements().Remove(announcement);
  AnalyticsController::LogEvent_OBJ_CHEST_INFO(ItemType(), true, GuidedOpenTime().has_value());
}

void ItemChest::TrySpeedUp() {
  if (saved_->State.Get() == State::Opening) PayToSkip(Istutorial ? 0 : Price());
}

// --- Emptying

bool ItemChest::HasGuidedItems() const {
  return (ItemType() == Vestra::ItemType::lansede_xiongbu_01 && guide_->HasFixedBlueChest01()) ||
         (ItemType() == Vestra::ItemType::zongsede_xiongbu_01 && guide_->HasFixedBrwonChest01());
}

ItemType ItemChest::RandomSelect() {
  if (HasGuidedItems())
    return ItemType() == Vestra::ItemType::lansede_xiongbu_01 ? guide_->PopFixedBlueChest01()
                                                              : guide_->PopFixedBrwonChest01();
  // The guide's fixed items come first, then the missing plants, then chance. The first of these
  // takes an item off the guide's list, so call this when the item is sure to be released.
  if (const auto plant = MissingPlantOf(row_->Name)) return *plant;
  return ProductCalculator::RandomSelectProduct(*row_, itemLocal_->RandomSeed());
}

void ItemChest::Tap() {
  // The amount must be there but may be 0, since the guide can have more items than the chest.
  // With an amount of 1 and two guided items, the first tap leaves 0 and the chest stays; the
  // second still gives, and the amount is held at 0.
  const bool isOpen = saved_->State.Get() == State::Opened && saved_->ProductAmount;
  const auto own = Cell(), cell = isOpen ? FindRoom() : std::nullopt;
  if (!cell) return;
  const Vestra::ItemType product = RandomSelect();
  Release(product, *cell);
  AnalyticsController::TryLogEvent_Currency_CoinGenerated(ItemType(), product);
  ++saved_->NumberGenerations;
  saved_->ProductAmount = std::max(0, *saved_->ProductAmount - 1);
  if (saved_->ProductAmount > 0 || HasGuidedItems()) return;
  effects_->Spawn(PrefabType::Effect_DestroyMergeItem, *own);
  items_->Remove(*itemLocal_);
}

}  // namespace Vestra
