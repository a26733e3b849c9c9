/*
 * Hides the lobby buttons and empties the top bar, and brings both back once the player is in his
 * own town with no window open or queued. Each controller may be absent and is checked on its own.
 */
#include "city/windows/merge_buttons.h"

#include "city/hud/ui_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/top_hud_controller.h"

namespace Ostrel {

using Vestra::LobbyUIController;
using Vestra::TopHudController;

void TakeAwayMergeButtons() {
  if (const auto lobby = LobbyUIController::Instance) lobby->Hide(0.3f);
  if (const auto top = TopHudController::Instance) top->SetView(Vestra::TopUIType::Empty, false);
}

void GiveBackMergeButtons() {
  const auto ui = UIController::Instance;
  if (!ui || ui->IsFriend() || TheWindows().IsAnyWindowInQueueOrOpen()) return;
  // While a tutorial is active the lobby stays hidden, but the top bar still returns.
  const bool isGuided = TutorialController::Instance && TheTutorials().IsActive();
  if (const auto lobby = LobbyUIController::Instance; lobby && !isGuided) lobby->GiveBack();
  if (const auto top = TopHudController::Instance) top->SetView(Vestra::TopUIType::All, false);
}

}  // namespace Ostrel
