/*
 * Builds an item on the board out of features and passes time, queries and its end on to them.
 * Create reads the item's record and its row in the table, binds the matching features in a
 * container below the board's, then places the item, initialises the features and makes the view.
 * The order of binding matters twice: features are called in it, and of several offers the first
 * possible one wins. The features write into the record itself, which is how their progress gets
 * into the save. At the end, Removed tells them that the item is gone for good, while Dispose
 * takes down the view and the ties.
 */
#include "merge/board/items/item_content.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "core/constants/environment.h"
#include "lobby/events/mission_game_event_manager.h"
#include "merge/board/board_cells.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_activation.h"
#include "merge/board/items/item_changes.h"
#include "merge/board/items/item_chest.h"
#include "merge/board/items/producers.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/items/item_facade.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;

namespace {

// Create asks this once to decide on the working features, and ProcessAble asks it again at each
// step. An item that was locked or in a bubble when its content was made has none of those
// features in that content.
bool IsInPlay(const MergeItemLocal& item) {
  return !item.Lock && !item.InsideBubble && item.Visibility == ItemVisibility::Visible;
}

// From now on it is saved with the item.
template <class Part>
Part& Own(Ptr<Part>& part) {
  // The feature gets a reference to the part in the record, not a copy, so what it changes is what
  // is saved. A part that is already there keeps its values.
  if (!part) part = New<Part>();
  return *part;
}

// Where an item has several producers, the one that is tapped comes before the one that works by itself.
void BindWorkingFeatures(Container& container, MergeItemLocal& item, GDEItemData& row) {
  if (row.ItemTap) container.Bind<ItemActivation>();
  if (row.DisposableProduct)
    container.Bind<ItemDisposableProduct>(Own(item.DisposableItemProduct), *row.DisposableProduct);
  if (row.ReachingProduct) {
    // The first filling is for a new record alone. A saved generator that stands at 0 charges must
    // stay at 0, or each loading would refill it.
    if (!item.ReachingItemProduct)
      Own(item.ReachingItemProduct).ProductAmount.Set(row.ReachingProduct->ChargeAmount.at(0));
    container.Bind<ItemReachingProduct>(*item.ReachingItemProduct, *row.ReachingProduct);
  }
  if (row.SelfReachingProduct)
    container.Bind<ItemSelfReachingProduct>(Own(item.SelfReachingItemProduct), *row.SelfReachingProduct);
  if (row.Chest) container.Bind<ItemChest>(Own(item.Chest), *row.Chest);
  if (row.ItemTap && row.ItemTap->TimeBooster > 0)
    container.Bind<ItemBooster>(TimeSpan::Minutes(row.ItemTap->TimeBooster));
  if (ItemTimerChange::IsInstantiate(row)) container.Bind<ItemTimerChange>(Own(item.TimerChange));
}

template <class Offer>
Ref<Offer> FirstWith(const NeedAll<Offer>& offers, Property<bool> Offer::* flag) {
  // The offers are in the order of their binding. If a generator and a self-working producer both
  // charge, the generator's progress is returned; if no flag is set, the result is empty.
  return FirstOr(offers.Get(), [flag](const Ref<Offer>& offer) { return ((*offer).*flag).Get(); }, nullptr);
}

template <class Offer>
Stream<bool> AnyWith(const NeedAll<Offer>& offers, Property<bool> Offer::* flag) {
  if (offers.empty()) return Constant(false);
  std::vector<Stream<bool>> flags;
  for (const Ref<Offer>& offer : offers) flags.push_back(((*offer).*flag).Values());
  // The whole set is looked at again on each change: [false, true] gives true, and it falls back
  // to false once the last flag is off.
  return LatestOfAll(std::move(flags)).Map([](const std::vector<bool>& all) { return Contains(all, true); });
}

}  // namespace

// --- Its making

