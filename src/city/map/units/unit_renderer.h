#pragma once

#include <vector>

#include "city/entities/rendering/cullable.h"
#include "city/map/sorting_layers.h"
#include "platform/object/implements.h"

namespace platform {
class Renderer;
}

namespace Ostrel {

// All renderers of a unit, sorted and culled as one. The first one speaks for them.
class UnitRenderer final : public platform::Implements<ICullable> {
 public:
  explicit UnitRenderer(std::vector<platform::Ref<platform::Renderer>> renderers);

  int SortingOrder() const;
  void SetSortingOrder(int order);
  SortingLayers SortingLayerName() const { return sortingLayerName; }
  void SetSortingLayerName(SortingLayers layer);

  bool Culled() const { return culled; }
  MinMax CullingBounds() const override;
  void OnCullingVisible(bool visible) override;

 private:
  std::vector<platform::Ref<platform::Renderer>> renderers;
  SortingLayers sortingLayerName = SortingLayers::Default;
  bool culled = false;
};

}  // namespace Ostrel
