#include "lobby/events/points/period_views.h"

#include "lobby/events/lobby_event_controller.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "scene/game_time.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(DuringEventPeriodView) {
  BASE(Component);
  FIELDS(_lobbyEvent, _playedBGM, onOff);
}
DESCRIBE(DuringJustEventPeriodView) {
  BASE(Component);
  FIELDS(_lobbyEvent, _playedBGM, onOff, fromTitle);
}
DESCRIBE(DuringJustEventPeriodTimeView) {
  BASE(DuringJustEventPeriodView);
  FIELDS(startTime, endTime);
}

namespace {

bool IsInBuiltInSeason(LobbyEvent event) {
  static constexpr struct {
    LobbyEvent event;
    int firstDay, dayAfter;
  } seasons[] = {{LobbyEvent::Halloween_0, 20211001, 20211104},
                 {LobbyEvent::Christmas_0, 20211205, 20220201},
                 {LobbyEvent::Spring_0, 20220303, 20220511},
                 {LobbyEvent::Summer_0, 20220623, 20220830},
                 {LobbyEvent::Anniversary1st, 20220825, 20220907}};
  const DateTime now = AppUtils::GetGameTime();
  for (const auto& season : seasons) {
    if (season.event == event)
      return AppUtils::GetDateParse(season.firstDay) <= now && now < AppUtils::GetDateParse(season.dayAfter);
  }
  return false;
}

}  // namespace

void DuringEventPeriodView::OnWake() {
  if (!_lobbyEventManager) return;
  _lobbyEventManager->ObservableCanEarnEventPoint(_lobbyEvent).Subscribe(this, [this](bool runs) {
    SetOnOff(runs == onOff);
  });
}

void DuringEventPeriodView::SetOnOff(bool on) {
  if (on && _playedBGM != BGM::None) GameSoundController::Instance->PlayBGM(_playedBGM);
  Object().SetActive(on);
}

// The screen around it may switch on all that it holds.
void DuringEventPeriodView::OnEnable() {
  if (_lobbyEventManager && LobbyEventController::CanEarnEventPoint(_lobbyEvent) != onOff)
    Object().SetActive(false);
}

void DuringEventPeriodView::OnDisable() {
  if (_playedBGM != BGM::None && GameSoundController::Instance) GameSoundController::Instance->PlayBGM();
}

void DuringJustEventPeriodView::Refresh() {
  const bool on = CheckPeriod(_lobbyEvent) == onOff;
  Object().SetActive(on);
  if (on && _playedBGM != BGM::None) GameSoundController::JustPlayBGM(_playedBGM);
}

void DuringJustEventPeriodView::OnDisable() {
  if (_playedBGM == BGM::None) return;
  if (fromTitle) return GameSoundController::Stop_BGMExcept(_playedBGM);
  GameSoundController::JustPlayBGM();
}

bool DuringJustEventPeriodView::CheckPeriod(LobbyEvent event) const {
  return IsEventPointDate(event) && (!UserData::Instance || IsOpenedEvent(event));
}

bool DuringJustEventPeriodView::IsEventPointDate(LobbyEvent event) const {
  return event != LobbyEvent::Anniversary1st && IsInBuiltInSeason(event);
}

bool DuringJustEventPeriodView::IsOpenedEvent(LobbyEvent event) const {
  using enum LobbyEvent;
  if (event == Halloween_0) return TheSave().LobbyEventLocal->HasSeenHalloweenNotice;
  return event == Christmas_0 || event == Spring_0 || event == Summer_0;
}

bool DuringJustEventPeriodTimeView::CheckPeriod(LobbyEvent event) const {
  return IsOnTime() && DuringJustEventPeriodView::CheckPeriod(event);
}

bool DuringJustEventPeriodTimeView::IsEventPointDate(LobbyEvent event) const {
  return IsInBuiltInSeason(event);
}

bool DuringJustEventPeriodTimeView::IsOpenedEvent(LobbyEvent event) const {
  return (event == LobbyEvent::Halloween_0 || event == LobbyEvent::Christmas_0) &&
         DuringJustEventPeriodView::IsOpenedEvent(event);
}

bool DuringJustEventPeriodTimeView::IsOnTime() const {
  const int hour = AppUtils::GetGameTime().Hour();
  return startTime < endTime ? startTime <= hour && hour < endTime : startTime <= hour || hour < endTime;
}

}  // namespace Vestra
