/*
 * Keeps a lobby button in step with its feature: TrySetObject asks CantEnable, SetObject switches
 * the button and its countdown, and the column is laid out anew when that changes.
 */
#include "merge/shop/lobby_column_button.h"

#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/layout.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LobbyColumnButton) {
  BASE(Component);
  FIELDS(Text_RemainTime);
}

void LobbyColumnButton::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, [this] { OnButtonClicked(); });
  Construct();
  TrySetObject();
}

void LobbyColumnButton::TrySetObject() {
  const bool wasOn = Object().IsSwitchedOn(), isOn = !CantEnable();
  SetObject(isOn);
  if (wasOn != isOn) LayoutUpdate();
}

// While something covers the lobby the button stays away: the lobby brings it along when it comes back.
void LobbyColumnButton::SetObject(bool onOff) {
  if (!onOff || Object().Find<LobbyHUDButton>()->IsShowed()) Object().SetActive(onOff);
  if (!onOff) return;
  const DateTime end = GetEndTime();
  // A countdown to the same end keeps running. This matters because the default OnTimeUp comes
  // back here every second.
  if (!countdown_.IsRunning() || end != countedTo_) StartTimer(end);
}

void LobbyColumnButton::StartTimer(DateTime endTime) {
  countedTo_ = endTime;
  // An unset end means no countdown, and stops one left from before.
  if (endTime == DateTime()) return StopTimer();
  countdown_.Start(*this, Text_RemainTime, endTime, {this, [this] { OnTimeUp(); }},
                   {.form = GetTimeForm(), .repeatsTimeUp = true});
}

void LobbyColumnButton::LayoutUpdate() { LearnPlaces().OwnedBy(this); }

Task<> LobbyColumnButton::LearnPlaces() {
  const Ref<SceneObject> column = Object().Parent();
  if (!column || !column->Find<VerticalGroup>()) co_return;
  MarkLayout(*column);
  co_await NextFrame();
  // The column may have gone during the awaited frame, so it is checked again.
  if (!column) co_return;
  RebuildLayout();
  // Hidden buttons are included in the search, but only those shown learn their new place.
  for (const auto& button : column->FindAllBelow<LobbyHUDButton>(Inactive::Include)) {
    if (button->IsShowed()) button->UpdateInitPos();  // the others are on their way off the screen
  }
}

}  // namespace Vestra
