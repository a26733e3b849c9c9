#include "merge/board/items/item_changes.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "core/widgets/bubbleup_notice.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/board/calculators.h"
#include "merge/board/item_registry.h"
#include "merge/economy/fund_controller.h"
#include "merge/shop/time_skip_reward_ad_controller.h"
#include "savedata/tables/items/data_item.h"
#include "scene/localized_text.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

// It is freed first, so that the save which follows the payment holds both.
template <class F>
static bool PayToFree(ItemType type, int price, FundController::JewelSpent reason, F free) {
  FundController& funds = *FundController::Instance;
  if (funds.EnoughJewel(price)) free();
  return funds.UseJewel(price, NameOf(type), reason, {ToText(type)});
}

// --- Locked

int ItemLock::Jewel() const { return DataItem::GetData(itemLocal_->ItemType)->UnlockJewel; }

void ItemLock::TryUnlock() {
  if (IsLeaving()) return;
  PayToFree(itemLocal_->ItemType, Jewel(), FundController::JewelSpent::Web_Unlock, [this] {
    LeaveSoon({items_, [items = Ref(*items_), type = itemLocal_->ItemType](Coord cell) {
                 items->CreateByUnlock(type, cell);
               }});
  });
}

// --- In a bubble

TimeSpan ItemBubble::Left() const { return BubbleCalculator::BubbleLeftTime(itemLocal_->CreateTime); }
int ItemBubble::Jewel() const { return BubbleCalculator::BubbleUnlockJewel(itemLocal_->ItemType); }
bool ItemBubble::SpeedAd() const { return BubbleCalculator::BubbleSpeedAd(itemLocal_->ItemType); }

void ItemBubble::HandlerProcess(float) {
  if (IsLeaving() || ads_->IsFilmRunning()) return;  // the player may be watching for this one
  if (!BubbleCalculator::BubbleTimeout(itemLocal_->CreateTime))
    return PossibleSpeedUpAd.Set(itemLocal_->IsSpeedAd && ads_->IsPossibleBubble(false));
  RemoveAndCreate(ItemType::XP_01, false);
  GameSoundController::Instance->PlaySfx(SFX::xu_qipao_xiuxi);
}

void ItemBubble::TryUnlock() {
  if (IsLeaving()) return;
  if (!PayToFree(itemLocal_->ItemType, Jewel(), FundController::JewelSpent::Object_Bubble_Unlock,
                 [this] { SpeedUp(); })) {
    BubbleupNoticeView::Toast(AppUtils::I2Format("GuildCreateErrorJewel"));
    return;
  }
  GameSoundController::Instance->PlaySfx(SFX::xu_qipao_baoshi_xiaochu);
}

void ItemBubble::TrySpeedUpAd() {
  ads_->TrySpeedUpAd({this, [this] { SpeedUp(); }}, itemLocal_->ItemType, true);
}

void ItemBubble::RemoveAndCreate(ItemType type, bool isUnlock) {
  LeaveSoon({items_, [items = Ref(*items_), type, isUnlock](Coord cell) {
               items->CreateByBubble(type, cell, isUnlock);
               if (CalcItem::GetGold(type) == 0) return;
               AnalyticsController::LogEvent_Currency_CoinGenerated(
                   DataItem::GetData(type)->ItemTap->Gold, AnalyticsController::CoinGenerated::Bubble);
             }});
}

// --- Growing

bool ItemTimerChange::IsInstantiate(const GDEItemData& data) {
  return data.TimerChange > 0 && !data.TimerChangeTarget.empty();
}

int ItemTimerChange::ChangeTimeSecond(ItemType type) {
  const auto row = DataItem::GetData(type);
  return row ? row->TimerChange : 0;
}

ItemType ItemTimerChange::NextItem(ItemType type, float seconds) {
  Ref<GDEItemData> row = DataItem::GetData(type);
  for (double left = seconds; IsInstantiate(*row) && left >= row->TimerChange;
       row = DataItem::GetDataByName(row->TimerChangeTarget)) {
    left -= row->TimerChange;
  }
  return row->ItemType();
}

void ItemTimerChange::HandlerProcess(float deltaTime) {
  if (ProcessAble() && !IsLeaving()) saved_->CumulativeTime += deltaTime;
}

void ItemTimerChange::HandlerLateProcess() {
  Progress.Set(Clamp01(saved_->CumulativeTime / ChangeTimeSecond(itemLocal_->ItemType)));
  if (Progress.Get() < 1 || !Cell()) return;
  LeaveSoon({items_, [items = Ref(*items_), next = NextItem(itemLocal_->ItemType, saved_->CumulativeTime)](
                         Coord cell) { items->CreateByTimerChange(next, cell); }});
}

// --- Of an event

// One in the bag takes no steps, and so changes when it comes out.
void ItemEndEventReplace::HandlerProcess(float) {
  if (LobbyEventController::CanEarnEventPoint(event_)) return;
  LeaveSoon({items_,
             [items = Ref(*items_), coins = MissionGameEventManager::GetExpireReplace(itemLocal_->ItemType)](
                 Coord cell) { items->CreateReplace(coins, cell); }});
}

// --- A mixer

ItemMixer::ItemMixer(GDEItemMixerData& row) : row_(row) {
  if (!itemLocal_->Mixer) DrawNeeds();
}

void ItemMixer::DrawNeeds() {
  auto kinds = DataItem::Parser(row_->NeedItem, row_->NeedCount);
  for (int i = static_cast<int>(kinds.size()) - 1; i > 0; --i)
    std::swap(kinds[i], kinds[RandomInt(0, i + 1)]);
  kinds.resize(std::min<std::size_t>(kinds.size(), RandomInt(1, MaxCount + 1)));
  std::ranges::sort(kinds);
  itemLocal_->Mixer = New<MixerLocal>();
  for (const auto& [type, most] : kinds) itemLocal_->Mixer->NeedItem.Set(type, RandomInt(1, most + 1));
}

std::vector<ItemMixer::Ingredient> ItemMixer::GetInfo() const {
  std::vector<Ingredient> ingredients;
  for (const auto& [type, asked] : itemLocal_->Mixer->NeedItem) {
    const int* const given = itemLocal_->Mixer->MixerItem.Find(type);
    ingredients.push_back({type, given ? *given : 0, asked});
  }
  return ingredients;
}

ItemType ItemMixer::MergeItemType() const { return DataItem::GetItemType(row_->Merge); }

bool ItemMixer::PossibleMixer(ItemType itemType) const {
  return std::ranges::any_of(
      GetInfo(), [itemType](const Ingredient& one) { return one.type == itemType && one.given < one.asked; });
}

ItemMixer::Result ItemMixer::TryMixer(ItemType type) {
  if (!PossibleMixer(type)) return {};
  const int* const given = itemLocal_->Mixer->MixerItem.Find(type);
  itemLocal_->Mixer->MixerItem.Set(type, given ? *given + 1 : 1);
  return {true, std::ranges::all_of(GetInfo(), [](const Ingredient& one) { return one.given >= one.asked; })};
}

}  // namespace Vestra
