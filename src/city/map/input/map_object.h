#pragma once

#include "city/map/sorting_layers.h"
#include "platform/stream/event.h"

namespace Ostrel {

class BaseInputHandler;

ENUM(InputMode, Standard, Building, Feeding);
ENUM(UnselectReason, SelectOther, ClearSelection, Destroy);

// What can be pressed on the map: a component on or above the collider that is hit.
struct IMapObject {
  virtual platform::Ref<BaseInputHandler> InputHandler() const = 0;
  virtual SortingLayers SortingLayerName() const = 0;
  virtual int SortingOrder() const = 0;

 protected:
  ~IMapObject() = default;
};

// A button that lies on the map.
struct IClickableObject {
  virtual void Click() = 0;

 protected:
  ~IClickableObject() = default;
};

// At most one is selected at a time.
struct ISelectable {
  platform::Event<> OnSelected, OnUnSelected;

  virtual bool Select() = 0;  // it may refuse
  virtual void SelectAgain() = 0;
  virtual void UnSelect(UnselectReason reason) = 0;

 protected:
  ~ISelectable() = default;
};

struct IBuildingModeClickHandler {
  virtual void OnBuildingModeClick() = 0;

 protected:
  ~IBuildingModeClickHandler() = default;
};

}  // namespace Ostrel
