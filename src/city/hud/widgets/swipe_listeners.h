#pragma once

#include <map>

#include "platform/object/enum.h"
#include "platform/scenes/component.h"
#include "platform/ui/input/event_system.h"

namespace Ostrel {

ENUM(SwipeDir, Up, Right, Down, Left);

// Tells which way a finger has swept.
class SwipeListener : public platform::Component {
 public:
  static void Describe(platform::Description<SwipeListener>);
  static constexpr float SWIPE_THRESHOLD = 25, SWIPE_COOLDOWN = 0.1f;

  platform::Event<> OnTouchBegan;
  platform::Event<bool> OnTouchEnded;  // whether it was the last one
  platform::Event<SwipeDir> OnSwipe;

  bool Interactable() const { return interactable; }
  void SetInteractable(bool value);  // a change drops the touches that are down

 protected:
  void BeginTouch(int id, platform::Vector2 position);
  void EndTouch(int id, platform::Vector2 position);
  void CancelTouch(int id) { positionsById.erase(id); }
  void OnDisable() override { positionsById.clear(); }

 private:
  float swipeThreshold = SWIPE_THRESHOLD;  // pixels
  double lastSwipeTime = -SWIPE_COOLDOWN;
  bool interactable = true;
  std::map<int, platform::Vector2> positionsById;
};

// Anywhere on the screen, by finger or mouse.
class ScreenSwipeListener final : public SwipeListener {
 public:
  static void Describe(platform::Description<ScreenSwipeListener>);

 private:
  void OnEnable() override;
};

// Beginning on its own object.
class UISwipeListener final : public SwipeListener,
                              public platform::IPointerDown,
                              public platform::IPointerUp {
 public:
  static void Describe(platform::Description<UISwipeListener>);

 private:
  void OnPointerDown(const platform::PointerEvent& event) override {
    BeginTouch(event.pointer, event.position);
  }
  void OnPointerUp(const platform::PointerEvent& event) override { EndTouch(event.pointer, event.position); }
};

}  // namespace Ostrel
