/*
 * Hands renderers their layer by name, taken from the enumerator through NameOf, so both functions
 * here agree on the names.
 */
#include "city/map/sorting_layers.h"

#include "core/constants/city_game.h"
#include "platform/draw/world/renderer.h"

namespace Ostrel {

std::string_view Consts::GetSortingLayerName(SortingLayers layer) { return platform::NameOf(layer); }

void SortInto(platform::Renderer& renderer, SortingLayers layer, int order) {
  renderer.SetSortingLayer(platform::NameOf(layer));
  renderer.SetSortingOrder(order);
}

}  // namespace Ostrel
