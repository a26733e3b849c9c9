#pragma once

#include <string_view>

#include "platform/draw/draw_list.h"

namespace platform {

class SceneObject;

// The places of the map's sorting layers, from the back to the front. Unknown names count as "Default".
int SortingLayerNumber(std::string_view name);
const std::vector<std::string>& SortingLayerNames();

struct Sorting {
  int layer = 0;
  int order = 0;
};

// Something that cameras draw among all the others: by its layer, its order, its depth and its place in the
// tree.
struct IDrawn {
  virtual Sorting GetSorting() const = 0;
  virtual Rect WorldBounds() const = 0;
  // The view leads from the world to the pixels of the target.
  virtual void DrawInWorld(DrawList& list) const = 0;
};

// Whoever is active and drawn stands here, under its object.
namespace DrawnThings {
void Join(const SceneObject& object, const IDrawn& drawn);
void Leave(const SceneObject& object, const IDrawn& drawn);
}  // namespace DrawnThings

}  // namespace platform
