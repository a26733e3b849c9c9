/*
 * Supplies what the event views share: texts that follow the saved points, a countdown that closes
 * its popup, short formatted texts and the base of the lobby's event buttons. Such a button starts
 * StartOnEvent whenever it is switched on, and looks at its state again when earning points
 * becomes possible or stops.
 */
#include "lobby/events/event_widgets.h"

#include <cmath>

#include "lobby/events/lobby_event_controller.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "scene/localized_text.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LobbyEventButton) {
  BASE(LobbyColumnButton);
  FIELDS(_lobbyEvent, Text_Point);
}

void FollowPoints(Counted& owner, const TextRef& text, const LobbyEventKey& event) {
  if (!text) return;
  TheSave().LobbyEventLocal->GetEventPoint(event).Subscribe(
      owner, [text](int points) { text->SetText(std::to_string(points)); });
}

void CountDownToEnd(Countdown& countdown, BasePopup& popup, const TextRef& text, LobbyEvent event) {
  const auto closeIfOver = [popup = Ref(popup), event] {
    if (popup->GetView().IsVisible() && !LobbyEventController::CanUseEventPoint(event)) popup->Hide();
  };
  // Time may run out while the popup is not visible, and closeIfOver then does nothing. The
  // repeated call gives it another chance.
  countdown.Start(popup, text, LobbyEventController::GetEventEndTime(event), {popup, closeIfOver},
                  {.repeatsTimeUp = true});
}

std::string MultiplierText(float factor) {
  // The tolerance absorbs float error just above a whole number: 2.0005 reads x2, while 1.5 reads
  // x1.5.
  const bool isWhole = factor - std::trunc(factor) < 0.001f;
  return isWhole ? Format("x{:.0f}", factor) : Format("x{:.1f}", factor);
}

std::string MonthAndDay(DateTime date) {
  return AppUtils::I2Format(Format("Date_InMonth_{}", date.Month()), date.Day());
}

std::string GroupName(std::string_view group) { return AppUtils::I2Format(Format("NameKey_{}", group)); }

void LobbyEventButton::Construct() {
  FollowPoints(*this, Text_Point, _lobbyEvent);
  // The first value is skipped, so TrySetObject runs here only for those that follow.
  _lobbyEventManager->ObservableCanEarnEventPoint().Skip(1).Subscribe(this, [this] { TrySetObject(); });
}

void LobbyEventButton::SetObject(bool onOff) {
  LobbyColumnButton::SetObject(onOff);
  // The base has switched the button by now, so StartOnEvent finds it in its new state.
  if (onOff) StartOnEvent().OwnedBy(this);
}

}  // namespace Vestra
