#include "city/map/sorting_layers.h"

#include "core/constants/city_game.h"

namespace Ostrel {

std::string_view Consts::GetSortingLayerName(SortingLayers layer) { return platform::NameOf(layer); }

}  // namespace Ostrel
