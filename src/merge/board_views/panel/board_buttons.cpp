/*
 * Takes the player from the lobby to a merge board and back, and decides when the button of a
 * board is there. A press on a board button ends in OnClicked, which holds back a story event that
 * is not in progress and otherwise goes through GoToBoard to a screen transition. Refresh switches
 * a button by the saved event key. After that the season pass stream, or the checks of the story
 * event, switch it again while it lives.
 */
#include "merge/board_views/panel/board_buttons.h"

#include "core/reactive/click_streams.h"
#include "core/time/time_util.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/city_link.h"
#include "merge/presses.h"
#include "merge/shop/countdown.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "telemetry/analytics/events/story_events.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(ButtonMoveToMissionGame) {
  BASE(Component);
  FIELDS(_boardIdent, _textRemainTime, _goRemainTime, _rewardMark);
}
DESCRIBE(MoveToLobbyHUDButton) { BASE(Component); }
DESCRIBE(InMoveToGameFlowerGardenButton) { BASE(Component); }

static SignalStream ClicksOf(const Component& button) {
  return OnClickSoundAsObservable(*button.Object().Find<Button>());
}

void GoToBoard(MergeBoardIdent board) {
  // Init travels as a callback that holds its own copy of the board, so it doesn't depend on this
  // call still running.
  ScreenController::Instance->Transition(
      ScreenState::MissionGame,
      {MergeBoardController::Instance, [board] { MergeBoardController::Instance->Init(board); }});
}

void ButtonMoveToMissionGame::OnClicked(MergeBoardIdent board) {
  const LocalEventController& events = *LocalEventController::Instance;
  // The save decides whether the player may enter, the controller whether there is an ending to
  // tell of. If neither holds, the press does nothing and isn't counted.
  if (IsLocalEvent(board) && !events.Saved().IsProgress()) {
    if (events.IsEventProgress()) events.ShowEventEndPopup(board);
    return;
  }
  CountPress(LobbyPress::Missiongame);
  GoToBoard(board);
}

bool ButtonMoveToMissionGame::IsLocalEvent(MergeBoardIdent board) {
  return !LocalEventController::GetEventKey(board).empty();
}

bool ButtonMoveToMissionGame::IsOpened(MergeBoardIdent board) {
  return board == MergeBoardIdent::Main ||
         TheSave().EventDataLocal->CheckEventKey(LocalEventController::GetEventKey(board));
}

void ButtonMoveToMissionGame::OnWake() {
  ClicksOf(*this).Subscribe(this, [this] { OnClicked(_boardIdent); });
  if (_goRemainTime) _goRemainTime->SetActive(false);
  // The main board is open at all times, so its button needs none of the watching below.
  if (_boardIdent == MergeBoardIdent::Main) return;
  Refresh();
  // The season pass has the last word here, over what Refresh has just set from the event key.
  if (_boardIdent == MergeBoardIdent::Season)
    SeasonPassController::Instance->IsEnableSeasonPass().Subscribe(
        this, [this](bool runs) { Object().SetActive(runs); });
  if (!IsLocalEvent(_boardIdent)) return;
  // The same checks drive both subscriptions. The label also follows the timer, because the time
  // left runs down without a check.
  const SignalStream checks = _localEventManager->observableCheckEvent();
  checks.Subscribe(this, &ButtonMoveToMissionGame::Refresh);
  Merge(TimeUtil::IntervalRemainTime(), checks).Subscribe(this, &ButtonMoveToMissionGame::SetRemainTime);
}

void ButtonMoveToMissionGame::Refresh() {
  Object().SetActive(IsOpened(_boardIdent));
  // Inactive objects are searched too, because the line above may just have switched this one off.
  if (const auto columns = Object().FindAbove<LobbyUIController>(Inactive::Include))
    columns->UpdateMissionGameBtnPos();
}

void ButtonMoveToMissionGame::SetRemainTime() {
  if (!_goRemainTime || !IsOpened(_boardIdent)) return;
  const EventDataLocal& event = _localEventManager->Saved();
  // The end is logged on the way from a shown label to a hidden one. A label still on means that
  // an earlier call found the event in progress. Line by line: the log goes out, the label is
  // hidden below, and the next call finds it off and logs nothing.
  if (event.IsProgress()) {
    _textRemainTime->SetText(RemainTimeText(_localEventManager->GetLeftTime()));
  } else if (_goRemainTime->IsSwitchedOn() && event.CheckEventKey(LocalEvent::Lemon)) {
    AnalyticsController::LogEvent_RESTAURANT_END(event.Level.Get(), event.CurrentLemonActivityId);
  }
  _goRemainTime->SetActive(event.IsProgress());
  if (_rewardMark) _rewardMark->SetActive(event.CheckGetReward());
}

void MoveToLobbyHUDButton::OnWake() {
  ClicksOf(*this).Subscribe(this, [] {
    CountPress(BoardPress::Exit);
    CityLink::LeaveGarden();
    ScreenController::Instance->Transition(ScreenState::Lobby);
  });
}

void InMoveToGameFlowerGardenButton::OnWake() {
  // This goes through the same entry as the lobby button, so an event that is over is held back
  // here as well.
  ClicksOf(*this).Subscribe(this, [] { ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::FlowerGarden); });
}

}  // namespace Vestra
