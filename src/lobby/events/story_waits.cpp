/*
 * Lets the steps of a story wait until the screen, the map, a dialogue or open popups are out of
 * the way, and starts a dialogue by its group. The functions keep no state of their own: each asks
 * the controllers and suspends its caller while needed.
 */
#include "lobby/events/story_waits.h"

#include "city/windows/window_manager.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/events/shop/decoration_popup.h"
#include "merge/guide/guide_controller.h"
#include "scene/scene_game.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

Task<> WaitForAlice() {
  // Both conditions must hold at the same moment, so a dialogue that is running keeps the wait
  // going even after she was met.
  co_await Until(
      [] { return GuideController::Instance->HasMetAlice() && !DialogueController::IsProgress(); });
}

Task<> WaitForLobby() { return ScreenController::Instance->WaitUntilScreen(ScreenState::Lobby); }

Task<> WaitForQuestOnMap() {
  if (SceneGame::Exist() && SceneGame::Instance()->DoingQuest)
    co_await SceneGame::Instance()->WaitDoingQuestFinishedAsync();
}

Task<> WaitForDialogue() {
  // Leaves before the extra frame, which is needed only after a dialogue that really ran.
  if (!DialogueController::IsProgress()) co_return;
  co_await DialogueController::WaitUntilFinished();
  co_await NextFrame();
}

// A decoration that is being looked at is no popup of the stack.
static bool HasNoPopups() {
  // The town's window manager may not exist, and then counts as having no open window.
  const auto town = Ostrel::WindowManager::Instance;
  return UIViewController::Instance->IsEmpty() && !(town && town->IsAnyWindowOpen()) &&
         !UIViewController::CheckView(LobbyEventChangeObjectPopup::ViewName);
}

Task<> WaitForPopups() { co_await Until(HasNoPopups); }

Task<> StartDialogue(int group) {
  if (group == 0) co_return;
  // The game scene has to exist before a dialogue is started, so a call made while it loads is
  // held back, not lost.
  co_await Until(SceneGame::Exist);
  co_await TheDialogues().StartDiaglogue(group);
}

}  // namespace Vestra
