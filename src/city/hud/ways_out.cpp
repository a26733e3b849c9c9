#include "city/hud/ways_out.h"

#include "city/economy/energy.h"
#include "city/feature_windows/buildings/reskin_window.h"
#include "city/feature_windows/paying/energy_window.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/hud/panels/hud_base.h"
#include "city/hud/tooltips/actions/action_tooltip.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/social/help_tooltips.h"
#include "city/social/windows/social_window.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/steps/tooltip_steps.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/quests/board_task_popup.h"
#include "savedata/events/event_data_local.h"
#include "ui/screens/screen_controller.h"

namespace Ostrel {

using namespace platform;

bool GoBackInCity() {
  const ActionTooltipController& bubbles = TheActionTooltips();
  for (const Ref<ActionTooltip>& bubble : {bubbles.ExpansionTooltip(), bubbles.Tooltip()}) {
    if (!bubble) continue;
    bubble->GoBack();
    return true;
  }
  if (TooltipController::Instance->HelpTooltipManager->GoBack()) return true;
  if (MapInput().InputMode() != InputMode::Feeding) return UIController::Instance->Hud()->GoBack();
  MapInput().OnBuildingModeOff();
  return true;
}

void GoBackInLesson() {
  const Ref<ActionTooltip> offer = TheActionTooltips().ExpansionTooltip();
  const bool isShown = dynamic_cast<const UnlockExpansionStep*>(TheTutorials().CurrentStep().Get());
  if (offer && !isShown) return offer->GoBack();
  if (const Ref<Hole> hole = TheTutorials().Hole; hole && hole->LetsGo()) hole->OnClickOutside();
}

void OpenEnergyWindowOf(Energy& energy) { TheWindows().OpenWindowOnTop(BaseEnergyWindow::Data(energy)); }

void OpenReskinWindow(Entity& building) { TheWindows().OpenWindowOnTop(ReskinWindowData(building, false)); }

void OpenQuestsWindow() { QuestsWindow::OpenWindow(); }

bool IsQuestsWindow(const BaseWindow& window) { return dynamic_cast<const QuestsWindow*>(&window); }

void OpenSocialWindow() { SocialWindow::AddToQueue(); }

void OpenBankWindow(BankType page) { BankWindow::OpenWindowOnTop(page); }

void GoToMainBoard() { Vestra::ButtonMoveToMissionGame::OnClicked(Vestra::MergeBoardIdent::Main); }

void GoToStoryEvent(std::string_view eventKey) {
  const Vestra::LocalEventController& events = *Vestra::LocalEventController::Instance;
  if (!events.Saved().CheckEventKey(eventKey)) return;
  const Vestra::MergeBoardIdent board = events.GetBoardIdent(eventKey);
  events.Saved().IsProgress() ? Vestra::GoToBoard(board) : events.ShowEventEndPopup(board);
}

void GoToOrder(int questId) {
  using namespace Vestra;
  const auto arrive = [questId] {
    MergeBoardController::Instance->Init(MergeBoardIdent::Main);
    BoardTaskPopup::Instance->JumpTo(questId);
  };
  ScreenController::Instance->Transition(ScreenState::MissionGame, {MergeBoardController::Instance, arrive});
}

}  // namespace Ostrel
