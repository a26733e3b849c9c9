#pragma once

#include <vector>

#include "lobby/events/lobby_event_key.h"
#include "platform/container/need.h"
#include "platform/scenes/component.h"

namespace platform {
class Text;
}

namespace Vestra {

class LobbyEventController;

// A view of something that earns points: an order, a good of the shop, a flower.
struct ICanEarnEventPoint {
  virtual int GetPoint() = 0;  // that it would earn now
  virtual void SetText(int point) = 0;
};

// Says how many points of one event a deed earns. It is away while that event gives none for such deeds.
class CanEarnEventPointView final : public platform::Component {
 public:
  static void Describe(platform::Description<CanEarnEventPointView>);

  LobbyEvent GetLobbyEvent() const { return _lobbyEvent; }
  void SetText(int point);
  void SetApplyMultiple(bool applyMultiple);

 private:
  void OnWake() override;
  void CheckEnable();
  void SetMultiple();
  void SetPointText(int point);

  LobbyEvent _lobbyEvent{};
  LobbyEventEarnType _lobbyEventEarnType{};
  platform::Ref<platform::Text> Text_Point;
  platform::Ref<platform::SceneObject> Go_Multiple;
  std::vector<platform::Ref<platform::Text>> Text_Multiples;

  platform::Need<LobbyEventController> _lobbyEventManager;
  int _point = 10;
  bool _applyMultiple = true;
};

// The badges of all events for one deed: the template Events/PointBadges.
class CanEarnEventPointsObjView final : public platform::Component {
 public:
  static void Describe(platform::Description<CanEarnEventPointsObjView>);

  void SetText(int point) const;  // of all of them
  void SetApplyMultiple(bool applyMultiple) const;

  std::vector<platform::Ref<CanEarnEventPointView>> CanEarnEventPoints;  // all below it
  LobbyEventEarnType lobbyEventEarnType{};

 private:
  void OnInjected() override;
};

}  // namespace Vestra
