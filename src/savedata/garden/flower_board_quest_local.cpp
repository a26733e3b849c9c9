/*
 * Runs the flower orders: draws what an order asks and pays, decides when its slot is due for
 * another, and counts deliveries and ads on the board. An order stores a table id and one random
 * Rate and works its amounts out from the table row on request, so HasData() must hold before they
 * are read. CompleteQuest() starts an order's rest and adds to SendCount; SetOpenType() can later
 * clear that count and restart the board.
 */
#include "savedata/garden/flower_board_quest_local.h"

#include <cmath>

#include "core/helpers/enum_tool.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/board/board_messages.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/stream/broker.h"
#include "savedata/tables/flower_tables.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

// Rate and the drawn seed are saved, so a loaded order keeps its amounts while its row stays the
// same.
DESCRIBE(DataFlowerBoard) {
  FIELDS(Index, QuestID, IsComplete, OpenTime, NextQuestTime, isAdsCoolTime, Rate, RewardItemType);
}
DESCRIBE(DataFlowerBoardList) { FIELD(orders_).Named("Orders"); }
DESCRIBE(FlowerBoardQuestLocal) {
  FIELDS(Level, SendCount, IsNew, OpenType, CompleteTime, Opened, PlayCount, AdsSeenLatestTime, AdsSeenCount);
}

namespace {

constexpr int slotsOfGroup = 3;
constexpr int tooMany = 100;

// A row of the levels that holds a setting; zeros when it is missing.
int Setting(std::string_view key, int GDEFlowerBoardLevelData::* variable) {
  // The member pointer picks the column, so one lookup serves both Var_0 and Var_1.
  const auto row = GDEDataManager::Get<GDEFlowerBoardLevelData>(key);
  return row ? (*row).*variable : 0;
}

}  // namespace

// --- One order

DataFlowerBoard::DataFlowerBoard(int questID)
    : QuestID(questID), OpenTime(GetGameTime()), Rate(RandomFloat(0, 1)) {
  // HasData() goes first because RewardSeed() dereferences the row. Rate is already drawn by now.
  if (HasData() && RewardSeed() > 0) RewardItemType = FlowerBoardTaskDataUtils::GetRandomSeeds();
}

Ref<GDEFlowerBoardQuestData> DataFlowerBoard::GetData() const {
  return FlowerBoardTaskDataUtils::GetData(QuestID);
}

// An order of an older game may promise seeds that are no longer there. A rest that ends farther away than it
// can began while the clock was ahead.
bool DataFlowerBoard::IsOver() const {
  if (!HasData()) return true;
  // An open order does not age; it ends early just when it pays seeds and their item is gone.
  if (!IsComplete) return RewardSeed() > 0 && !DataItem::GetData(RewardItemType);
  const TimeSpan left = NextQuestTime - GetGameTime();
  // With a Cooltime of 5, one minute left means still resting, while 31 minutes left cannot be
  // real and frees the slot.
  return left <= TimeSpan() || left > TimeSpan::Minutes(Cooltime());
}

ItemType DataFlowerBoard::NeedItemType() const {
  return EnumTool::Parse<ItemType>(GetData()->NeedItem, false).value_or(ItemType::None);
}
int DataFlowerBoard::NeedItemCount() const { return GetValue(GetData()->NeedItemCount); }
int DataFlowerBoard::RewardXP() const { return GetValue(GetData()->RewardXP); }
int DataFlowerBoard::RewardCoin() const { return GetValue(GetData()->RewardCoin); }
int DataFlowerBoard::RewardSeed() const { return GetValue(GetData()->RewardSeed); }
int DataFlowerBoard::Cooltime() const { return GetValue(GetData()->Cooltime); }
int DataFlowerBoard::RefreshCost() const { return GetValue(GetData()->RefreshCost); }

int DataFlowerBoard::GetValue(const std::vector<int>& list) const {
  if (list.empty()) return 0;
  if (list.size() == 1) return list.front();
  // For [10, 20] a Rate of 0.25 gives 2.5, rounded to the even 2, so 12; 0.75 gives 7.5, so 18.
  // All amounts of an order share this Rate.
  const float share = Rate * static_cast<float>(list[1] - list[0]);
  return list[0] + static_cast<int>(std::nearbyint(share));
}

int DataFlowerBoard::Complete() {
  NextQuestTime = GetGameTime() + TimeSpan::Minutes(Cooltime());
  IsComplete = true;
  return NeedItemCount();
}

