#include "merge/board/mission_game_installer.h"

#include "merge/board/item_collection_controller.h"
#include "platform/container/container.h"

namespace Vestra {

void MissionGameInstaller::Install(platform::Container& container) {
  container.Bind<ItemCollectionController>().AtOnce();  // the tables ask its Instance
}

}  // namespace Vestra
