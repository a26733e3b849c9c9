/*
 * Lets items make other items: by tapping a generator that recharges, by one that works alone, or
 * by one that is used up. They share a base that prices and skips the wait, shows progress, looks
 * for room and releases the product. HandlerProcess turns time into charges in the save; Tap or
 * CheckSpawn turns a charge into an item on a free cell. A tap checks for room before it spends
 * energy and spends energy before it chooses the product, so a refused tap costs nothing.
 * CurrentWait is the link between base and kinds, as it refers to the clock in the record.
 */
#include "merge/board/items/producers.h"

#include <algorithm>

#include "core/constants/environment.h"
#include "core/widgets/bubbleup_notice.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "merge/board/board_cells.h"
#include "merge/board/calculators.h"
#include "merge/board/item_registry.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/board/board_effects.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/guide/guide_controller.h"
#include "merge/presses.h"
#include "merge/shop/time_skip_reward_ad_controller.h"
#include "platform/device/services.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/player/notification_local.h"
#include "savedata/player/settings_local.h"
#include "savedata/tables/items/data_item.h"
#include "scene/localized_text.h"
#include "telemetry/analytics/events/board_events.h"
#include "telemetry/analytics/events/shop_view_events.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;
using AnalyticsController::EnergySpent;

// Bags of flower seeds bring further items of an event.
static std::optional<CreateType> PouchKindOf(ItemType producer) {
  // The bounds belong to the range: a chain of 30120, 30200 or 30330 gives FlowerPouchProduct,
  // while 30340 gives nothing. The mystery kind is tested first and so wins in any case.
  const int chain = static_cast<int>(DataItem::GetCategory(producer));
  if (chain == static_cast<int>(ItemCategory::hua_shenmidai)) return CreateType::FlowerMysteryPouchProduct;
  if ((chain >= 30120 && chain <= 30330) || chain == 30510 || chain == 30540)
    return CreateType::FlowerPouchProduct;
  return {};
}

// --- All producers

int ItemProducer::Price() const {
  // Worked out anew at each call from the time passed, so a price that was shown earlier may
  // differ from the one that is paid.
  const Wait wait = CurrentWait();
  return CalcFund::CalcJewelProgressTime(wait.fullPrice, wait.passed, wait.seconds);
}

TimeSpan ItemProducer::Left() const {
  // Time beyond the end counts as none left: 130 passed of 120 gives 0, not -10.
  return TimeSpan::Seconds(std::max(0.0f, CurrentWait().seconds - CurrentWait().passed));
}

void ItemProducer::SpeedUp() {
  // `passed` refers to the clock in the save, so this line fills it up even though the Wait itself
  // is temporary. The step of 0 then ends the wait in the usual way, with all that the kind of
  // producer does there.
  CurrentWait().passed = CurrentWait().seconds;
  HandlerProcess(0);
  Publish(ItemWaitChanged{});
}

bool ItemProducer::PayToSkip(int price) {
  const std::string name = ToText(itemLocal_->ItemType);
  // The times are noted before the payment, since SpeedUp resets the clock that they are read
  // from. If UseJewel refuses, nothing has changed.
  const FundController::Details details{name, static_cast<int>(CurrentWait().passed),
                                        static_cast<int>(Left().TotalSeconds())};
  if (!FundController::Instance->UseJewel(price, name, FundController::JewelSpent::Time_Skip, details))
    return false;
  SpeedUp();
  return true;
}

void ItemProducer::TrySpeedUpAd() {
  ads_->TrySpeedUpAd({this, [this] { SpeedUp(); }}, itemLocal_->ItemType, false);
}

void ItemProducer::ShowWaiting(bool ignoreWatchDelay) {
  const Wait wait = CurrentWait();
  // With 30 passed of 120 the bar stands at 0.25. `seconds` must be above 0 here; a wait without
  // length has to be ended before it is shown.
  Progress.Set(wait.passed / wait.seconds);
  ActiveProgress.Set(true);
  PossibleSpeedUpAd.Set(wait.allowsAd &&
                        ads_->IsPossible(wait.fullPrice, wait.passed, wait.seconds, ignoreWatchDelay));
}

void ItemProducer::ShowReady(float progress) {
  // The producers pass -1 for an item that isn't in play, which sets it apart from the 0 of a wait
  // that has just begun.
  Progress.Set(progress);
  ActiveProgress.Set(false);
  PossibleSpeedUpAd.Set(false);
}

