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

static RandomQuestManager& CaptainsOrders() {
  return *ProfileController::Instance->SeaOrderBoard->OrdersManager;
}

DESCRIBE(SeaOrderBoardProgressButton) { BASE(AbstractProgressView); }

void SeaOrderBoardProgressButton::OnStart() {
  SetProgressActive(HaveProgress());
  SetupButton(*Object().FindBelow<Button>(Inactive::Include));
  if (!CaptainsOrders().FreeSlotIndexes().empty()) MakeMessage(NEW_QUEST_MESSAGE);
  FollowOrders(CaptainsOrders(), *this);
}

bool SeaOrderBoardProgressButton::HaveProgress() const {
  return CaptainsOrders().IsAnyQuestProgressUnviewed();
}

bool SeaOrderBoardProgressButton::IsWindowInQueueOrOpen() const {
  return WindowManager::Instance->IsWindowInQueueOrOpen(SeaOrderBoardWindow::PREFAB_PATH);
}

}  // namespace Ostrel
