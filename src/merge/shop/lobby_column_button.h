#pragma once

#include "merge/shop/countdown.h"
#include "platform/loop/task.h"
#include "ui/screens/lobby_hud_button.h"

namespace Vestra {

// A button of the lobby that comes and goes with its feature. It stands in a column, on a copy of the
// template Merge/LobbyColumnDisc. A subclass says when it is away, what a tap does and, if it counts down,
// until when; whenever that may have changed, it calls TrySetObject.
class LobbyColumnButton
    : public platform::Extends<platform::Component, ILobbyHUDButtonTutorial, ILobbyHUDButtonLayout> {
 public:
  static void Describe(platform::Description<LobbyColumnButton>);

  void TrySetObject() override;  // asks CantEnable, and closes or opens the gap in the column
  void SetObject(bool onOff) override;
  void LayoutUpdate() override;
  virtual void OnButtonClicked() = 0;

 protected:
  // Its needs are filled: the place to listen. The first TrySetObject follows by itself.
  virtual void Construct() {}
  virtual platform::DateTime GetEndTime() { return {}; }  // asked each time the button is switched on
  virtual void OnTimeUp() { TrySetObject(); }             // every second from the end on
  virtual TimeForm GetTimeForm() const { return TimeForm::Pack; }

  void StartTimer(platform::DateTime endTime);  // none for an unset one
  void StopTimer() { countdown_.Stop(); }

  platform::Ref<platform::Text> Text_RemainTime;  // may be missing

 private:
  void OnWake() final;
  platform::Task<> LearnPlaces();

  Countdown countdown_;
  platform::DateTime countedTo_;
};

}  // namespace Vestra
