#pragma once

#include <optional>

#include "city/map/input/input_manager_middle_man.h"
#include "platform/scenes/component.h"

namespace Ostrel {

class CameraBehaviour;
class Entity;

// Turns fingers and the mouse into taps, long presses, drags and zooms of the map. What these do to a thing
// is the business of its input handler.
class InputManager : public platform::Component, public MapInputEvents {
 public:
  static constexpr float SHORT_CLICK_TIME = .25f;  // until a press shows that it may become a long one
  static constexpr float LONG_CLICK_TIME = .32f;   // from then until it is one, and no tap any more

  void Init();

  bool BlockInput = false;                                        // the back key works all the same
  platform::Event<platform::Ref<IMapObject>, float> OnLongClick;  // how far it has come, 0 to 1
  platform::Event<platform::Ref<IMapObject>> OnMouseUp;

  Ostrel::InputMode InputMode() const { return inputMode; }
  void FeedingModeOn() { SetInputMode(InputMode::Feeding); }
  virtual void OnBuildingModeOn();
  virtual void OnBuildingModeOff();
  bool HaveSomethingInHand() const;
  // Something on the canvas has left this place over the map. A tap that comes now was meant for it.
  void NoteLeft(platform::Vector2 place) { answered_ = {place, platform::GameTime()}; }

  void SelectObject(platform::Ref<ISelectable> selectable);  // none clears the selection
  void UnselectObject(UnselectReason reason);
  // Something on the canvas, pressed at this place, drags the object until it is let go.
  void DragByHandle(platform::Ref<IMapObject> object, platform::Vector2 from);

  // How far the camera goes when something is held at this place of the view, 0 to 1, for so long.
  static platform::Vector2 EdgeScroll(platform::Vector2 place, float seconds);

 protected:
  virtual void OnClearSelection() {}  // at each new press
  virtual bool CanClickOnMapObject(Entity&) { return true; }
  virtual bool CheckBackgroundClick() { return true; }  // false: it has dealt with the tap

  platform::Vector2 PointerInWorld() const;
  // He has tapped a thing of the map there a moment ago. An impatient second tap isn't meant for what lies
  // behind it, though it may have made way, as a bubble does for a bar.
  bool WasSomethingHere() const;
  platform::Ref<CameraBehaviour> cameraBehaviour;

 private:
  struct Press {
    double time = 0;
    platform::Vector2 start;
    bool overUI = false;
    platform::Ref<IMapObject> mapObject = {};
    platform::Ref<IClickableObject> clickable = {};
    bool isCarried = false;                  // the thing in hand, and not only lifted
    std::optional<double> atEdgeSince = {};  // with it
    bool dragging = false, isDragEntity = false, longClickBegun = false, longClick = false;
  };
  struct Answered {
    platform::Vector2 place;
    double at;
  };
  struct Pinch {
    float zoomFactor;        // the camera's size times the distance of the fingers
    platform::Vector2 held;  // the point of the world between them
    bool overZoomed = false;
  };

  void OnLateUpdate() override;
  void SetInputMode(Ostrel::InputMode mode);
  void OnEntityRemove(Entity& entity);

  void WhileHeld(bool overUI);
  void BeginPress(bool overUI);
  bool HasLeftItsPlace() const;
  void StartDrag();
  void Drag();
  void ScrollAtEdge();
  void HoldStill();
  void CancelLongClick();
  void EndPress();
  void Release();
  void Tap();
  bool TapObject();
  void MapClickAction(platform::Ref<IMapObject> pressedObject);
  bool MayBeClicked(const platform::Ref<IMapObject>& object);

  void PinchOn();
  void EndPinch();
  void TurnWheel();

  std::optional<Press> press_;
  std::optional<Answered> answered_;  // the last tap on a thing of the map
  std::optional<Pinch> pinch_;
  std::optional<double> lastNotch_;  // while the wheel is turning
  platform::Vector2 oldMousePosition, oldWorldPosition;
  double lastTimePositionUpdated = 0;
  bool overZoomedInProgress = false;
  platform::Ref<ISelectable> selected;
  bool selectionProcessedByCode = false;  // then the release leaves the selection alone
  Ostrel::InputMode inputMode = InputMode::Standard;
};

}  // namespace Ostrel
