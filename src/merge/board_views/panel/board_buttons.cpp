#include "merge/board_views/panel/board_buttons.h"

#include "core/reactive/click_streams.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/ui/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(ButtonMoveToMissionGame) {
  BASE(Component);
  FIELDS(_boardIdent);
}
DESCRIBE(MoveToLobbyHUDButton) { BASE(Component); }
DESCRIBE(InMoveToGameFlowerGardenButton) { BASE(Component); }

static SignalStream ClicksOf(const Component& button) {
  return OnClickSoundAsObservable(*button.Object().Find<Button>());
}

void ButtonMoveToMissionGame::OnClicked(MergeBoardIdent board) {
  CountPress(LobbyPress::Missiongame);
  ScreenController::Instance->Transition(
      ScreenState::MissionGame,
      {MergeBoardController::Instance, [board] { MergeBoardController::Instance->Init(board); }});
}

bool ButtonMoveToMissionGame::IsLocalEvent(MergeBoardIdent board) {
  return !LocalEventController::GetEventKey(board).empty();
}

bool ButtonMoveToMissionGame::IsOpened(MergeBoardIdent board) {
  return board == MergeBoardIdent::Main ||
         UserData::Instance->EventDataLocal->CheckEventKey(LocalEventController::GetEventKey(board));
}

// TODO(story_events): the countdown of an event's board, and its end popup
// TODO(passes): the board of the season
void ButtonMoveToMissionGame::OnWake() {
  ClicksOf(*this).Subscribe(this, [this] { OnClicked(_boardIdent); });
  if (!IsOpened(_boardIdent)) Object().SetActive(false);
}

void MoveToLobbyHUDButton::OnWake() {
  ClicksOf(*this).Subscribe(this, [] {
    CountPress(BoardPress::Exit);
    ScreenController::Instance->Transition(ScreenState::Lobby);
  });
}

void InMoveToGameFlowerGardenButton::OnWake() {
  ClicksOf(*this).Subscribe(this, [] { ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::FlowerGarden); });
}

}  // namespace Vestra