std::optional<Coord> ItemProducer::FindRoom() const {
  const auto own = Cell();
  // An item without a cell gets no room and no message; the toast is for a board that is really
  // full.
  const auto room = own ? cells_->GetEmptyAnyCoord(*own) : std::nullopt;
  if (own && !room) BubbleupNoticeView::Toast(AppUtils::I2Format("SpaceNotEnough_Tips_01"));
  return room;
}

void ItemProducer::Release(ItemType product, Coord cell, bool isLock) {
  // The producer's own cell is read here, so it must still be on the board: release first, remove
  // afterwards.
  items_->CreateFromCoord(product, cell, *Cell(), isLock);
  GameSoundController::Instance->PlaySfx(SFX::xu_qingqiao);
  AnalyticsController::LogEvent_MissionGame_Product(product);
  CountForEvent(&EventAppEventData::ProductionCount);
}

bool ItemProducer::IsTooLate() const {
  const bool isOver = SeasonPassController::Instance->IsOutlived(itemLocal_->ItemType);
  if (isOver) ShowToast("Tooltip_EventEndDesc");
  return isOver;
}

void ItemProducer::ReportZeroEnergy() const {
  if (energy_->Energy() < 1)
    AnalyticsController::LogEvent_ZERO_ENERGE(MergeBoardController::Current(), itemLocal_->ItemType);
}

void ItemProducer::Notify(bool onOff, TimeSpan in) const {
  NotificaltionLocal& notifications = *TheSave().Notification;
  // The time of creation serves as the key, so each item finds its own notification again after
  // loading.
  const std::int64_t id = itemLocal_->CreateTimeTicks();
  if (!onOff) return void(notifications.itemNotifications.Remove(id));
  // A board that has just been loaded doesn't know yet how long the player was away: the record does.
  const auto* recorded = notifications.itemNotifications.Find(id);
  // A recorded time that still lies ahead is kept: if the clock says 10 minutes and the record 3,
  // it stays at 3. One that has passed is replaced.
  const bool isKnown = recorded && (*recorded)->ShowTime() > DateTime::Now();
  if (in > TimeSpan() && !isKnown)
    notifications.AddNotification(DataItem::GetCategory(itemLocal_->ItemType), id, DateTime::Now() + in);
}

// --- Those that recharge

ItemReachingProductBase::ItemReachingProductBase(ReachingItemProductLocal& saved, GDEReachingProductData& row)
    : saved_(saved), row_(row) {
  // HandlerProcess relies on each cycle adding at least one charge. With an amount of 0 it would
  // use up time without coming nearer to the maximum.
  if (row.ChargeTime.empty() || std::ranges::min(row.ChargeAmount) < 1)
    Raise("the generator {} would never fill", row.Name);
  // Keeps the lookup by cycle within the table: a saved 5 with 3 cycles becomes 2.
  saved.OrderCharging %= row.MaxOrderCount();  // the table may have had more cycles once
}

ItemProducer::Wait ItemReachingProductBase::CurrentWait() const {
  // The length and price of the wait depend on the cycle. Without a list of prices the price is 0,
  // but HandlerProcess then doesn't offer the skip for jewels at all.
  const int cycle = saved_->OrderCharging;
  return {saved_->CumulativeTime, row_->GetChargeTime(cycle),
          row_->SpeedUpJewel.empty() ? 0 : row_->GetSpeedUpJewel(cycle), row_->SpeedUpAd};
}

void ItemReachingProductBase::HandlerProcess(float deltaTime) {
  // The clock stands still while the item isn't in play.
  if (!ProcessAble()) return ShowReady(-1);
  const int most = CalcAmount(row_->MaxAmount);
  saved_->CumulativeTime += deltaTime;
  // One long step can hold several cycles. With a maximum of 10, amounts of 4 and cycles of 600
  // seconds, an absence of 1500 fills 0 to 4 to 8 and leaves 300 on the clock. One more cycle
  // would give 12 and is cut to 10. Time and amount are taken before OrderCharging moves on,
  // because both belong to the cycle that has just ended.
  while (Charges() < most && saved_->CumulativeTime >= CurrentWait().seconds) {
    saved_->CumulativeTime -= CurrentWait().seconds;
    saved_->ProductAmount.Set(
        std::min(most, Charges() + CalcAmount(row_->ChargeAmount.at(saved_->OrderCharging))));
    saved_->OrderCharging = (saved_->OrderCharging + 1) % row_->MaxOrderCount();
  }
  // A full generator saves up no time, so the next cycle starts from 0 once a charge has been
  // used.
  if (Charges() >= most) saved_->CumulativeTime = 0;
  // The wait is shown and may be skipped when nothing is left to tap. With a charge in hand, the
  // recharging goes on unseen.
  PossibleSpeedUp.Set(Charges() < 1 && !row_->SpeedUpJewel.empty());
  if (Charges() < 1) return ShowWaiting();
  ShowReady();
}