Ptr<ItemContent> ItemContent::Create(Container& board, const ItemSpawnInfo& info) {
  MergeItemLocal& item = *info.ItemLocal;
  const Ref<GDEItemData> row = DataItem::GetData(item.ItemType);
  if (!row) Raise("the table of items has no {}", static_cast<int>(item.ItemType));
  // The child container holds what belongs to this item. Shared things such as the registry of
  // items aren't bound here and come from the board's container.
  const auto container = New<Container>(&board);
  container->Give(item);
  container->Bind<ItemContent>();
  // A locked item that is still hidden gets no lock to pay for. The event and mixer features
  // further down don't depend on the item being in play.
  if (item.Lock && item.Visibility == ItemVisibility::Visible) container->Bind<ItemLock>();
  if (item.InsideBubble) container->Bind<ItemBubble>();
  if (IsInPlay(item)) BindWorkingFeatures(*container, item, *row);
  if (const auto event = MissionGameEventManager::GetEventFromItemCategory(row->Type))
    container->Bind<ItemEndEventReplace>(*event);
  if (row->ItemMixer) container->Bind<ItemMixer>(*row->ItemMixer);
  const Ptr<ItemContent> content = container->Product<ItemContent>();
  Fence([&] { content->HandlerInitialize(info); });
  return content;
}

void ItemContent::HandlerInitialize(const ItemSpawnInfo& info) {
  // An item that exists already or comes from the warehouse isn't placed here. For the others this
  // must come first, since features and view may ask for the cell while they are set up.
  if (info.SpawnType != ItemSpawnType::Exist && info.SpawnType != ItemSpawnType::Warehouse)
    items_->Move(*ItemLocal, info.Coord);
  for (const auto& feature : container_->ResolveAll<IHandlerItemInitialize>())
    feature->HandlerInitialize(info);
  // The view is made after the features have been initialised, so it meets them in their starting
  // state.
  facade_ = container_->Resolve<ItemFacadeFactory>().Create(*this, info);
  AtEndOfFrame(this, [this] {
    for (const auto& feature : container_->ResolveAll<IHandlerLateInitialize>())
      feature->HandlerLateInitialize();
  });
}

// --- What may be done with it

std::optional<Coord> ItemContent::Cell() const { return items_->GetCoord(*ItemLocal); }
int ItemContent::Index() const { return items_->GetIndex(*ItemLocal); }

bool ItemContent::IsUnlockArea() const {
  const auto cell = Cell();
  return cell && rows_->IsUnlock(*cell);
}

bool ItemContent::PossibleMove() const {
  if (GlobalVars::BoardEditor) return true;
  // The lock is asked first and holds for a stored item too. A stored item needs neither a visible
  // state nor an open area, as it has no cell.
  if (ItemLocal->Lock) return false;
  return ItemLocal->Stored || (ItemLocal->Visibility == ItemVisibility::Visible && IsUnlockArea() &&
                               !DataItem::IsFlowerGardenFixedItem(ItemType()));
}

bool ItemContent::PossibleMerge() const {
  return !GlobalVars::BoardEditor && DataItem::GetDataMergeItem(ItemType()) && !ItemLocal->InsideBubble &&
         !ItemLocal->Booster && ItemLocal->Visibility == ItemVisibility::Visible && IsUnlockArea();
}

bool ItemContent::InventoryCanBeAdded() const {
  // A chest that is being opened has to stay on the board, and so has an item with a Booster part
  // in its record.
  const bool isOpening = ItemLocal->Chest && ItemLocal->Chest->State.Get() == ChestState::Opening;
  return !GlobalVars::BoardEditor && IsInPlay(*ItemLocal) && !isOpening && !ItemLocal->Booster;
}

Ref<IItemProductProgress> ItemContent::ActiveProgress() const {
  return FirstWith(progresses_, &IItemProductProgress::ActiveProgress);
}
Ref<IItemSpeedUp> ItemContent::PossibleSpeedUp() const {
  return FirstWith(speedUps_, &IItemSpeedUp::PossibleSpeedUp);
}

