#pragma once

namespace Ostrel {

struct MinMax;

// What the map hides while it is off the screen.
struct ICullable {
  virtual MinMax CullingBounds() const = 0;  // MinMax::Zero: it is always shown
  virtual void OnCullingVisible(bool visible) = 0;

 protected:
  ~ICullable() = default;
};

}  // namespace Ostrel
