#pragma once

#include "city/map/input/map_object.h"
#include "core/geometry/vector2i.h"

namespace Ostrel {

class InputManager;

// What a touch of the map can tell.
struct MapInputEvents {
  platform::Event<> OnZoomStart, OnZoomFinish, OnAnyClick, OnBackButtonEvent;
  platform::Event<platform::Ref<IMapObject>, Vestra::Vector2i> OnMapClick;  // on what, if anything; the cell
  platform::Event<Vestra::Vector2i> OnBackgroundClick;                      // the pixel of the world
  platform::Event<Ostrel::InputMode> OnInputModeChanged;
  platform::Event<platform::Ref<IMapObject>> OnLongClickBeginEvent, OnLongClickCancelEvent;
};

// Each location has an input manager of its own; this one stays, and so do its listeners. Before the first
// location the mode is the standard one, and orders do nothing.
class InputManagerMiddleMan final : public platform::Counted, public MapInputEvents {
 public:
  void Setup(InputManager& manager);

  Ostrel::InputMode InputMode() const;
  void FeedingModeOn();
  void OnBuildingModeOn();
  void OnBuildingModeOff();

  bool HaveSomethingInHand() const;
  bool BlockInput() const;
  void SetBlockInput(bool block);

  void SelectObject(platform::Ref<ISelectable> obj);
  void UnselectObject(UnselectReason unselectReason);

 private:
  platform::Ref<InputManager> inputManager;
};

InputManagerMiddleMan& MapInput();  // that of the main controller

}  // namespace Ostrel
