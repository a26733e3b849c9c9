/*
 * Binds pooled views to items and passes their coming and going on to the parts. The factory
 * spawns a view, OnSpawned hands the item to the parts, and Dispose undoes this and returns the
 * view to the pool.
 */
#include "merge/board_views/items/item_facade.h"

#include <algorithm>

#include "merge/board/item_registry.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/bag/bag_buttons.h"
#include "merge/board_views/items/facade_moves.h"
#include "platform/object/described.h"
#include "platform/ui/layout/rect_transform.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ItemFacade) {
  BASE(Component);
  FIELDS(_visual);
}
DESCRIBE(FacadePart) { BASE(Component); }

// Those on the root come last: they set in motion what the others have dressed.
void ItemFacade::OnWake() {
  // Inactive ones count too, since parts switch their own objects off.
  _setInfos = Object().FindAllBelow<FacadePart>(Inactive::Include);
  std::ranges::reverse(_setInfos);
}

void ItemFacade::OnSpawned(ItemContent& item, const ItemSpawnInfo& spawnInfo, Pool& pool) {
  _pool = pool;
  // Set before the loop, because parts read Item() through the facade.
  item_.Set(item);
  for (const auto& part : _setInfos) part->Initialize(item, spawnInfo);
}

void ItemFacade::Dispose() {
  for (const auto& part : _setInfos) {
    if (part) part->HandlerDispose();
  }
  // Parts let go first, while Item() is still set; despawning clears it.
  _disposable->Untie();
  if (_pool) _pool->Despawn(*this);
  _pool = nullptr;
}

void ItemFacade::MoveItemTo(Coord cell) {
  // The item moves first, as FlyHome reads its new cell.
  TheBoard().ItemContentManager->Move(*Item()->ItemLocal, cell);
  FlyHome();
}

// Needs an item with a cell: the optional is dereferenced unchecked.
void ItemFacade::FlyHome() { Get<MonoFacadeMove>().LinerMove(*Item()->Cell(), Define::ItemMoveDuration); }

void ItemFacade::SnapToCell() { Get<MonoFacadeMove>().PlaceAt(*Item()->Cell()); }

void ItemFacade::EnterBag(std::optional<int> index) {
  Get<MonoFacadeMove>().RestIn(BoardInventoryPopup::Instance->Content());
  if (index) Object().SetSiblingIndex(*index);
}

void ItemFacade::JumpFromBag() { Get<MonoFacadeMove>().JumpMove(*Item()->Cell()); }

ItemFacade& ItemFacadeFactory::Create(ItemContent& item, const ItemSpawnInfo& spawnInfo) {
  if (!pool_) {
    SceneObject& parent = container_->Resolve<RectTransform>(ZenId::MergeItemParent).Object();
    // Sized for one view on each cell of the largest board.
    pool_ = New<ItemFacade::Pool>(
        *container_, *Template::Load("MissionGame/MergeItemFacade"), parent, [](Container&) {},
        Define::BoardCol * Define::BoardRowMax);
  }
  return pool_->Spawn(item, spawnInfo);
}

}  // namespace Vestra
