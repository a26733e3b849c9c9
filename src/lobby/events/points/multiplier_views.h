#pragma once

#include "lobby/events/event_widgets.h"
#include "lobby/events/lobby_event_controller.h"

namespace platform {
class Button;
}

namespace Vestra {

// Marks an event whose points can be multiplied, or are.
class CanMultipleEventPointView final : public platform::Component {
 public:
  static void Describe(platform::Description<CanMultipleEventPointView>);

 private:
  void OnWake() override;
  void SetView();

  LobbyEvent _lobbyEvent{};
  std::vector<ObjectRef> _goList;  // the mark of the offer, and that of a running multiplier
  std::vector<TextRef> _textMultiple;
  bool _isSelfActiveDisabled = false;
  platform::Need<LobbyEventController> _lobbyEventManager;
};

// Offers more points for a while for watching a film, and counts that while down.
class MultipleEventPointView final : public platform::Component {
 public:
  static void Describe(platform::Description<MultipleEventPointView>);

 private:
  void OnWake() override;
  void SetView();
  void CountDown();
  platform::Task<> OnWatchAdsButtonClicked();

  LobbyEvent _lobbyEvent{};
  platform::Ref<platform::Button> _btnFree;
  ObjectRef _goRemainTime;
  TextRef _textFree, _textRemainTime, _textMultiple;

  platform::Need<LobbyEventController> _lobbyEventManager;
  MultipleType _multipleType = MultipleType::Cant;
};

}  // namespace Vestra
