/*
 * Builds the lists of cells around a center and keeps each one for later calls. A list is gathered
 * row by row, stripped of the center and of cells off the board, sorted by ring unless it is the
 * cross, and stored under its center and range. Callers receive references to the stored lists.
 * Searches for a free cell take the first that fits, so any change to the gathering or sorting
 * order moves where items land.
 */
#include "merge/board/coord.h"

#include <algorithm>
#include <map>
#include <span>

#include "platform/object/errors.h"

namespace Vestra {

namespace {

bool IsOnBoard(Coord cell) {
  return cell.x >= 0 && cell.x < Define::BoardCol && cell.y >= 0 && cell.y < Define::BoardRowMax;
}

// A quicksort of our own. It is not stable, and players know the order in which it leaves the cells of one
// ring: the library's would leave another.
class ByDistance {
 public:
  explicit ByDistance(Coord center) : center_(center) {}

  void Sort(std::span<Coord> cells) const {
    constexpr std::size_t few = 16;
    // Three cells take this path instead of the stable sort, and it can turn equals around: rings
    // 2, 2, 1 come out with the two cells of ring 2 exchanged.
    if (cells.size() == 3) return OrderThree(cells[0], cells[1], cells[2]);
    if (cells.size() <= few) {
      std::ranges::stable_sort(cells, {}, [this](Coord cell) { return Ring(cell); });
      return;
    }
    // The pivot is now in its final place and belongs to neither part, so both parts are smaller
    // than the whole and the recursion ends.
    const std::size_t pivot = Partition(cells);
    Sort(cells.subspan(pivot + 1));
    Sort(cells.first(pivot));
  }

 private:
  // Rings are square: a cell 1 column and 2 rows away lies in ring 2, and diagonal neighbors lie
  // in ring 1.
  int Ring(Coord cell) const { return std::max(std::abs(cell.x - center_.x), std::abs(cell.y - center_.y)); }

  void Order(Coord& a, Coord& b) const {
    if (Ring(a) > Ring(b)) std::swap(a, b);
  }
  void OrderThree(Coord& a, Coord& b, Coord& c) const {
    Order(a, b);
    Order(a, c);
    Order(b, c);
  }

  std::size_t Partition(std::span<Coord> cells) const {
    const std::size_t last = cells.size() - 1, middle = last / 2;
    // Afterwards the first cell is no farther than the pivot and the last no nearer. The first
    // cell stops the scan from the right, and the pivot, parked next to last, stops the scan from
    // the left, so neither needs a bounds check.
    OrderThree(cells[0], cells[middle], cells[last]);
    const int pivot = Ring(cells[middle]);
    std::swap(cells[middle], cells[last - 1]);
    std::size_t left = 0, right = last - 1;
    while (true) {
      while (Ring(cells[++left]) < pivot) continue;
      while (pivot < Ring(cells[--right])) continue;
      // Both scans also halt at cells of the pivot's own ring, which then get swapped. This shapes
      // the order within a ring, so the strict comparisons must stay strict.
      if (left >= right) break;
      std::swap(cells[left], cells[right]);
    }
    std::swap(cells[left], cells[last - 1]);
    return left;
  }

  Coord center_;
};

// Range 0 is the cross.
std::vector<Coord> CellsAround(Coord center, int range) {
  std::vector<Coord> cells;
  if (range == 0) {
    // Above, below, left, right. The loops below then add only the center itself, which is erased,
    // and the cross is left unsorted.
    for (const Offset way : {Offset{0, -1}, {0, 1}, {-1, 0}, {1, 0}}) cells.push_back(center + way);
  }
  for (int dy = -range; dy <= range; ++dy) {
    for (int dx = -range; dx <= range; ++dx) cells.push_back(center + Offset{dx, dy});
  }
  // Must come before the sort, whose path and result depend on how many cells there are and where
  // they stand.
  std::erase_if(cells, [center](Coord cell) { return cell == center || !IsOnBoard(cell); });
  if (range > 0) ByDistance(center).Sort(cells);
  return cells;
}

Coord::Cells KeptCellsAround(Coord center, int range) {
  static std::map<std::pair<int, int>, std::vector<Coord>> dictCache;
  const auto [entry, isNew] = dictCache.try_emplace({center.GetHashCode(), range});
  if (isNew) entry->second = CellsAround(center, range);
  // A map does not move its entries when others are added, so references handed out earlier stay
  // valid.
  return entry->second;
}

}  // namespace

std::vector<Coord> Coord::FromArrayYX(const std::vector<int>& array) {
  std::vector<Coord> cells;
  // Each pair holds the row first: 4, 3, 0, 1 gives (3, 4) and (1, 0). A single number left at the
  // end is ignored.
  for (std::size_t i = 0; i + 1 < array.size(); i += 2) cells.push_back({array[i + 1], array[i]});
  return cells;
}

std::string Coord::ToString() const { return platform::Format("x:{}, y{}", x, y); }

Coord::Cells Coord::GetNearHorizontalAndVertical() const { return KeptCellsAround(*this, 0); }
Coord::Cells Coord::GetNearRange(int range) const { return KeptCellsAround(*this, range); }

Coord::Cells Coord::GetNear(AreaType type) const {
  switch (type) {
    case AreaType::NearHorizontalAndVertical:
      return GetNearHorizontalAndVertical();
    case AreaType::Near1x1:
      return GetNear1x1();
    case AreaType::Near3x3:
      return GetNear3x3();
  }
  // A type without a case above raises here instead of passing for an area with no cells.
  platform::Raise("not found area {}", static_cast<int>(type));
}

}  // namespace Vestra
