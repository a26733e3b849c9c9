/*
 * Writes each event of a small grid into one string, so that content and order are checked
 * together: = for replaced, x for removed, > for moved, - for no object.
 */
#include "core/reactive/grid.h"

#include "platform/loop/world.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "a grid tells what was replaced, removed and moved") {
  struct Item final : Counted {
    explicit Item(char name) : name(name) {}
    char name;
  };
  const Ptr<Item> a = New<Item>('a'), b = New<Item>('b');
  // Three columns of two cells, so Width is 3 and Height is 2.
  std::vector<std::vector<Ptr<Item>>> cells(3, std::vector<Ptr<Item>>(2));
  auto grid = Reactive2DCollectionsAssistant::ToReactiveCollection(cells);
  std::string told;
  const auto name = [](const Ref<Item>& item) { return item ? item->name : '-'; };
  grid.ObserveReplace().Subscribe(Process(), [&](const Collection2DReplaceEvent<Item>& e) {
    told += Format("={}{}{}{} ", e.X, e.Y, name(e.OldValue), name(e.NewValue));
  });
  grid.ObserveRemove().Subscribe(Process(), [&](const Collection2DRemoveEvent<Item>& e) {
    told += Format("x{}{}{} ", e.X, e.Y, name(e.Value));
  });
  grid.ObserveMove().Subscribe(
      Process(),
      [&](const Collection2DMoveEvent<Item>& e) {
        told += Format("{}{}>{}{}{} ", e.OldX, e.OldY, e.NewX, e.NewY, name(e.Value));
      },
      [&] { told += "end"; });
  const auto takeTold = [&] { return std::exchange(told, {}); };

  grid.SetItem(2, 0, a);
  grid.SetItem(0, 1, a);
  // The object also stands at 0, 1, but row 0 is searched first, so the larger x wins.
  CHECK(grid.GetCoord(a) == std::pair(2, 0));
  CHECK_FALSE(grid.GetCoord(b));
  grid.RemoveItem(0, 1);
  grid.RemoveItem(0, 1);
  CHECK(takeTold() == "=20-a =01-a x01a ");
  grid.SwapItem(2, 0, 1, 1);
  // Both replacements come before both moves, and the second move carries no object, as 1, 1 was
  // empty.
  CHECK(takeTold() == "=20a- =11-a 20>11a 11>20- ");
  grid.SetItem(0, 0, b);
  takeTold();
  grid.MoveItem(0, 0, 1, 1);
  CHECK(takeTold() == "x00b =11ab 00>11b ");
  CHECK_THROWS_AS(grid.MoveItem(1, 1, 3, 0), Error);
  CHECK(grid.GetItem(1, 1) == b);
  grid.Dispose();
  CHECK(takeTold() == "end");
  // The source has been empty since the swap, so this clears the target, and the completed streams
  // tell nothing.
  grid.MoveItem(2, 0, 1, 1);
  CHECK_FALSE(grid.GetItem(1, 1));
  CHECK(told.empty());
}
