/*
 * Lays tiles out as the rows of a list. A row makes its own tiles once, on waking, and afterwards
 * they are only filled anew or hidden as the list hands the row back for another index.
 */
#include "city/windows/lists/tile_list.h"

#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(LayoutItemPair) {
  BASE(Component);
  FIELDS(prefab, maxItemsCount);
}
DESCRIBE(TileList) {
  BASE(ExtListView);
  FIELDS(itemPrefab);
}

void LayoutItemPair::OnWake() {
  for (int i = 0; i < maxItemsCount; ++i) Instantiate(*prefab, &Object());
}

Vector2 TileList::ItemSize() const { return itemPrefab->Root().Find<RectTransform>()->SizeDelta(); }

SceneObject& TileList::GetView(int index, Ref<SceneObject> viewToRecycle) {
  SceneObject& row = viewToRecycle ? *viewToRecycle : Instantiate(*itemPrefab, &Content()->Object());
  // With 4 columns and 10 tiles, row 2 begins at tile 8: tiles 8 and 9 are filled and the other
  // two hidden. Activity is set both ways because a recycled row may have hidden tiles before.
  for (int tileIndex = index * Columns(); const Ptr<SceneObject>& tile : row.Children()) {
    tile->SetActive(tileIndex < count_);
    if (tileIndex < count_) fill_(*tile, tileIndex);
    ++tileIndex;
  }
  return row;
}

SceneObject& TileList::Reveal(int tileIndex) {
  // With 4 columns, tile 9 is child 1 of row 2. The scroll comes before the row is asked for.
  ImmediateScrollTo(tileIndex / Columns());
  return GetItem(tileIndex / Columns())->Child(tileIndex % Columns());
}

}  // namespace Ostrel
