#include "lobby/events/points/point_badges.h"

#include "lobby/events/event_widgets.h"
#include "lobby/events/lobby_event_controller.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_log.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;

DESCRIBE(CanEarnEventPointView) {
  BASE(Component);
  FIELDS(_lobbyEvent, _lobbyEventEarnType, Text_Point, Go_Multiple, Text_Multiples);
}
DESCRIBE(CanEarnEventPointsObjView) {
  BASE(Component);
  FIELDS(lobbyEventEarnType);
}

void CanEarnEventPointView::OnWake() {
  const LobbyEventKey key = _lobbyEvent;
  if (!LobbyEventController::GetEventData(key))
    return AppUtils::Error(Format("Failed to connect {} from CanEarnEventPointView!", ToText(_lobbyEvent)));
  if (const auto holder = Object().Parent()->Find<CanEarnEventPointsObjView>())
    _lobbyEventEarnType = holder->lobbyEventEarnType;
  _lobbyEventManager->ObservableCanEarnEventPoint(key, _lobbyEventEarnType).Subscribe(this, [this] {
    CheckEnable();
  });
  Receive<MultipleTimeUpdateMsg>()
      .Filter([key](const MultipleTimeUpdateMsg& update) { return update.EventKey == key; })
      .Subscribe(this, [this] { SetMultiple(); });
  SetText(_point);
}

void CanEarnEventPointView::SetText(int point) {
  _point = point;
  CheckEnable();
  SetPointText(point);
  SetMultiple();
}

void CanEarnEventPointView::SetApplyMultiple(bool applyMultiple) {
  _applyMultiple = applyMultiple;
  SetMultiple();
}

void CanEarnEventPointView::CheckEnable() {
  Object().SetActive(_point >= 1 &&
                     LobbyEventController::CanEarnEventPoint(_lobbyEvent, _lobbyEventEarnType));
}

void CanEarnEventPointView::SetPointText(int point) {
  const auto event = LobbyEventController::GetEventData(_lobbyEvent);
  if (event)
    Text_Point->SetText(Format("{}{}", event->EventType == LobbyEventType::EventPass ? '+' : 'x', point));
}

void CanEarnEventPointView::SetMultiple() {
  const auto event = LobbyEventController::GetEventData(_lobbyEvent);
  if (!Go_Multiple || !event) return;
  Go_Multiple->SetActive(_applyMultiple && event->MultipleValue > 1 &&
                         _lobbyEventManager->GetCurrentMultipleType(_lobbyEvent) != MultipleType::Free);
  for (const auto& text : Text_Multiples) text->SetText(MultiplierText(event->MultipleValue));
}

void CanEarnEventPointsObjView::OnInjected() {
  CanEarnEventPoints = Object().FindAllBelow<CanEarnEventPointView>(Inactive::Include);
}

void CanEarnEventPointsObjView::SetText(int point) const {
  for (const auto& badge : CanEarnEventPoints) badge->SetText(point);
}

void CanEarnEventPointsObjView::SetApplyMultiple(bool applyMultiple) const {
  for (const auto& badge : CanEarnEventPoints) badge->SetApplyMultiple(applyMultiple);
}

}  // namespace Vestra
