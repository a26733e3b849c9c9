#pragma once

#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/scenes/component.h"
#include "ui/sound/sounds.h"

// What is only there during an event, or only outside of it, and may bring music along.
namespace Vestra {

class LobbyEventController;

class DuringEventPeriodView final : public platform::Component {
 public:
  static void Describe(platform::Description<DuringEventPeriodView>);

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void SetOnOff(bool on);

  LobbyEvent _lobbyEvent{};
  BGM _playedBGM = BGM::None;
  bool onOff = true;  // false: it shows outside of the event
  platform::NeedIfAny<LobbyEventController> _lobbyEventManager;
};

// For the title screen, which comes before the tables: it knows the dates by itself.
class DuringJustEventPeriodView : public platform::Component {
 public:
  static void Describe(platform::Description<DuringJustEventPeriodView>);
  virtual bool CheckPeriod(LobbyEvent event) const;

 protected:
  virtual bool IsEventPointDate(LobbyEvent event) const;
  virtual bool IsOpenedEvent(LobbyEvent event) const;

 private:
  void OnWake() override { Refresh(); }
  void OnEnable() override { Refresh(); }
  void OnDisable() override;
  void Refresh();

  LobbyEvent _lobbyEvent{};
  BGM _playedBGM = BGM::None;
  bool onOff = true;
  bool fromTitle = false;
};

// Only in some hours of these days.
class DuringJustEventPeriodTimeView final : public DuringJustEventPeriodView {
 public:
  static void Describe(platform::Description<DuringJustEventPeriodTimeView>);
  bool CheckPeriod(LobbyEvent event) const override;

  int startTime = 0, endTime = 0;  // hours of the day, also across midnight; both 0: all day

 private:
  bool IsEventPointDate(LobbyEvent event) const override;
  bool IsOpenedEvent(LobbyEvent event) const override;
  bool IsOnTime() const;
};

}  // namespace Vestra
