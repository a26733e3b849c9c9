#pragma once

#include <string>
#include <vector>

#include "lobby/events/lobby_event_key.h"
#include "merge/shop/lobby_column_button.h"
#include "platform/loop/time.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/stream.h"

// What the views of all events have in common.
namespace Vestra {

class BasePopup;
class LobbyEventController;

using ObjectRef = platform::Ref<platform::SceneObject>;
using TextRef = platform::Ref<platform::Text>;

// Templates leave out what they have no use for.
inline void ShowIf(const ObjectRef& object, bool shown) {
  if (object) object->SetActive(shown);
}
template <class T>
  requires std::is_base_of_v<platform::Component, T>
void ShowIf(const platform::Ref<T>& component, bool shown) {
  if (component) component->Object().SetActive(shown);
}
template <class T>
void ShowIf(const std::vector<T>& all, bool shown) {
  for (const T& one : all) ShowIf(one, shown);
}

void FollowPoints(platform::Counted& owner, const TextRef& text, const LobbyEventKey& event);
// And closes the popup once the event's points can't be spent any more.
void CountDownToEnd(Countdown& countdown, BasePopup& popup, const TextRef& text, LobbyEvent event);
std::string MultiplierText(float factor);          // "x2", "x1.5"
std::string MonthAndDay(platform::DateTime date);  // in the player's language
std::string GroupName(std::string_view group);

// A button of the lobby that belongs to one event. It looks again whenever that may have begun or ended.
class LobbyEventButton : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<LobbyEventButton>);
  void SetObject(bool onOff) override;

 protected:
  void Construct() override;
  virtual platform::Task<> StartOnEvent() { co_return; }  // each time that it is switched on

  LobbyEvent _lobbyEvent{};
  TextRef Text_Point;
  platform::Need<LobbyEventController> _lobbyEventManager;
};

}  // namespace Vestra