void ItemReachingProductBase::TrySpeedUp() {
  if (!PayToSkip(Price())) BubbleupNoticeView::Toast(AppUtils::I2Format("GuildCreateErrorJewel"));
}

void ItemReachingProductBase::UseCharge() {
  ++saved_->NumberGenerations;
  // Takes one charge without a check; the callers have made sure that there is one.
  saved_->ProductAmount.Set(Charges() - 1);
}

// --- A generator

int ItemReachingProduct::CalcAmount(int amount) const { return buff_->CalcAmount(amount); }

void ItemReachingProduct::HandlerInitialize(const ItemSpawnInfo& info) {
  // A generator made by merging starts full, whatever the merged ones had left.
  if (info.SpawnType == ItemSpawnType::Merge) saved_->ProductAmount.Set(row_->MaxAmount);
  CombineLatest([](int charges, bool isAllowed) { return charges > 0 && isAllowed; },
                saved_->ProductAmount.Values(), guide_->PossibleReachingProduct())
      .Subscribe(this, [this](bool possible) { PossibleTap.Set(possible && ProcessAble()); });
  // Only the last cycle tells the player that it is over.
  ActiveProgress.Subscribe(this, [this](bool charges) {
    // Cycles count from 0, so with three of them this holds at 2. In the other cycles, and when
    // the wait ends, the same call takes the notification back.
    Notify(charges && saved_->OrderCharging + 1 == row_->MaxOrderCount(), Left());
  });
}

ItemType ItemReachingProduct::RandomSelect() {
  const bool isGuided = DataItem::GetCategory(itemLocal_->ItemType) == ItemCategory::huayuan_gongjuxiang &&
                        guide_->HasFixedGardenToolbox();
  return isGuided ? guide_->PopFixedGardenToolbox()
                  : ProductCalculator::RandomSelectProduct(*row_, itemLocal_->RandomSeed());
}

void ItemReachingProduct::Tap() {
  // IsTooLate and FindRoom show messages of their own, so they are asked in turn, and not at all
  // when tapping isn't possible.
  const auto own = Cell(), cell = PossibleTap.Get() && !IsTooLate() ? FindRoom() : std::nullopt;
  if (!cell) return;
  const bool isFree = DataItem::IsFlowerGardenFixedItem(itemLocal_->ItemType);
  // Fixed items of the flower garden cost no energy, and in return bring no event items.
  if (!isFree && !energy_->UseEnergy(1, EnergySpent::ItemReachingProduct)) return;
  Release(RandomSelect(), *cell);
  if (!isFree) items_->TryCreateEventItems(*own, CreateType::Product, itemLocal_->ItemType, ItemType::None);
  UseCharge();
  if (TheSave().Settings->OptionHaptic.Get()) TheDevice().Vibrate(Haptic::Selection);
  ReportZeroEnergy();
}

// --- One that works by itself

void ItemSelfReachingProduct::HandlerInitialize(const ItemSpawnInfo& info) {
  for (const auto& merged : info.Merged) {
    // The charges of the merged items are added up: 2 and 3 on a new item with 0 make 5. The sum
    // may pass the maximum; HandlerProcess then adds nothing but takes nothing away.
    if (merged->SelfReachingItemProduct)
      saved_->ProductAmount.Set(Charges() + merged->SelfReachingItemProduct->ProductAmount.Get());
  }
}

void ItemSelfReachingProduct::HandlerLateInitialize() {
  // Whatever may free a cell or add a charge leads to a check, and several such events in a frame
  // are drawn together into one.
  Merge(Receive<ItemRemove>().Signal(), Receive<ItemMove>().Signal(), Receive<ItemStored>().Signal(),
        saved_->ProductAmount.Values().Signal())
      .SamplePerFrame()
      .Subscribe(this, &ItemSelfReachingProduct::CheckSpawn);
}

void ItemSelfReachingProduct::CheckSpawn() {
  const auto own = Cell();
  // Only a neighbouring cell will do. If there is none the charge is kept, without a message, as
  // the player didn't ask for anything.
  const auto cell = own ? cells_->GetEmptyCoord(*own, AreaType::Near1x1) : std::nullopt;
  if (GlobalVars::BoardEditor || Charges() < 1 || !cell) return;
  items_->CreateFromCoord(ProductCalculator::RandomSelectProduct(*row_, itemLocal_->RandomSeed()), *cell,
                          *own);
  items_->TryCreateEventItems(*own, CreateType::SelfProduct, itemLocal_->ItemType, ItemType::None);
  // Using the charge changes ProductAmount, which calls for the next check. So 3 charges with 2
  // free neighbours give two items one after the other, and the third waits for a cell.
  UseCharge();
}

