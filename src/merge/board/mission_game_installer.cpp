/*
 * Registers the shared board services in the container it is given and does nothing else, as the
 * container makes the objects. Bindings marked AtOnce don't wait for a first user.
 */
#include "merge/board/mission_game_installer.h"

#include "merge/board/flower_garden/garden_factories.h"
#include "merge/board/item_collection_controller.h"
#include "merge/board/item_inventory_controller.h"
#include "merge/board/item_merge_hint_controller.h"
#include "merge/board/item_sale_controller.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/item_stack_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/items/item_facade.h"
#include "platform/container/container.h"

namespace Vestra {

// The bag views take ItemInventoryController and MergeBoardController through Need, so the
// container that serves those views has to find these bindings.
void MissionGameInstaller::Install(platform::Container& container) {
  container.Bind<FlowerGardenFactoryContentController>();
  container.Bind<ItemCollectionController>().AtOnce();  // the tables ask its Instance
  container.Bind<MergeBoardController>();
  container.Bind<ItemChestController>().AtOnce();
  container.Bind<ItemSelectController>();
  container.Bind<ItemMergeHintController>().AtOnce();
  container.Bind<ItemStackController>().AtOnce();
  container.Bind<ItemInventoryController>().AtOnce();
  container.Bind<ItemSaleController>().AtOnce();
  container.Bind<ItemFacadeFactory>();
}

}  // namespace Vestra
