#pragma once

#include "lobby/events/event_widgets.h"
#include "lobby/events/lobby_event_controller.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
}

namespace Vestra {

// Writes the points of an event into the text beside it.
class LobbyEventPointText final : public platform::Component {
 public:
  static void Describe(platform::Description<LobbyEventPointText>);

 private:
  void OnWake() override;

  LobbyEvent _lobbyEvent{};
  platform::Need<LobbyEventController> _lobbyEventManager;  // there is a save once it stands
};

// How long an event still lasts, or that it is over.
class LobbyEventTimerView final : public platform::Component {
 public:
  static void Describe(platform::Description<LobbyEventTimerView>);
  void SetKey(std::string key);

 private:
  void OnEnable() override;
  void Refresh();

  TextRef _textTimer;
  ObjectRef _goEnable, _goOver;
  std::string _dataKey;
};

// Stands in the lobby while points can be earned.
class LobbyEventPointButton : public LobbyEventButton {
 public:
  static void Describe(platform::Description<LobbyEventPointButton>);
  bool CantEnable() final { return !CanEarnEventPoint(); }
  void OnButtonClicked() final { ShowPopup(); }

 protected:
  virtual bool CanEarnEventPoint();
  virtual void ShowPopup() = 0;
  platform::DateTime GetEndTime() override;
};

// It gives way to the shop's button once the points can be spent.
class HalloweenPointButton final : public LobbyEventPointButton {
 public:
  static void Describe(platform::Description<HalloweenPointButton>);

 private:
  bool CanEarnEventPoint() override;
  void ShowPopup() override;
  platform::DateTime GetEndTime() override;
  platform::Task<> StartOnEvent() override;
  platform::Task<> TellStory();
};

// Tells how points are earned, and leads to the board.
class LobbyEventPointPopup : public BasePopup {
 public:
  static void Describe(platform::Description<LobbyEventPointPopup>);
  virtual platform::DateTime GetEndTime() const;
  virtual bool CanEarnEventPoint() const { return LobbyEventController::CanEarnEventPoint(); }

 protected:
  void Construct() override;
  virtual void OnHelpButtonClicked() = 0;

  LobbyEvent _lobbyEvent{};

 private:
  void Play();

  TextRef Text_EventPoint;
  platform::Ref<platform::Button> Btn_Help, Btn_Play;
};

class HalloweenPointPopup final : public LobbyEventPointPopup {
 public:
  static void Describe(platform::Description<HalloweenPointPopup>);
  static constexpr const char* ViewName = "HalloweenPoint";
  platform::DateTime GetEndTime() const override;
  bool CanEarnEventPoint() const override { return LobbyEventController::CanEarnEventPoint(_lobbyEvent); }

 private:
  void OnStartShow() override;
  void OnStartHide() override;
  void OnHelpButtonClicked() override;
};

}  // namespace Vestra