// --- One that is used up

ItemDisposableProduct::ItemDisposableProduct(DisposableItemProductLocal& saved, GDEDisposableProductData& row)
    : saved_(saved), row_(row) {
  // Sets the flags from the save at once. An item with a ChargeTime of 0 is ready from here on,
  // since 0 passed is already enough.
  HandlerProcess(0);
}

ItemProducer::Wait ItemDisposableProduct::CurrentWait() const {
  return {saved_->CumulativeTime, row_->ChargeTime, row_->SpeedUpJewel, row_->SpeedUpAd};
}

bool ItemDisposableProduct::CostsEnergy() const { return row_->UseEnergy; }

void ItemDisposableProduct::HandlerInitialize(const ItemSpawnInfo&) {
  // Unlike a generator it has a single wait, so there are no cycles to tell apart.
  ActiveProgress.Subscribe(this, [this](bool charges) { Notify(charges, Left()); });
}

void ItemDisposableProduct::HandlerProcess(float deltaTime) {
  if (!ProcessAble()) return ShowReady(-1);
  saved_->CumulativeTime += deltaTime;
  // The amount is filled once. Its being there is the mark of readiness, so an item with 2 of 3
  // left isn't filled up again.
  if (!saved_->ProductAmount && saved_->CumulativeTime >= row_->ChargeTime)
    saved_->ProductAmount = row_->Amount;
  const bool isReady = saved_->ProductAmount.has_value();
  PossibleTap.Set(isReady);
  PossibleSpeedUp.Set(!isReady);
  if (!isReady) return ShowWaiting();
  saved_->CumulativeTime = 0;
  ShowReady();
}

ItemType ItemDisposableProduct::RandomSelect() {
  const bool isGuided = DataItem::GetCategory(itemLocal_->ItemType) == ItemCategory::ningmeng_shu &&
                        guide_->HasFixedNingMengShu();
  return isGuided ? guide_->PopFixedNingMengShu()
                  : ProductCalculator::RandomSelectProduct(*row_, itemLocal_->RandomSeed());
}

void ItemDisposableProduct::Tap() {
  // The end of the season stops just those that use energy; the others can still be emptied.
  const bool isReady = saved_->ProductAmount.value_or(0) > 0 && !(row_->UseEnergy && IsTooLate());
  const auto own = Cell(), cell = isReady ? FindRoom() : std::nullopt;
  if (!cell) return;
  if (row_->UseEnergy && !energy_->UseEnergy(1, EnergySpent::ItemDisposableProduct)) return;
  // Type and cell are kept in locals, because UseUp may remove the item before the last lines need
  // them.
  const ItemType type = itemLocal_->ItemType, product = RandomSelect();
  Release(product, *cell, row_->IsLock);
  items_->TryCreateEventItems(*own, CreateType::Product, type, ItemType::None);
  // A pouch makes a second attempt at event items, on top of the usual one for a product.
  if (const auto pouch = PouchKindOf(type)) items_->TryCreateEventItems(*own, *pouch, type, ItemType::None);
  ++saved_->NumberGenerations;
  if (--*saved_->ProductAmount < 1) UseUp(*own);
  AnalyticsController::TryLogEvent_Currency_CoinGenerated(type, product);
  ReportZeroEnergy();
}

// A reward that it leaves lands elsewhere if it can: the finger that is still tapping would take it unseen.
void ItemDisposableProduct::UseUp(Coord cell) {
  // Removed first, so that its cell is free for what it leaves behind.
  items_->Remove(*itemLocal_);
  effects_->Spawn(PrefabType::Effect_DestroyMergeItem, cell);
  if (row_->Consumed.empty()) return;
  const ItemType left = ProductCalculator::RandomSelectConsume(*row_, itemLocal_->RandomSeed());
  // The search must leave out the cell that has just become free, or it could be chosen again.
  // What can't be tapped takes that cell straight away, and so does a tappable reward when the
  // rest of the board is full.
  const auto elsewhere =
      DataItem::GetData(left)->ItemTap ? cells_->GetEmptyAnyCoordExcept(cell, cell) : std::nullopt;
  if (elsewhere) {
    items_->CreateFromCoord(left, *elsewhere, cell);
  } else {
    items_->CreateByConsumed(left, cell);
  }
}

}  // namespace Vestra
