/*
 * Lets other code follow a board of shared objects through streams of replacements, removals and
 * moves. Cells are reached through At(), which holds the bounds check. A writer changes the cell
 * before it sends the event, so a listener that reads the cell finds the new state. Swaps and
 * moves are built from SetItem and RemoveItem, whose events therefore come before the move events.
 */
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "platform/stream/stream.h"

namespace Vestra {

template <class T>
struct Collection2DReplaceEvent {
  int X = 0, Y = 0;
  platform::Ref<T> OldValue, NewValue;
  bool operator==(const Collection2DReplaceEvent&) const = default;
};
template <class T>
struct Collection2DRemoveEvent {
  int X = 0, Y = 0;
  platform::Ref<T> Value;
  bool operator==(const Collection2DRemoveEvent&) const = default;
};
template <class T>
struct Collection2DMoveEvent {
  int OldX = 0, OldY = 0, NewX = 0, NewY = 0;
  // Null when the cell that was moved or swapped was empty.
  platform::Ref<T> Value;
  bool operator==(const Collection2DMoveEvent&) const = default;
};

// Tells the changes of a grid of objects, which it reads and writes in place: grid[x][y]. A cell outside it
// raises, before anything has changed.
template <class T>
class Reactive2DCollections {
 public:
  using Grid = std::vector<std::vector<platform::Ptr<T>>>;

  // Keeps a reference, so the vector must outlive this object. The sizes are read once and Height
  // comes from the first column alone: the vector must keep its shape, with all columns equally
  // long.
  explicit Reactive2DCollections(Grid& grid)
      : Width(static_cast<int>(grid.size())),
        Height(grid.empty() ? 0 : static_cast<int>(grid.front().size())),
        array2d_(grid) {}

  const int Width, Height;

  const platform::Ptr<T>& GetItem(int x, int y) const { return At(x, y); }

  // The first cell that holds this very object, row by row.
  std::optional<std::pair<int, int>> GetCoord(const platform::Ptr<T>& data) const {
    // A null `data` ends the loop before the first cell, so this can't be used to look for an
    // empty one.
    for (int y = 0; data && y < Height; ++y) {
      for (int x = 0; x < Width; ++x) {
        if (At(x, y) == data) return std::pair(x, y);
      }
    }
    return std::nullopt;
  }

  void SetItem(int x, int y, platform::Ptr<T> item) {
    // The local Ptr holds the former object until listeners have been told. Setting the object
    // that is already there sends an event too.
    const platform::Ptr<T> old = std::exchange(At(x, y), item);
    replaced_.Send({x, y, old, item});
  }
  void RemoveItem(int x, int y) {
    const platform::Ptr<T> removed = std::exchange(At(x, y), nullptr);
    // An empty cell stays silent, so removing twice sends one event.
    if (removed) removed_.Send({x, y, removed});
  }
  void SwapItem(int oldX, int oldY, int newX, int newY) {
    // These must be copies, since the first SetItem overwrites one of the cells.
    const platform::Ptr<T> first = At(oldX, oldY), second = At(newX, newY);
    SetItem(oldX, oldY, second);
    SetItem(newX, newY, first);
    moved_.Send({oldX, oldY, newX, newY, first});
    moved_.Send({newX, newY, oldX, oldY, second});
  }
  // What stood there before is overwritten.
  void MoveItem(int oldX, int oldY, int newX, int newY) {
    // Only checks the target. Without it a bad target would raise in SetItem, after RemoveItem had
    // already emptied the source.
    At(newX, newY);
    const platform::Ptr<T> item = At(oldX, oldY);
    RemoveItem(oldX, oldY);
    // With an empty source this writes null over the target, and both events are still sent.
    SetItem(newX, newY, item);
    moved_.Send({oldX, oldY, newX, newY, item});
  }

  platform::Stream<Collection2DReplaceEvent<T>> ObserveReplace() const { return replaced_; }
  platform::Stream<Collection2DRemoveEvent<T>> ObserveRemove() const { return removed_; }
  platform::Stream<Collection2DMoveEvent<T>> ObserveMove() const { return moved_; }

  // Completes the streams. The grid can still be used.
  void Dispose() {
    replaced_.Complete();
    removed_.Complete();
    moved_.Complete();
  }

 private:
  // Const, yet it gives a writable cell: constness doesn't reach through the reference array2d_.
  platform::Ptr<T>& At(int x, int y) const {
    if (x < 0 || y < 0 || x >= Width || y >= Height) platform::Raise("there is no cell {}, {}", x, y);
    return array2d_[x][y];
  }

  Grid& array2d_;
  platform::Subject<Collection2DReplaceEvent<T>> replaced_;
  platform::Subject<Collection2DRemoveEvent<T>> removed_;
  platform::Subject<Collection2DMoveEvent<T>> moved_;
};

namespace Reactive2DCollectionsAssistant {
template <class T>
Reactive2DCollections<T> ToReactiveCollection(std::vector<std::vector<platform::Ptr<T>>>& grid) {
  return Reactive2DCollections<T>(grid);
}
}  // namespace Reactive2DCollectionsAssistant

}  // namespace Vestra
