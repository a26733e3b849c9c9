/*
 * Turns rewards into changes of the player's data. The overloads for a count, a list of names or a
 * RewardData row lead to the one for a single item or to the one for a currency; a single item is
 * either converted to its value in coins, experience, jewels, energy or event points, or put on
 * the stack of a board. AdditionalItemRewardController uses this to pay items added to finished
 * orders, and keeps the id of the last paid row in the user data as a mark below which nothing is
 * due.
 */
#include "merge/economy/reward_controller.h"

#include "lobby/events/lobby_event_controller.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/calculators.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/widgets/item_widgets.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/level_controller.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/reward_data.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

// The category decides what happens, and an item worth a value never reaches a board. Of the
// options, doubleAD matters only for coins, earnedBy only for jewels, and the two about boards and
// stacks only for items that are stacked.
void RewardController::GetReward(ItemType reward, const RewardOptions& options) {
  switch (DataItem::GetCategory(reward)) {
    case ItemCategory::Gold:
      // An item worth 0 makes no call at all, here and for experience, jewels and energy.
      if (const int coins = CalcItem::GetGold(reward) * (options.doubleAD ? Define::ADRewardMul : 1)) {
        _fundManager->AddGold(coins, FundController::CoinEarnedBy::Object_Level_Reward);
      }
      return;
    case ItemCategory::XP:
      if (const int exp = CalcItem::GetExp(reward)) _levelManager->AddExp(exp);
      return;
    case ItemCategory::Jewel:
      if (const int jewels = CalcItem::GetJewel(reward)) AddJewels(jewels, options.earnedBy);
      return;
    case ItemCategory::huoli:
      if (const int energy = CalcItem::GetEnergy(reward)) _energyManager->AddEnergy(energy);
      return;
    case ItemCategory::wanshengjie_jingyanzhi:
    case ItemCategory::dongtian_21_jingyanzhi:
    case ItemCategory::chuntian_22_jingyanzhi:
      return LobbyEventController::Instance->AddCurrentEventPoint(CalcItem::GetLobbyEventExp(reward), 0, {},
                                                                  EventPointEarnedCategory::ETC);
    case ItemCategory::zhiwu_zhongzi_hezi:
    case ItemCategory::zhiwu_xiyoude_zhongzi_hezi:
      // These two categories ignore isCurrentBoardItemForce and go to the board of their own type,
      // even if another one is shown.
      return Stack(reward, false, options.toLastStack);
    default:
      return Stack(reward, options.isCurrentBoardItemForce, options.toLastStack);
  }
}

// Gives the items one by one with default options, so a count of 3 for a stacked item makes three
// entries. Zero or less gives nothing.
void RewardController::GetReward(ItemType type, int count) {
  for (int i = 0; i < count; ++i) GetReward(type);
}

void RewardController::GetReward(Currencies type, int count, EarnedBy earnedBy) {
  const bool ofQuest = earnedBy == EarnedBy::SeasonPassQuestReward;
  // The source is passed on only for the two season pass cases, with "QuestReward" or "StepReward"
  // as detail.
  if (!ofQuest && earnedBy != EarnedBy::SeasonPassStepReward) return _fundManager->AddCurrency(type, count);
  _fundManager->AddCurrency(type, count, FundController::JewelEarnedBy::SeasonPass,
                            {std::string(ofQuest ? "QuestReward" : "StepReward")});
}

void RewardController::GetReward(const RewardData& reward, EarnedBy earnedBy) {
  switch (reward.RewardType) {
    case RewardType::Currency:
      return GetReward(reward.Currency, reward.Count, earnedBy);
    case RewardType::MissionGameItem:
      return GetReward(reward.Item, reward.Count);
    case RewardType::LobbyItem:
      return LobbyObjectController::Instance->AddLobbyObject(reward.LobbyItem);
    case RewardType::huoli_wuqiong:
      // Count is a length of time here, not a number of items.
      return _energyManager->Addhuoli_wuqiongTime(reward.Count);
  }
  // The switch has no default, so a type outside its four cases ends here.
  Raise("there is no kind of reward {}", static_cast<int>(reward.RewardType));
}

