/*
 * Decides whether one item may be dropped on another, and carries it out. There are three kinds of
 * merge, tried in this order: a popper on a bubble, an ingredient into a mixer, and two equal
 * items that become the next one. Merge takes the dragged item off the board, puts the result on
 * the target's cell and publishes ItemMerge. Equal items may also bring bonus items and a bubble,
 * which need free cells nearby, and they are counted for analytics.
 */
#include "merge/board/merge_controller.h"

#include <algorithm>
#include <climits>

#include "lobby/events/lobby_event_controller.h"
#include "merge/board/board_cells.h"
#include "merge/board/calculators.h"
#include "merge/board/item_registry.h"
#include "merge/board/item_stack_controller.h"
#include "merge/board/items/item_changes.h"
#include "merge/board/items/item_content.h"
#include "merge/board_views/board/board_effects.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/guide/guide_controller.h"
#include "platform/object/random.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/items/data_item.h"
#include "telemetry/analytics/analytics_controller.h"
#include "telemetry/analytics/events/board_events.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr int firstLevelWithBubbles = 3;

// The highest price of a bubble that it pops.
int StrengthOfPopper(ItemType popper) {
  // Whatever is not a popper gets 0. A bubble priced at 50 is too dear for qipao_liuxingyinyue_01
  // with its 30, but qipao_liuxingyinyue_02 with its 100 pops it, and qipao_liuxingyinyue_03 has
  // no limit.
  switch (popper) {
    case ItemType::qipao_liuxingyinyue_01:
      return 30;
    case ItemType::qipao_liuxingyinyue_02:
      return 100;
    case ItemType::qipao_liuxingyinyue_03:
      return INT_MAX;
    default:
      return 0;
  }
}

bool IsFreeAndSeen(const MergeItemLocal& item) {
  return !item.Lock && item.Visibility == ItemVisibility::Visible;
}

}  // namespace

bool MergeController::PossibleMerge(const ItemContent& from, const ItemContent& to) const {
  if (PossibleMergeBubblePop(from, to) || PossibleMergeMixer(from, to)) return true;
  return from.ItemType() == to.ItemType() && from.PossibleMerge() && to.PossibleMerge();
}

bool MergeController::PossibleMergeBubblePop(const ItemContent& from, const ItemContent& to) const {
  return to.Bubble && IsFreeAndSeen(*to.ItemLocal) && IsFreeAndSeen(*from.ItemLocal) &&
         DataItem::GetCategory(from.ItemType()) == ItemCategory::qipao_liuxingyinyue &&
         to.Bubble->Jewel() <= StrengthOfPopper(from.ItemType());
}

bool MergeController::PossibleMergeMixer(const ItemContent& from, const ItemContent& to) const {
  return !from.ItemLocal->InsideBubble && !from.ItemLocal->Lock && to.Mixer &&
         to.Mixer->PossibleMixer(from.ItemType());
}

// PossibleMerge must have agreed before: whatever is neither a bubble nor a mixer merge is treated
// here as two equal items. Both contents are still read after items_ has removed them, so they
// have to outlive the call.
void MergeController::Merge(ItemContent& from, ItemContent& to) {
  const Coord cell = to.Cell().value();
  effects_->MergeOutEffect(from.ItemType(), from.Facade()->Object().Position(),
                           to.Facade()->Object().Position());
  items_->Remove(*from.ItemLocal);
  items_->Unhidden(cell);
  const ItemCategory chain = DataItem::GetCategory(to.ItemType());
  // Only two items of the same type earn the point, and not in the Gold or XP chain. It is given
  // while the target is still on the board, as its position is needed.
  if (from.ItemType() == to.ItemType() && chain != ItemCategory::Gold && chain != ItemCategory::XP) {
    LobbyEventController::Instance->AddCurrentEventPoint(1, 0, to.Facade()->Object().Position(),
                                                         EventPointEarnedCategory::Merge_Item);
  }

  ItemType result = to.ItemType();
  if (PossibleMergeBubblePop(from, to)) {
    items_->Remove(*to.ItemLocal);
    items_->CreateByBubble(result, cell, true);
  } else if (PossibleMergeMixer(from, to)) {
    // An ingredient that does not complete the mixer is used up all the same; the mixer stays on
    // its cell and no ItemMerge is published.
    if (!to.Mixer->TryMixer(from.ItemType()).isComplete) return;
    result = to.Mixer->MergeItemType();
    Become(result, from, to, cell);
  } else {
    result = MergeEquals(from, to, cell);
  }
  Publish(ItemMerge{from.ItemType(), to.ItemType(), result});
}

void MergeController::Become(ItemType type, ItemContent& from, ItemContent& to, Coord cell) {
  // The target leaves first because the new item takes its cell. Its saved data is still handed
  // on, together with that of the dragged item.
  items_->Remove(*to.ItemLocal);
  items_->CreateByMerge(*MergeItemLocalFactory::CreateDefault(type), cell, *from.ItemLocal, *to.ItemLocal);
}