bool DataFlowerBoard::CanComplete() const {
  return ItemDataUtils::GetTotalUsableItemCount(NeedItemType()) >= NeedItemCount();
}

int DataFlowerBoard::GetQuestEventPoints() const {
  const ItemType flower = NeedItemType();
  // A running booster event sets the points and hides the item's own.
  if (const auto event = LobbyEventController::IsBoosterFlower(flower)) return event->FlowerItemPoint;
  const auto item = DataItem::GetData(flower);
  return item ? std::max(item->LobbyEventPoint, 0) : 0;
}

int DataFlowerBoard::GetQuestPeriodicalEventPoints() const {
  const auto item = DataItem::GetData(NeedItemType());
  return item ? std::max(item->PeriodicalEventPoint, 0) : 0;
}

// --- The open ones

Ptr<DataFlowerBoard> DataFlowerBoardList::operator[](int index) const {
  return Find([index](const DataFlowerBoard& order) { return order.Index == index; });
}

void DataFlowerBoardList::Set(int index, Ptr<DataFlowerBoard> value) {
  // The slot number lives in the order, not in its place in the list, so it must be set before the
  // order goes in.
  value->Index = index;
  const auto former = (*this)[index];
  if (former && former != value) {
    orders_.Set(orders_.IndexOf(former), std::move(value));
  } else if (!former) {
    Add(std::move(value));
  }
}

// --- The board

void FlowerBoardQuestLocal::SetOpenedQuest(int index, int questId, float) {
  Opened.Set(index, New<DataFlowerBoard>(questId));
}

void FlowerBoardQuestLocal::CompleteQuest(int index) {
  const auto order = Opened[index];
  if (!order) return;
  const int delivered = order->Complete();
  // Complete() has already run, so IsAdsType() is asked about a finished order.
  order->SetAdsType(FlowerBoardTaskDataUtils::IsAdsType(*order, *this));
  if (OpenType.Get() == 0) SendCount.Set(SendCount.Get() + delivered);
}

void FlowerBoardQuestLocal::SetOpenType(int value) {
  OpenType.Set(value);
  if (value == 1) return;
  // Must run before the resets below, since it reads the old Level and SendCount. An untouched
  // first level adds 0.
  PlayCount += SendCount.Get() > 0 || Level.Get() > 1;
  Level.Set(Setting("2ndLevel", &GDEFlowerBoardLevelData::Var_0));
  SendCount.Set(0);
  IsNew.Set(true);
  // Published last, so that listeners find the new level and the cleared count.
  Publish(FlowerBoardUpdate{FlowerBoardUpdate::UpdateType::NewLevel});
}

int FlowerBoardQuestLocal::GetCurrentAdsQuests() const {
  return static_cast<int>(
      std::ranges::count_if(Opened.Get(), [](const auto& order) { return order->isAdsCoolTime; }));
}

int FlowerBoardQuestLocal::GetCurrentAdsQuests(int index) const {
  const auto inGroup = std::ranges::count_if(Opened.Get(), [index](const auto& order) {
    return order->isAdsCoolTime && order->Index / slotsOfGroup == index / slotsOfGroup;
  });
  // Slots 3, 4 and 5 share group 1: with a limit of 1, an ad order in slot 4 makes slot 5 answer
  // 100. Below the limit the count covers the whole board.
  return inGroup >= Setting("MaxAds", &GDEFlowerBoardLevelData::Var_1) ? tooMany : GetCurrentAdsQuests();
}

bool FlowerBoardQuestLocal::IsAdsPeriodOver() const {
  const int hours = Setting("AdsCooltime", &GDEFlowerBoardLevelData::Var_0);
  // A default time means that no period has begun, which counts as over.
  return AdsSeenLatestTime == DateTime() || (GetGameTime() - AdsSeenLatestTime).TotalHours() >= hours;
}

bool FlowerBoardQuestLocal::CanSeeAds() const {
  return IsAdsPeriodOver() || AdsSeenCount < Setting("AdsCooltime", &GDEFlowerBoardLevelData::Var_1);
}

void FlowerBoardQuestLocal::AddAdsCount() {
  // Resets before counting, so the ad that opens a new period is its first.
  if (IsAdsPeriodOver()) ResetAdsTime();
  ++AdsSeenCount;
}

void FlowerBoardQuestLocal::ResetAdsTime() {
  AdsSeenLatestTime = GetGameTime();
  AdsSeenCount = 0;
}

}  // namespace Vestra
