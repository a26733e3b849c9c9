#include "lobby/passes/event_pass_views.h"

#include "core/time/time_util.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "scene/game_time.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LobbyEventPassSource) {
  BASE(PassSource);
  FIELDS(_lobbyEvent, _shopKey);
}
DESCRIBE(LobbyEventPassButton) { BASE(LobbyEventButton); }
DESCRIBE(OnOffByLobbyEvent) {
  BASE(Component);
  FIELDS(_lobbyEvent);
}
DESCRIBE(ItemDayOfWeekOnOff) {
  BASE(Component);
  FIELDS(_dayOfWeek);
}

PassTrack LobbyEventPassSource::Track() const {
  TheSave().LobbyEventLocal->TryAddLobbyEventData(Key());
  auto track = _lobbyEventManager->GetPassTrack(Key());
  if (!track) Raise("LobbyEventPassScroller {} data is null!", Key());  // a damaged record
  return std::move(*track);
}

SignalStream LobbyEventPassSource::Sources() const {
  return Merge(SeasonPassController::GetPassEXP(Key()).value().Values().Signal(),
               SeasonPassController::GetObservablePassReceived(Key()),
               _lobbyEventManager->ObservableCanEarnEventPoint(Key()).Signal(),
               TheSave().LobbyEventLocal->TryAddLobbyEventData(Key())->IsVip.Values().Signal());
}

int LobbyEventPassSource::Exp() const { return _lobbyEventManager->GetEventPoint(Key()); }
TimeSpan LobbyEventPassSource::RemainTime() const { return LobbyEventController::GetRemainTime(Key()); }
bool LobbyEventPassSource::IsRunning() const { return LobbyEventController::CanUseEventPoint(Key()); }
void LobbyEventPassSource::Settle() { _lobbyEventManager->TryStartPastPassRewards(Key()); }

bool LobbyEventPassSource::HasNews() const {
  return LobbyEventController::CanEarnEventPoint(Key()) &&
         _lobbyEventManager->HaveUnreceivedRewardsWithoutVip(Key());
}

void LobbyEventPassSource::Accept(PassSlot slot) {
  SeasonPassController::AcceptReward(Key(), slot.step, slot.isVip);
}

UnreceivedPassRewards LobbyEventPassSource::Unreceived() const {
  return _lobbyEventManager->GetAllUnreceivedPassRewards(Key());
}

bool LobbyEventPassButton::CantEnable() { return !LobbyEventController::CanEarnEventPoint(_lobbyEvent); }
DateTime LobbyEventPassButton::GetEndTime() { return LobbyEventController::GetEventEndTime(_lobbyEvent); }
void LobbyEventPassButton::OnButtonClicked() {
  UIViewController::ShowView(PassSource::Of(*this).PopupName());
}

void OnOffByLobbyEvent::OnWake() {
  _lobbyEventManager->ObservableCanEarnEventPoint(_lobbyEvent).Subscribe(this, [this](bool isOn) {
    Object().SetActive(isOn);
  });
}

void ItemDayOfWeekOnOff::OnWake() {
  CheckCurrent();
  TimeUtil::IntervalDay().Subscribe(this, [this] { CheckCurrent(); });
}

ItemDayOfWeekOnOff::DayOfWeekFlag ItemDayOfWeekOnOff::GetFlagData(int dayOfWeek) {
  return dayOfWeek < 0 || dayOfWeek > 6 ? DayOfWeekFlag::Sunday : static_cast<DayOfWeekFlag>(1 << dayOfWeek);
}

void ItemDayOfWeekOnOff::CheckCurrent() const {
  const DayOfWeekFlag today = GetFlagData(AppUtils::GetGameTime().DayOfWeek());
  Object().SetActive(_dayOfWeek & static_cast<int>(today));
}

}  // namespace Vestra
