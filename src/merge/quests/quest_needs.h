#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "core/results/callback.h"
#include "platform/object/math.h"
#include "platform/stream/stream.h"

namespace Vestra {

class UserData;

// One thing that a quest asks for: items of a type, or an amount of a currency.
struct QuestItem {
  Vestra::Currencies Currencies = Vestra::Currencies::None;
  ItemType Type = ItemType::None;
  int Cur = 0, Goal = 0;

  bool IsComplete() const { return Cur >= Goal; }
};

// The items that open quests ask for, each with whether one of these quests can be handed in. It is found out
// once for all items of a board.
struct QuestWishes : std::map<ItemType, bool> {
  void Add(const std::vector<QuestItem>& needs, bool areMet);
  bool AreMet(ItemType type) const;
};

// An item that has just left the board, and where it was seen.
struct TakenItem {
  ItemType type;
  platform::Vector3 position;
};

// All that a quest of any kind asks for.
class QuestNeeds {
 public:
  // Without a board each item is looked for on the one that it belongs to. A name that is neither an item nor
  // a currency raises.
  QuestNeeds(const std::vector<std::string>& names, const std::vector<int>& counts,
             std::optional<MergeBoardIdent> board);
  template <class Row>
  explicit QuestNeeds(const Row& row, std::optional<MergeBoardIdent> board = MergeBoardIdent::Main)
      : QuestNeeds(row.NeedItem, row.NeedItemCount, board) {}

  std::vector<QuestItem> Items() const;  // with what the player has of each, up to its goal
  bool AreMet() const;
  bool AsksFor(ItemType type) const;
  int EventPoints() const;

  std::vector<TakenItem> Take() const;  // those that were on the screen

 private:
  MergeBoardIdent BoardOf(ItemType type) const;

  std::vector<QuestItem> needs_;
  std::optional<MergeBoardIdent> board_;
};

// Items that the player can use; 0 on a board that he has never been on.
int CountUsableItems(MergeBoardIdent board, ItemType type);

// Takes the first ones, row by row, with their views where the board is shown. Gives how many are missing.
int TakeUsableItems(MergeBoardIdent board, ItemType type, int count, std::vector<TakenItem>* shown = nullptr);

// Whatever may change whether a quest on the main board can be handed in.
platform::SignalStream MainBoardChanges(const UserData& save);

}  // namespace Vestra
