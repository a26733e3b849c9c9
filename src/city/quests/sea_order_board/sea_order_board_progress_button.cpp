#include "city/quests/sea_order_board/sea_order_board_progress_button.h"

#include "city/profile/profile_controller.h"
#include "city/quests/sea_order_board/sea_order_board_controller.h"
#include "city/quests/sea_order_board/sea_order_board_window.h"
#include "city/quests/slots/random_quest_manager.h"
#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(SeaOrderBoardProgressButton) { BASE(AbstractProgressView); }

void SeaOrderBoardProgressButton::OnStart() {
  SetProgressActive(HaveProgress());
  SetupButton(*Object().FindBelow<Button>(Inactive::Include));
  if (!TheSeaOrders().FreeSlotIndexes().empty()) MakeMessage(NEW_QUEST_MESSAGE);
  FollowOrders(TheSeaOrders(), *this);
}

bool SeaOrderBoardProgressButton::HaveProgress() const { return TheSeaOrders().IsAnyQuestProgressUnviewed(); }

bool SeaOrderBoardProgressButton::IsWindowInQueueOrOpen() const {
  return TheWindows().IsWindowInQueueOrOpen(SeaOrderBoardWindow::PREFAB_PATH);
}

}  // namespace Ostrel