ItemType MergeController::MergeEquals(ItemContent& from, ItemContent& to, Coord cell) {
  const ItemType next = DataItem::GetDataMergeItem(to.ItemType())->ItemType();
  Become(next, from, to, cell);
  // The bonuses are those of the merged item, not of the new one. They are placed before the
  // bubble: with one free cell left, a bonus takes it and no bubble appears.
  for (const auto& bonus : DataItem::GetData(to.ItemType())->GetAllMergeSpawnData())
    MergeSpawnItem(*bonus, cell);
  MergeSpawnBubbleItem(next, MergeItemLocalAssistant::RandomSeedMerge(*from.ItemLocal, *to.ItemLocal), cell);
  items_->TryCreateEventItems(cell, CreateType::Merge, ItemType::None, next);
  MergedLogEvent(next);
  AnalyticsController::LogEvent_MissionGame_Merged(to.ItemType(), from.ItemLocal->Lock || to.ItemLocal->Lock);
  return next;
}

void MergeController::MergeSpawnItem(const GDEItemData& gdeItemData, Coord coord) {
  MergeItemLocal& bonus = *MergeItemLocalFactory::CreateDefault(gdeItemData.ItemType());
  const auto cell = cells_->GetEmptyAnyCoord(coord);
  // Without a free cell the bonus waits in the stack, and no sound is played for it.
  if (!cell) return stack_->Push(bonus);
  items_->CreateFromCoord(bonus, *cell, coord);
  if (gdeItemData.Type == ItemCategory::XP || gdeItemData.Type == ItemCategory::shijian_jingyanzhi) {
    GameSoundController::Instance->PlaySfx(SFX::xu_jingyan_chanluan);
  }
}

void MergeController::MergeSpawnBubbleItem(ItemType type, int seedMerge, Coord coord) {
  if (userData_->Level.Get() < firstLevelWithBubbles || !_contentPossible->PossibleBubble()) return;
  const auto cell = cells_->GetEmptyAnyCoord(coord);
  // Unlike a bonus, a bubble that finds no room is not made at all.
  if (!cell || !BubbleCalculator::SpawnBubble(type, seedMerge)) return;
  ItemLocalInfo bubble = ItemLocalInfo::CreateDefault();
  bubble.Type = type;
  bubble.Bubble = true;
  // BubbleSpeedUpAd works as a chance in percent: 0 never offers the advertisement and 100 always
  // does.
  bubble.SpeedAd = DataItem::GetData(type)->BubbleSpeedUpAd >= RandomInt(1, 100);
  // Two bubbles of one item make the same offer.
  for (const auto& other : items_->ItemContents()) {
    if (other->Bubble && other->ItemType() == type) bubble.SpeedAd = other->ItemLocal->IsSpeedAd;
  }
  items_->CreateFromCoord(*MergeItemLocalFactory::Create(bubble), *cell, coord);
}

void MergeController::MergedLogEvent(ItemType newType) {
  using enum AnalyticsController::AppEventType;
  using Run = EventAppEventData;
  static constexpr std::pair<AnalyticsController::AppEventType, int Run::*> highLevels[] = {
      {merge_level_4, &Run::MergeLevel4}, {merge_level_5, &Run::MergeLevel5},
      {merge_level_6, &Run::MergeLevel6}, {merge_level_7, &Run::MergeLevel7},
      {merge_level_8, &Run::MergeLevel8}, {merge_level_9_more, &Run::MergeLevel9More}};
  const auto isBestOf = [newType](ItemCategory chain) {
    return DataItem::GetCategory(newType) == chain && DataItem::IsMaxLevel(newType);
  };
  if (isBestOf(ItemCategory::XP)) AnalyticsController::LogDBEvent(merge_max_xp);
  if (isBestOf(ItemCategory::Jewel)) AnalyticsController::LogDBEvent(merge_max_jewel);
  if (isBestOf(ItemCategory::Gold)) AnalyticsController::LogDBEvent(merge_max_gold);
  if (const int level = DataItem::GetLevel(newType); level >= 4) {
    // Level 4 gives index 0, and level 12 is cut to 9 and gives 5, the last entry. Below 4 the
    // index would be negative, hence the test above.
    const auto& [event, counter] = highLevels[std::min(level, 9) - 4];
    AnalyticsController::LogDBEvent(event);
    CountForEvent(counter);
  }
  CountForEvent(&Run::MergeCount);
  if (isBestOf(ItemCategory::XP)) CountForEvent(&Run::MainExpMaxProduced);
  if (isBestOf(ItemCategory::shijian_jingyanzhi)) CountForEvent(&Run::EventExpMaxProduced);
}

}  // namespace Vestra