// What is used up brings no film of its own: it shares that of a producer, a chest or a bubble.
bool ItemContent::HasFilms() const {
  // One offer of another kind is enough, and then those of used-up items count as well. A
  // disposable product alone gives false; together with a generator it gives true, and either may
  // be the one returned.
  return std::ranges::any_of(speedUpAds_, [](const Ref<IItemSpeedUpAd>& offer) {
    return !dynamic_cast<const ItemDisposableProduct*>(offer.Get());
  });
}
Ref<IItemSpeedUpAd> ItemContent::PossibleSpeedUpAd() const {
  if (!HasFilms()) return {};
  return FirstWith(speedUpAds_, &IItemSpeedUpAd::PossibleSpeedUpAd);
}
Stream<bool> ItemContent::ObservableActiveProgress() const {
  return AnyWith(progresses_, &IItemProductProgress::ActiveProgress);
}
Stream<bool> ItemContent::ObservablePossibleSpeedUp() const {
  return AnyWith(speedUps_, &IItemSpeedUp::PossibleSpeedUp);
}
Stream<bool> ItemContent::ObservablePossibleSpeedUpAd() const {
  if (!HasFilms()) return Constant(false);
  return AnyWith(speedUpAds_, &IItemSpeedUpAd::PossibleSpeedUpAd);
}

// --- Time, and its end

void ItemContent::Process(float deltaTime) {
  for (const auto& feature : processes_) feature->HandlerProcess(deltaTime);
}

void ItemContent::BoosterProcess(float deltaTime) {
  // An item without any progress gains nothing from a booster, and the category mofa_dingshiqi is
  // left out.
  if (progresses_.empty() || DataItem::GetCategory(ItemType()) == ItemCategory::mofa_dingshiqi) return;
  isBoosted_ = true;
  // The full step is repeated for all features: with a step of 0.02, one booster makes it 0.04,
  // and a second one would add another 0.02.
  Process(deltaTime);
}

void ItemContent::LateProcess() {
  // The mark is handed on and cleared in one go, so it speaks for one step. LateProcess therefore
  // has to follow both Process and BoosterProcess.
  ObservableApply.Set(std::exchange(isBoosted_, false));
  for (const auto& feature : lateProcesses_) feature->HandlerLateProcess();
}

void ItemContent::Removed() {
  for (const auto& feature : container_->ResolveAll<IItemRemoved>()) feature->HandlerItemRemoved();
}

void ItemContent::Dispose() {
  // The field is emptied before the view goes, so Facade() gives nothing from here on. The
  // features are told while the container can still resolve them, and the ties are cut last.
  if (const auto view = std::exchange(facade_, nullptr)) view->Dispose();
  for (const auto& feature : container_->ResolveAll<IHandlerDisposable>()) feature->HandlerDispose();
  container_->UntieAll();
}

// --- Its features

std::optional<Coord> ItemFeature::Cell() const { return items_->GetCoord(*itemLocal_); }
bool ItemFeature::ProcessAble() const { return !GlobalVars::BoardEditor && IsInPlay(*itemLocal_); }

// Until then it may be merged, sold or stored; one that is stored asks again when it is back.
void ItemFeature::LeaveSoon(Callback<Coord> then) {
  // A second request before the end of the frame is ignored. If the item has lost its cell by
  // then, the mark is cleared and the feature may ask again.
  if (std::exchange(isLeaving_, true)) return;
  AtEndOfFrame(this, [this, then] {
    // Taken before Remove, because a removed item has no cell. `then` runs afterwards, when the
    // cell is free for a successor.
    const auto cell = Cell();
    isLeaving_ = cell.has_value();
    if (!cell) return;
    items_->Remove(*itemLocal_);
    then(*cell);
  });
}

void CountForEvent(int EventAppEventData::* counter, int by) {
  // On other boards the call does nothing, so producers can report each release without asking
  // where they are.
  if (EnumAssistant::IsEventBoard(MergeBoardController::Current()))
    TheSave().EventDataLocal->AppEventData.*counter += by;
}

}  // namespace Vestra