// A name given twice is paid twice.
void RewardController::GetRewards(const std::vector<std::string>& itemNames) {
  for (const std::string& name : itemNames) {
    if (const auto item = DataItem::GetDataByName(name)) GetReward(item->ItemType());
  }
}

Ref<MergeBoardLocal> RewardController::EventBoard() const {
  const std::string& event = _userData->EventDataLocal->EventKey.Get();
  const auto* board = _userData->DictBoardLocals.Find(LocalEventController::GetBoardIdent(event));
  // Null if no event is present or its board has no saved data, so the caller must test it. The
  // search above also runs for an empty key, but its result is dropped here.
  return event.empty() || !board ? nullptr : Ref(**board);
}

void RewardController::AddJewels(int count, EarnedBy earnedBy) {
  using enum AnalyticsController::JewelEarnedBy;
  if (earnedBy == EarnedBy::FriendPresent)
    return _fundManager->AddJewel(count, Friend, {std::string("Present")});
  _fundManager->AddJewel(count, earnedBy == EarnedBy::QuestReward ? Quest : ETC);
}

void RewardController::Stack(ItemType type, bool onCurrentBoard, bool toLastStack) {
  const MergeBoardIdent shown = MergeBoardController::Current();
  // With no board shown there is nothing to force the item onto, so it falls back to the board of
  // its type.
  const bool goesToShown = onCurrentBoard && shown != MergeBoardIdent::None;
  MergeBoardLocal& board =
      MergeBoardController::Instance->GetBoard(goesToShown ? shown : ItemDataUtils::GetBoard(type));
  const Ptr<MergeItemLocal> item = MergeItemLocalFactory::CreateDefault(type);
  if (toLastStack) {
    board.InsertStackLast(item);
  } else {
    board.InsertStack(item);
  }
  // The history gets the item whichever end of the stack it went to.
  _userData->RewardHistory->AddItemQueueHistory(type);
}

void AdditionalItemRewardController::Initialize() {
  InNextFrame(this, [this] { Check(); });
}

// Only the latest one that is due: its reward passes over the others.
void AdditionalItemRewardController::Check() {
  // The loop stops at the first hit, so it relies on the rows coming with the newest first. With
  // rows 6, 5, 4, a mark of 3 and the orders of 5 and 4 completed, it shows 5; once that is paid
  // the mark is 5 and row 4 is no longer due.
  for (const auto& row : AdditionalItemRewardData::GetReverseAllItems()) {
    const bool isDue = row->Id > _userData->AdditionalItemReward &&
                       _userData->Quest->Completed.Contains(row->ConditionQuestId);
    if (isDue) return ShowView(row->Id);
  }
}

void AdditionalItemRewardController::ShowView(int id) {
  // Showing does not move the mark. If there is no popup, or it is left without a call to Reward,
  // the row is still due at the next check.
  if (const auto popup = UIViewController::GetView<AdditionalItemRewardPopup>("AdditionalItemReward"))
    popup->ShowReward(id);
}

void AdditionalItemRewardController::CompleteQuestId(int qid) {
  const auto row = AdditionalItemRewardData::GetDataByQuestId(qid);
  // The mark only rises here: finishing an order whose row has a lower id changes nothing.
  if (row && row->Id > _userData->AdditionalItemReward) SetAdditionalItemReward(row->Id);
}

void AdditionalItemRewardController::Reward(int id) {
  // An unknown id pays nothing and must not become the mark, since that could hide rows that are
  // still due.
  if (!AdditionalItemRewardData::GetData(id)) return;
  for (const ItemType type : AdditionalItemRewardData::GetReward(id)) _rewardManager->GetReward(type);
  SetAdditionalItemReward(id);
}

void AdditionalItemRewardController::SetAdditionalItemReward(int id) { _userData->AdditionalItemReward = id; }

}  // namespace Vestra
