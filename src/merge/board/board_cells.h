#pragma once

#include <optional>

#include "merge/board/coord.h"
#include "platform/container/need.h"

namespace Vestra {

class MergeBoardLocal;
class MergeItemLocal;

// The saved grid of a board. It alone knows where an item lies.
class MergeBoardItems final : public platform::Counted {
 public:
  int COL() const;
  int ROW() const;
  platform::Ref<MergeItemLocal> Get(Coord coord) const;  // none beyond the last row or column
  std::optional<Coord> GetCoord(const MergeItemLocal& item) const;
  int GetIndex(const MergeItemLocal& item) const;  // grows row by row; -1 off the board
  void SetItem(MergeItemLocal& item, Coord coord);
  bool Remove(const MergeItemLocal& item);

 private:
  platform::Need<MergeBoardLocal> board_;
};

// How many rows the player may use.
class MergeBoardAreaLockController final : public platform::Counted {
 public:
  int GetPossibleRow() const { return _possibleRow; }
  void SetRow(int row) { _possibleRow = row; }
  bool IsUnlock(int row) const { return row < _possibleRow; }
  bool IsUnlock(Coord coord) const { return IsUnlock(coord.y); }

 private:
  int _possibleRow = Define::BoardRow;
};

// Finds free cells. Those around a center never give the center itself.
class MergeBoardSlotController final : public platform::Counted {
 public:
  bool IsEmpty(Coord coord) const;
  int GetEmptyCount() const { return static_cast<int>(FreeCells().size()); }
  std::optional<Coord> GetEmptyAny() const { return FirstFree(FreeCells()); }
  std::optional<Coord> GetEmptyAnyRandom() const;
  std::optional<Coord> GetEmptyNearestFromStack() const;
  std::optional<Coord> GetEmptyCoord(Coord center, AreaType type) const {
    return FirstFree(center.GetNear(type));
  }
  std::optional<Coord> GetEmptyAnyCoord(Coord center) const { return FirstFree(center.GetNearAll()); }
  std::optional<Coord> GetEmptyAnyCoordExcept(Coord center, Coord except) const {
    return FirstFree(center.GetNearAll(), except);
  }

 private:
  std::vector<Coord> FreeCells() const;  // row by row
  std::optional<Coord> FirstFree(Coord::Cells cells, Coord except = Coord::Invalid) const;

  platform::Need<MergeBoardItems> items_;
  platform::Need<MergeBoardAreaLockController> rows_;
};

}  // namespace Vestra
