#pragma once

#include <array>

#include "core/geometry/vector2i.h"
#include "platform/scenes/scene_object.h"

// What a tutorial draws on the map.
namespace Ostrel {

class Entity;

// A glowing fence along the two rear edges of an entity's footprint.
class EntityHighlighter {
 public:
  // The corners of a footprint around its cell, in pixels of the map: top, left, right and bottom.
  static std::array<platform::Vector3, 4> CalcPos(Vestra::Vector2i cellSize);

  void SetHighlightIfNeeded(const Entity& entity);  // not for a picture far larger than its footprint
  void RemoveHighlight();
  bool IsValid() const { return ScreenRect.width > 0; }
  platform::Rect ScreenRect;  // on the canvas

 private:
  platform::Ref<platform::SceneObject> highlighterHolder;
};

// A pulsing diamond on the cells where the player is to put something.
class PlaceForEntityShow {
 public:
  void SetTo(Vestra::Vector2i center, Vestra::Vector2i size);
  void Deactivate();

 private:
  platform::Ref<platform::SceneObject> borderHolder;
};

}  // namespace Ostrel
