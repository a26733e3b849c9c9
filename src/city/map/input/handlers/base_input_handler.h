#pragma once

#include "platform/object/math.h"
#include "platform/stream/event.h"

namespace Ostrel {

// What taps, long presses and drags do to one thing of the map.
class BaseInputHandler : public platform::Counted {
 public:
  platform::Event<float> OnLongClickProgressEvent;
  platform::Event<> OnLongClickSuccess, OnLongClickCancelEvent, OnDown;
  platform::Event<bool> OnUp;

  virtual void Down(platform::Vector2) { OnDown(); }  // at this place of the screen
  virtual void Up(bool isDragging) { OnUp(isDragging); }
  virtual void OnClick() {}
  virtual bool OnDragBegin() { return false; }      // false: the camera is dragged instead
  virtual void OnDrag(const platform::Vector3&) {}  // in the world, against the way of the finger
  virtual void OnLongClickBegin() {}
  virtual void OnLongClick(float progress) {
    if (OnLongClickProgressEvent.IsEmpty()) return;
    InvokeOnLongClickProgressEvent(progress);
    if (progress >= 1) OnLongClickSuccess();
  }
  virtual void OnLongClickCancel() { OnLongClickCancelEvent(); }
  virtual void OnDragEnd() {}
  virtual void OnDebugClick() {}
  virtual bool Interact() { return false; }  // whether the tap has done something

  void InvokeOnLongClickProgressEvent(float progress) { OnLongClickProgressEvent(progress); }
};

}  // namespace Ostrel
