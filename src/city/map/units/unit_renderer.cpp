/*
 * Passes order, layer and visibility on to a group of renderers, and answers for the group from
 * the first of them.
 */
#include "city/map/units/unit_renderer.h"

#include "city/map/map_utils.h"
#include "platform/draw/world/renderer.h"

namespace Ostrel {

using namespace platform;

UnitRenderer::UnitRenderer(std::vector<Ref<Renderer>> all) : renderers(std::move(all)) {
  // Order and bounds are read from front() without a test, so an empty list is refused here.
  if (renderers.empty()) Raise("a unit needs a renderer");
}

int UnitRenderer::SortingOrder() const { return renderers.front()->SortingOrder(); }

void UnitRenderer::SetSortingOrder(int order) {
  for (const Ref<Renderer>& renderer : renderers) renderer->SetSortingOrder(order);
}

void UnitRenderer::SetSortingLayerName(SortingLayers layer) {
  // Kept as well, because the renderers are given only the layer's name.
  sortingLayerName = layer;
  for (const Ref<Renderer>& renderer : renderers) renderer->SetSortingLayer(NameOf(layer));
}

MinMax UnitRenderer::CullingBounds() const { return MinMax(renderers.front()->Bounds()); }

void UnitRenderer::OnCullingVisible(bool visible) {
  culled = !visible;
  for (const Ref<Renderer>& renderer : renderers) {
    if (renderer) renderer->SetEnabled(visible);
  }
}

}  // namespace Ostrel
