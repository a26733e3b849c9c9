/*
 * Works out what a quest demands and settles it against the save. The constructor turns the names
 * and counts of a row into needs; Items fills in what the player holds, AreMet judges that result,
 * and Take spends currency and removes board items. Holdings are read afresh from the shop and the
 * saved boards at each call, so nothing here goes stale. Take does not test AreMet itself, and it
 * drops the number of missing items that TakeUsableItems returns.
 */
#include "merge/quests/quest_needs.h"

#include <algorithm>

#include "merge/board/board_messages.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/economy/invalidate.h"
#include "merge/shop/shop_controller.h"
#include "platform/stream/broker.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/items/item_data_utils.h"

namespace Vestra {

using namespace platform;

// One quest that can be handed in is enough: a type added first with false and then with true
// stays true, whatever the order of the calls. Currency needs all land under ItemType::None.
void QuestWishes::Add(const std::vector<QuestItem>& needs, bool areMet) {
  for (const QuestItem& need : needs) {
    bool& isMet = (*this)[need.Type];
    isMet = isMet || areMet;
  }
}

bool QuestWishes::AreMet(ItemType type) const {
  const auto wish = find(type);
  return wish != end() && wish->second;
}

QuestNeeds::QuestNeeds(const std::vector<std::string>& names, const std::vector<int>& counts,
                       std::optional<MergeBoardIdent> board)
    : board_(board) {
  // An item name wins over a currency name. A need that ends up as a currency keeps
  // ItemType::None, and the other methods tell the two kinds apart by that. Too few counts make
  // at() throw, while surplus counts are ignored.
  for (std::size_t i = 0; i < names.size(); ++i) {
    QuestItem& need = needs_.emplace_back(QuestItem{.Goal = counts.at(i)});
    if (Ref<GDEItemData> item; DataItem::GetDataByName(names[i], item)) {
      need.Type = item->ItemType();
    } else if (!FromName(names[i], need.Currencies)) {
      Raise("The value of {} is incorrect, it is neither an item nor a currency", names[i]);
    }
  }
}

MergeBoardIdent QuestNeeds::BoardOf(ItemType type) const {
  return board_ ? *board_ : ItemDataUtils::GetBoard(type);
}

std::vector<QuestItem> QuestNeeds::Items() const {
  std::vector<QuestItem> items = needs_;
  for (QuestItem& need : items) {
    const int held = need.Type == ItemType::None
                         ? ShopController::Instance->GetCurrentCurrency(need.Currencies)
                         : CountUsableItems(BoardOf(need.Type), need.Type);
    // Capped for display: 7 held for a goal of 5 gives 5, which still passes IsComplete.
    need.Cur = std::min(held, need.Goal);
  }
  return items;
}

// A quest without needs counts as met, since all_of holds for an empty list.
bool QuestNeeds::AreMet() const { return std::ranges::all_of(Items(), &QuestItem::IsComplete); }

bool QuestNeeds::AsksFor(ItemType type) const {
  return std::ranges::count(needs_, type, &QuestItem::Type) > 0;
}

// Coins and diamonds are no work of the board: only those of its event count.
static int PointsOfOne(const QuestItem& need) {
  // The goal is multiplied by this, so 30 event coins give 30 points, while an amount of another
  // currency gives 0.
  if (need.Type == ItemType::None) return need.Currencies == Currencies::EventCoin ? 1 : 0;
  return std::max(0, DataItem::GetData(need.Type)->LobbyEventPoint);
}

int QuestNeeds::EventPoints() const {
  int points = 0;
  for (const QuestItem& need : needs_) points += need.Goal * PointsOfOne(need);
  return points;
}

std::vector<TakenItem> QuestNeeds::Take() const {
  std::vector<TakenItem> taken;
  for (const QuestItem& need : needs_) {
    if (need.Type == ItemType::None) {
      ShopController::Instance->ConsumeCurrency(need.Currencies, need.Goal);
    } else {
      TakeUsableItems(BoardOf(need.Type), need.Type, need.Goal, &taken);
    }
  }
  return taken;
}

// Null when the save has no entry for the board; TakeUsableItems then reports the full count as
// missing.
static Ref<MergeBoardLocal> SavedBoard(MergeBoardIdent ident) {
  const auto* board = TheSave().DictBoardLocals.Find(ident);
  return board ? Ref<MergeBoardLocal>(**board) : nullptr;
}

int CountUsableItems(MergeBoardIdent board, ItemType type) {
  return MergeBoardLocalExtensions::GetNormalItemCount(SavedBoard(board), type);
}

int TakeUsableItems(MergeBoardIdent ident, ItemType type, int count, std::vector<TakenItem>* shown) {
  const Ref<MergeBoardLocal> board = SavedBoard(ident);
  if (!board || board->BoardItems.empty() || type == ItemType::None) return count;
  const bool isLive = MergeBoardController::Current() == ident;
  int missing = count;
  // Cells are stored column by column, so the row is the outer loop to take items row by row. The
  // first column sets the number of rows for all of them.
  for (std::size_t row = 0; row < board->BoardItems[0].size(); ++row) {
    for (auto& column : board->BoardItems) {
      Ptr<MergeItemLocal>& cell = column[row];
      if (missing <= 0 || !MergeItemLocalAssistant::IsNormal(cell, type)) continue;
      --missing;
      // A board that is not the current one is changed in the save alone, so nothing is added to
      // the shown list.
      if (!isLive) {
        cell = nullptr;
        continue;
      }
      MergeItemContentController& items = *TheBoard().ItemContentManager;
      // The position has to be read before Remove takes the item off the board.
      if (shown) shown->push_back({type, items.Get(*cell)->Facade()->Object().Position()});
      items.Remove(*cell);
    }
  }
  // One message covers the whole call, and none is sent when nothing was taken.
  if (missing < count) Publish(ItemRemove{});
  return missing;
}

// Merges signals without values: a subscriber learns that something changed and has to ask
// QuestNeeds again. Of the Invalidate messages, those for gold and jewels pass.
SignalStream MainBoardChanges(const UserData& save) {
  const auto isMoney = [](const Invalidate& change) {
    return change.targetType == Invalidate::TargetType::Gold ||
           change.targetType == Invalidate::TargetType::Jewel;
  };
  return Merge(Receive<ItemSpawn>().Signal(), Receive<ItemRemove>().Signal(), Receive<ItemMove>().Signal(),
               Receive<ItemStored>().Signal(), Receive<QuestArrowSpawned>().Signal(),
               Receive<Invalidate>().Filter(isMoney).Signal(), save.Level.Values().Signal(),
               save.EventDataLocal->EventKey.Values().Signal(), save.EventDataLocal->Level.Values().Signal(),
               save.EventCoin.Values().Signal());
}

}  // namespace Vestra
