/*
 * Chooses and plays one move at a time on the merge board. PlaysBoard goes through the possible
 * moves in order of urgency and stops at the first that finds something to do, so each move sees
 * the board as the last one left it. The moves read items, orders and energy from the game but act
 * through touches and pulls on the screen. StepsTo links the two sides: it tells how far an item
 * is from what an order needs.
 */
#include <algorithm>
#include <climits>
#include <set>

#include "journeys/kit/board.h"
#include "journeys/kit/newcomer.h"
#include "journeys/kit/reach.h"
#include "merge/board/board_cells.h"
#include "merge/board/item_registry.h"
#include "merge/board/items/item_activation.h"
#include "merge/board/items/item_chest.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board/merge_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/text/texts.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/quest_tables.h"

namespace Journeys {

using namespace platform;
using namespace Vestra;

namespace {

int FreeCells() { return TheBoard().SlotManager->GetEmptyCount(); }

Vector2 Middle(Coord cell) { return *At(cell).Pixel(); }
bool IsUsable(const ItemContent& item) { return !item.ItemLocal->Lock && !item.Bubble; }

// How many steps lead from an item to those of a chain: what it yields, and what becomes of that. None: no
// way.
std::optional<int> SearchSteps(ItemCategory goal, const GDEItemData& from) {
  // Names already seen are never queued again, which ends the search even where chains lead back
  // into themselves.
  std::set<std::string> known{from.Name};
  std::vector<std::string> reached{from.Name};
  for (int steps = 0; !reached.empty(); ++steps) {
    std::vector<std::string> next;
    const auto add = [&](const std::vector<std::string>& names) {
      for (const std::string& name : names) {
        if (!name.empty() && known.insert(name).second) next.push_back(name);
      }
    };
    for (const std::string& name : reached) {
      Ref<GDEItemData> row;
      if (!DataItem::GetDataByName(name, row)) continue;
      // The search goes level by level, so the first hit is the shortest way. The start itself
      // doesn't count: if a nest yields a chest and the chest a coin, the coin's category is 2
      // steps from the nest.
      if (steps > 0 && row->Type == goal) return steps;
      for (const auto& product : {row->ReachingProduct, row->SelfReachingProduct}) {
        if (product) add(product->Items);
      }
      if (row->DisposableProduct) add(row->DisposableProduct->Items);
      if (row->Chest) add(row->Chest->Items);
      for (const auto& bonus : row->GetAllMergeSpawnData()) add({bonus->Name});
      // Merging and ageing are followed from the products on, not from the start, as the question
      // is what the item gives and not what it turns into.
      if (steps > 0) add({row->Merge, row->TimerChangeTarget});
    }
    reached = std::move(next);
  }
  return std::nullopt;
}
std::optional<int> StepsTo(ItemCategory goal, ItemType from) {
  static std::map<std::pair<ItemCategory, ItemType>, std::optional<int>> known;
  // The answer is kept for as long as the program runs, "no way" included; isNew tells an
  // unsearched pair from one that has no way. This relies on item data that stays the same.
  const auto [entry, isNew] = known.try_emplace({goal, from});
  if (isNew) entry->second = SearchSteps(goal, *DataItem::GetData(from));
  return entry->second;
}

}  // namespace

bool Newcomer::HasOrders() const { return !QuestController::GetQuestNeedList().empty(); }

bool Newcomer::PlaysBoard() {
  // The order is the priority. Selling comes last, so he parts with items only when no other move
  // was found.
  return HandsIn() || ReadsHint() || TakesGifts() || Merges() || OpensChests() || Unstacks() ||
         ClearsNests() || Produces() || SkipsTime() || MakesRoom();
}

// What the guide says goes when he does it.
bool Newcomer::ReadsHint() {
  const Named understood{"Box/OK"};
  if (!IsWithinReach(understood)) return false;
  // The button is touched only when there is no hand to follow; otherwise doing what the hand
  // shows is the answer.
  if (!FollowsHand()) TouchesOn(understood);
  return true;
}

// What the city has asked for goes by its list of quests, wherever it stands there.
void Newcomer::HandsInToCity() {
  const Named list{"QuestsWindow(Clone)/Close"};
  for (int second = 0; second < 5 && !IsWithinReach(list); ++second) Waits(1);
  constexpr Vector2 low{270, 250}, high{270, 500};
  // Fifteen pulls bound the search, and it also ends when the list closes.
  for (int pulls = 0; pulls < 15 && IsWithinReach(list) && !IsWithinReach("Hand in"); ++pulls)
    Pulls(low, high);
  TouchesOn("Hand in");
}

bool Newcomer::HandsIn() {
  if (IsWithinReach("Deliver")) {
    TouchesOn("Deliver");
    return true;
  }
  if (IsWithinReach("Show")) {
    TouchesOn("Show");
    HandsInToCity();
    return true;
  }
  // One that only waits for a level stands in the list.
  const auto& open = TheOrders().GetOpenedIds().Get();
  // Only a finished main quest with a level of its own is worth opening the list for. Without one
  // the method returns false, so that PlaysBoard goes on to other moves.
  if (std::ranges::none_of(open, [](int id) {
        const auto row = QuestData::GetData(id);
        return row && row->Type == "Main" && row->NeedLevel > 0 && TheOrders().IsQuestComplete(id);
      }))
    return false;
  // Each touch brings up the next button: the list, the way to the locked order, then its
  // delivery. The second between them gives the window time.
  for (const Target& way : {Target("Orders"), Target(Named("Locked/Go")), Target(Named("Content/Deliver"))}) {
    Taps(way);
    Waits(1);
  }
  return true;
}

std::vector<Ref<ItemContent>> Newcomer::Items() const {
  std::vector<Ref<ItemContent>> items;
  for (const auto& item : TheBoard().ItemContentManager->ItemContents()) {
    // Items without a cell are left out, so callers may dereference Cell() unasked. Locked items
    // and bubbles do stay in; IsUsable sorts those out where it matters.
    if (item->Cell() && item->ItemLocal->Visibility == ItemVisibility::Visible && item->IsUnlockArea())
      items.push_back(item);
  }
  return items;
}

// Coins, diamonds, experience; energy and time when he can use them.
bool Newcomer::TakesGifts() {
  constexpr int enough = 20;
  for (const auto& item : Items()) {
    const auto& gift = DataItem::GetData(item->ItemType())->ItemTap;
    // Gifts that skip time are left to SkipsTime, and a booster already running needs no more
    // taps.
    if (!IsUsable(*item) || !gift || gift->TimeSkip > 0 || (item->Booster && item->Booster->IsActive()))
      continue;
    // Energy waits on the board while he has more than 20 and more than 3 cells are free. With 3
    // or fewer he takes it anyway, to win the cell.
    if (gift->Energy > 0 && TheSave().GetEnergy() > enough && FreeCells() > 3) continue;
    const Coord cell = *item->Cell();
    const ItemType type = item->ItemType();
    const bool stays = gift->TimeBooster > 0;
    // Cell and type were copied because the item may be gone after a tap. A change of type at the
    // cell ends the taps early. A time booster stays where it is, so the type can't stop them and
    // two taps are the limit.
    for (int taps = 0; taps < (stays ? 2 : 3) && TypeAt(cell) == type; ++taps) Touches(Middle(cell));
    return true;
  }
  return false;
}

bool Newcomer::Merges() {
  const auto needs = QuestController::GetQuestNeedList();
  const auto items = Items();
  for (const auto& to : items) {
    // The target may be locked, while the item he pulls must be usable.
    if (!to->PossibleMerge()) continue;
    for (const auto& from : items) {
      if (from == to || !IsUsable(*from) || !TheBoard().MergeController->PossibleMerge(*from, *to)) continue;
      const auto need = needs.find(from->ItemType());
      const int spare =
          QuestController::GetItemCount(from->ItemType()) - (need == needs.end() ? 0 : need->second);
      // A free pair uses up two of his items, a locked target only one. If he has 3 and the orders
      // need 2, the spare one may go into a locked item, but two free ones stay apart.
      if (spare < (to->ItemLocal->Lock ? 1 : 2)) continue;
      Pulls(Middle(*from->Cell()), Middle(*to->Cell()));
      return true;
    }
  }
  return false;
}

bool Newcomer::OpensChests() {
  const auto items = Items();
  // He starts no second chest while one is opening, though chests that are ready can still be
  // tapped.
  const bool isAnyOpening = std::ranges::any_of(items, [](const auto& item) {
    const auto chest = item->template TryResolve<ItemChest>();
    return chest && chest->ChestState().Get() == ChestState::Opening;
  });
  for (const auto& item : items) {
    const auto chest = item->TryResolve<ItemChest>();
    if (!chest || !IsUsable(*item)) continue;
    const Coord cell = *item->Cell();
    if (chest->PossibleTap.Get()) {
      // What comes out needs a cell, so with a full board the chest stays shut.
      if (FreeCells() == 0) continue;
      Touches(Middle(cell));
      return true;
    }
    if (chest->ChestState().Get() != ChestState::NotOpen || isAnyOpening) continue;
    Touches(Middle(cell));
    if (!IsWithinReach(Named("Buttons/Open"))) continue;
    Taps(Named("Buttons/Open"));
    return true;
  }
  return false;
}

bool Newcomer::Unstacks() {
  const Named stack{"Stack/StackButton"};
  if (FreeCells() < 3 || !IsWithinReach(stack)) return false;
  TouchesOn(stack);
  return true;
}

// What hatches lies down beside its nest, and waits while there is no room.
bool Newcomer::ClearsNests() {
  const auto& slots = *TheBoard().SlotManager;
  const auto isFree = [&](Coord cell) { return slots.IsEmpty(cell); };
  const auto needs = QuestController::GetQuestNeedCountList();
  const auto items = Items();
  for (const auto& nest : items) {
    const Coord cell = *nest->Cell();
    const bool isNeeded = std::ranges::any_of(needs, [&](const auto& need) {
      return StepsTo(DataItem::GetCategory(need.first), nest->ItemType()).has_value();
    });
    // Only a nest that yields by itself, leads to something needed and has no free cell right
    // beside it calls for help.
    if (!isNeeded || !IsUsable(*nest) || !DataItem::GetData(nest->ItemType())->SelfReachingProduct ||
        std::ranges::any_of(cell.GetNear1x1(), isFree))
      continue;
    const auto besides = std::ranges::find_if(items, [&](const auto& item) {
      // A squared distance of 2 takes in the diagonal neighbours (1 + 1); an item two cells away
      // in a row has 4 and doesn't count.
      return item != nest && IsUsable(*item) && Coord::SqrMagnitude(*item->Cell(), cell) <= 2;
    });
    const auto room = std::ranges::find_if(cell.GetNearAll(), isFree);
    if (besides == items.end() || room == cell.GetNearAll().end()) continue;
    Pulls(Middle(*(*besides)->Cell()), Middle(*room));
    return true;
  }
  return false;
}

bool Newcomer::Produces() {
  if (FreeCells() == 0) return false;
  Ref<ItemContent> best;
  int least = INT_MAX;
  for (const auto& item : Items()) {
    const auto tap = item->TryResolve<IItemTap>();
    if (!IsUsable(*item) || !tap || !tap->PossibleTap.Get()) continue;
    if (tap->CostsEnergy() && TheSave().GetEnergy() == 0) continue;
    for (const auto& [type, count] : QuestController::GetQuestNeedCountList()) {
      if (count <= 0) continue;
      const auto steps = StepsTo(DataItem::GetCategory(type), item->ItemType());
      // The fewest steps to any unmet need win: a source at 1 step beats one at 3, and among
      // equals the first found stays. Items that lead to nothing needed are never tapped.
      if (steps && *steps < least) least = *steps, best = item;
    }
  }
  if (!best) return false;
  Touches(Middle(*best->Cell()));
  return true;
}

// While everything useful rests.
bool Newcomer::SkipsTime() {
  // Without energy he keeps the skip, since Produces would pass over the sources that cost energy
  // anyway.
  if (TheSave().GetEnergy() == 0) return false;
  for (const auto& item : Items()) {
    const auto& gift = DataItem::GetData(item->ItemType())->ItemTap;
    if (!IsUsable(*item) || !gift || gift->TimeSkip == 0) continue;
    const Coord cell = *item->Cell();
    const ItemType type = item->ItemType();
    for (int taps = 0; taps < 3 && TypeAt(cell) == type; ++taps) Touches(Middle(cell));
    return true;
  }
  return false;
}

// Sells what no order asks for and nothing comes out of. Nests and chests need free cells round them.
bool Newcomer::MakesRoom() {
  constexpr int comfortable = 10;
  if (FreeCells() > comfortable) return false;
  // What belongs to a needed chain may be sold only when at most one cell is free.
  const bool isFull = FreeCells() <= 1;
  std::set<ItemCategory> needed;
  for (const auto& [type, count] : QuestController::GetQuestNeedList())
    needed.insert(DataItem::GetCategory(type));
  Ref<ItemContent> worst;
  const auto price = [&](const ItemContent& item) {
    // The thousand puts needed chains behind the others, so even then an item of another chain
    // goes first as long as its points are lower.
    return DataItem::GetItemLevelTextPoint(item.ItemType()) +
           (needed.contains(DataItem::GetCategory(item.ItemType())) ? 1000 : 0);
  };
  for (const auto& item : Items()) {
    const auto row = DataItem::GetData(item->ItemType());
    if (!IsUsable(*item) || row->SaleGold < 0 || row->ReachingProduct || row->Chest || row->ItemTap) continue;
    if (!isFull && needed.contains(DataItem::GetCategory(item->ItemType()))) continue;
    if (!worst || price(*item) < price(*worst)) worst = item;
  }
  if (!worst) return false;
  Touches(Middle(*worst->Cell()));
  // Which buttons appear depends on the item. TouchesOn merely returns false for one out of reach,
  // so trying all three in turn covers each case.
  for (const Target& way : {Target("Sell"), Target(Named("Buttons/Dump")), Target(Named("Panel/Yes"))}) {
    TouchesOn(way);
  }
  return true;
}

std::string Newcomer::DescribeBoard() const {
  std::string all = Format("\n  open orders {}, energy {}, needs",
                           Joined(TheOrders().GetOpenedIds().Get(), " "), TheSave().GetEnergy());
  for (const auto& [type, count] : QuestController::GetQuestNeedCountList())
    all += Format(" {} {}", count, DataItem::GetName(type));
  all += "\n  board";
  // An exclamation mark stands behind items that are locked or in a bubble.
  for (const auto& item : Items())
    all += Format(" {}{}", DataItem::GetName(item->ItemType()), IsUsable(*item) ? "" : "!");
  return all;
}

}  // namespace Journeys
