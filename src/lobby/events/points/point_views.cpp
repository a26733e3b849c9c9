#include "lobby/events/points/point_views.h"

#include "core/reactive/click_streams.h"
#include "core/time/time_util.h"
#include "lobby/events/first_view_controller.h"
#include "lobby/events/story_waits.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/text_binding.h"
#include "ui/screens/attention.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(LobbyEventPointText) {
  BASE(Component);
  FIELDS(_lobbyEvent);
}
DESCRIBE(LobbyEventTimerView) {
  BASE(Component);
  FIELDS(_textTimer, _goEnable, _goOver, _dataKey);
}
DESCRIBE(LobbyEventPointButton) { BASE(LobbyEventButton); }
DESCRIBE(HalloweenPointButton) { BASE(LobbyEventPointButton); }
DESCRIBE(LobbyEventPointPopup) {
  BASE(BasePopup);
  FIELDS(_lobbyEvent, Text_EventPoint, Btn_Help, Btn_Play);
}
DESCRIBE(HalloweenPointPopup) { BASE(LobbyEventPointPopup); }

void LobbyEventPointText::OnWake() { FollowPoints(*this, Object().Find<Text>(), _lobbyEvent); }

void LobbyEventTimerView::SetKey(std::string key) {
  _dataKey = std::move(key);
  Refresh();
}

void LobbyEventTimerView::OnEnable() {
  TimeUtil::IntervalRemainTime().Subscribe(TiesWhileActive(), [view = Ref(*this)] { view->Refresh(); });
}

void LobbyEventTimerView::Refresh() {
  if (_dataKey.empty()) return;
  const TimeSpan left = LobbyEventController::GetRemainTime(_dataKey);
  ShowIf(_goEnable, left > TimeSpan());
  ShowIf(_goOver, left <= TimeSpan());
  if (left > TimeSpan()) AppUtils::I2SetFont(_textTimer, RemainTimeText(left));
}

// --- The button

bool LobbyEventPointButton::CanEarnEventPoint() { return LobbyEventController::CanEarnEventPoint(); }

DateTime LobbyEventPointButton::GetEndTime() {
  return LobbyEventController::GetEventData(_lobbyEvent)->GetShopEndDate();
}

bool HalloweenPointButton::CanEarnEventPoint() {
  return LobbyEventController::CanEarnEventPoint(_lobbyEvent) &&
         !LobbyEventController::CanUseEventPoint(_lobbyEvent);
}

DateTime HalloweenPointButton::GetEndTime() {
  return LobbyEventController::GetEventData(_lobbyEvent)->GetPointEndDate();
}

Task<> HalloweenPointButton::StartOnEvent() {
  if (SeenMarkers::Has(HalloweenPointPopup::ViewName)) co_return;
  co_await WaitForAlice();
  co_await Seconds(1);
  co_await Attention::Turn();  // the story would sweep away what greets the player
  if (Object().IsSwitchedOn() && !SeenMarkers::Has(HalloweenPointPopup::ViewName)) ShowPopup();
}

// The first time after the story, also when he is faster than that.
void HalloweenPointButton::ShowPopup() {
  if (SeenMarkers::Has(HalloweenPointPopup::ViewName)) {
    UIViewController::ShowView(HalloweenPointPopup::ViewName);
  } else {
    TellStory().OwnedBy(this);
  }
}

Task<> HalloweenPointButton::TellStory() {
  constexpr int story = 20211001;
  SeenMarkers::Set(HalloweenPointPopup::ViewName);
  co_await StartDialogue(story);
  co_await WaitForDialogue();
  ShowPopup();
}

// --- The popup

void LobbyEventPointPopup::Construct() {
  FollowPoints(*this, Text_EventPoint, _lobbyEvent);
  OnClickSoundAsObservable(*Btn_Help).Subscribe(this, [this] { OnHelpButtonClicked(); });
  OnClickSoundAsObservable(*Btn_Play).Subscribe(this, &LobbyEventPointPopup::Play);
}

DateTime LobbyEventPointPopup::GetEndTime() const {
  return LobbyEventController::GetEventData(_lobbyEvent)->GetShopEndDate();
}

DateTime HalloweenPointPopup::GetEndTime() const {
  return LobbyEventController::GetEventData(_lobbyEvent)->GetPointEndDate();
}

void LobbyEventPointPopup::Play() {
  CountPress(LobbyPress::Missiongame);
  Close();
  ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::Main);
}

void HalloweenPointPopup::OnStartShow() {
  LobbyEventPointPopup::OnStartShow();
  GameSoundController::Instance->PlayBGM(BGM::xu_wanshengjie_tanchu_huanxing);
  SeenMarkers::Set(ViewName);
}

void HalloweenPointPopup::OnStartHide() {
  LobbyEventPointPopup::OnStartHide();
  GameSoundController::Instance->PlayBGM();
}

void HalloweenPointPopup::OnHelpButtonClicked() { UIViewController::ShowView("TutorialHalloweenPoint"); }

}  // namespace Vestra
