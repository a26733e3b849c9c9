#pragma once

#include <vector>

#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace platform {

class Graphic;

// What a finger or the mouse does. Positions are pixels from the lower left corner of the screen.
struct PointerEvent {
  int pointer = 0;
  Vector2 position, pressPosition;
  Vector2 delta;             // since the last event; of the wheel: how far it turned
  Ref<SceneObject> pressed;  // the hit object of the press
};

// A component takes part in the kinds of events whose interfaces it has. An event goes to the nearest object
// from the hit one upwards that takes its kind, and there to all components that do.
class IPointerDown {
 public:
  virtual void OnPointerDown(const PointerEvent& event) = 0;

 protected:
  ~IPointerDown() = default;
};
class IPointerUp {  // goes to who got the press
 public:
  virtual void OnPointerUp(const PointerEvent& event) = 0;

 protected:
  ~IPointerUp() = default;
};
class IPointerClick {  // released over what was pressed, without a drag in between
 public:
  virtual void OnPointerClick(const PointerEvent& event) = 0;

 protected:
  ~IPointerClick() = default;
};
class IPointerExit {  // the pointer has left the object
 public:
  virtual void OnPointerExit(const PointerEvent& event) = 0;

 protected:
  ~IPointerExit() = default;
};
class IDrag {
 public:
  virtual void OnBeginDrag(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent& event) = 0;  // only while the pointer moves
  virtual void OnEndDrag(const PointerEvent&) {}

 protected:
  ~IDrag() = default;
};
class IScroll {
 public:
  virtual void OnScroll(const PointerEvent& event) = 0;

 protected:
  ~IScroll() = default;
};

// Finds what lies under the pointers and tells it what they do.
class EventSystem {
 public:
  static constexpr float kDragFrom = 10;  // pixels

  static void FollowInput();  // from now on; again is harmless

  static void Press(int pointer, Vector2 position);
  static void Move(int pointer, Vector2 position);
  static void Release(int pointer, Vector2 position);
  static void Cancel(int pointer);  // the system took the finger away: an end without a click
  static void Scroll(int pointer, Vector2 position, Vector2 turned);

  // The control that was pressed last; a press elsewhere selects none.
  static Ref<SceneObject> Selected();
  static void Select(Ref<SceneObject> object);
  static Event<>& OnSelectionChanged();

  static bool IsOverUi(Vector2 position);
  // What would take a touch there that is meant for the object; empty when nothing is in the way.
  static Ref<SceneObject> InTheWayOf(SceneObject& object, Vector2 position);
  // Everything there that takes touches, the front one first. `hits` is emptied before.
  static void HitAll(Vector2 position, std::vector<Graphic*>& hits);
};

// Tells what pointers do to an object, for those who listen without a class of their own. It takes all kinds,
// so a list around it does not get the drags that begin on it.
class PointerTrigger final : public Component,
                             public IPointerDown,
                             public IPointerUp,
                             public IPointerClick,
                             public IPointerExit,
                             public IDrag {
 public:
  Event<PointerEvent> Down, Up, Click, Exit, BeginDrag, Drag, EndDrag;

 private:
  void OnPointerDown(const PointerEvent& event) override { Down(event); }
  void OnPointerUp(const PointerEvent& event) override { Up(event); }
  void OnPointerClick(const PointerEvent& event) override { Click(event); }
  void OnPointerExit(const PointerEvent& event) override { Exit(event); }
  void OnBeginDrag(const PointerEvent& event) override { BeginDrag(event); }
  void OnDrag(const PointerEvent& event) override { Drag(event); }
  void OnEndDrag(const PointerEvent& event) override { EndDrag(event); }
};

// Only clicks: the list around it still moves with the finger.
class ClickTrigger final : public Component, public IPointerClick {
 public:
  Event<PointerEvent> Click;

 private:
  void OnPointerClick(const PointerEvent& event) override { Click(event); }
};

}  // namespace platform
