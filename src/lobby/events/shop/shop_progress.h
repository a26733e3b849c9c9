#pragma once

#include "lobby/events/event_widgets.h"

namespace platform {
class ShineEffect;
class Slider;
}  // namespace platform

namespace Vestra {

// Shows while the player has the points for something.
class RedDotLobbyEventShopView final : public platform::Component {
 public:
  static void Describe(platform::Description<RedDotLobbyEventShopView>);

 private:
  void OnWake() override;
  void Refresh();

  LobbyEvent _lobbyEvent{};
  std::string _groupKey;  // empty: in any group
  platform::Need<LobbyEventController> _lobbyEventManager;
};

// How many decorations of a group were bought, with a gift on the bar for each reward level.
class SliderLobbyEventShopView final : public platform::Component {
 public:
  static void Describe(platform::Description<SliderLobbyEventShopView>);

  void SetGroup(std::string group) { _groupKey = std::move(group); }
  void SetSlider();
  void SetSlider(LobbyEvent lobbyEvent);
  void UpdateSlider();  // after a purchase: it moves, and a gift that is reached lights up

 private:
  void OnEnable() override;
  platform::Slider& Bar() const;
  void SetText() const;
  void PlaceRewards();
  void SetRewardsOnOff(bool withEffect) const;

  LobbyEvent _lobbyEventType{};
  std::string _groupKey;
  bool _updateOnEnable = false;
  std::vector<ObjectRef> _goRewardOnList, _goRewardOffList, _goEffectList;  // by level
  std::vector<ObjectRef> _goRewardPosList;                                  // the two ends of the bar
  platform::Ref<platform::ShineEffect> _uiShiny;
  TextRef _textCount;
  ObjectRef _goComplete;
  platform::Vector2 _defaultSize{100, 100}, _maxLevelSize{116, 136};

  platform::Need<LobbyEventController> _lobbyEventManager;
  std::size_t levelsShown_ = 0;
};

}  // namespace Vestra
