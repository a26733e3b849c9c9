#pragma once

#include <optional>
#include <vector>

#include "city/map/grid/cell_array.h"

namespace Ostrel {

using CellList = std::vector<Vestra::Vector2i>;

inline CellList CellsOf(const Vestra::IntRect& rect) {
  CellList cells;
  ForEachCell(rect, [&](Vestra::Vector2i cell) { cells.push_back(cell); });
  return cells;
}

constexpr Vestra::IntRect SquareAround(Vestra::Vector2i cell, int radius) {
  return {cell.x - radius, cell.y - radius, cell.x + radius, cell.y + radius};
}

enum class CellEntry { Refused, Entered, Goal };

// Spreads in waves from the cells of the border, within a square array, and gives the first goal. `enter` is
// asked with a cell and the one before it, and must refuse those that it has entered already.
template <class Enter>
std::optional<Vestra::Vector2i> SpreadFrom(CellList border, int side, Enter enter) {
  static constexpr Vestra::Vector2i steps[] = {{0, -1}, {-1, 0}, {0, 1}, {1, 0}};
  for (std::size_t i = 0; i < border.size(); ++i) {
    const Vestra::Vector2i from = border[i];
    for (const Vestra::Vector2i step : steps) {
      const Vestra::Vector2i cell = from + step;
      if (cell.x < 0 || cell.y < 0 || cell.x >= side || cell.y >= side) continue;
      const CellEntry entry = enter(cell, from);
      if (entry == CellEntry::Goal) return cell;
      if (entry == CellEntry::Entered) border.push_back(cell);
    }
  }
  return {};
}

// The shortest route, from a start to a goal, both included; empty when there is none. A goal need not be
// passable.
template <class IsGoal, class IsPassable>
CellList FindRoute(const CellList& starts, int side, IsGoal isGoal, IsPassable isPassable) {
  using Vestra::Vector2i;
  CellArray<Vector2i> before(side, Vector2i::invalid);
  for (const Vector2i start : starts) before.Set(start, start);
  const std::optional<Vector2i> goal = SpreadFrom(starts, side, [&](Vector2i cell, Vector2i from) {
    if (before[cell] != Vector2i::invalid) return CellEntry::Refused;
    const CellEntry entry = isGoal(cell)       ? CellEntry::Goal
                            : isPassable(cell) ? CellEntry::Entered
                                               : CellEntry::Refused;
    if (entry != CellEntry::Refused) before.Set(cell, from);
    return entry;
  });
  if (!goal) return {};
  CellList route{*goal};
  while (before[route.back()] != route.back() && before.Contains(before[route.back()]))
    route.push_back(before[route.back()]);
  return {route.rbegin(), route.rend()};
}

}  // namespace Ostrel
