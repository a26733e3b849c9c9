#pragma once

#include <array>

#include "city/config/ground/map_db.h"

namespace Ostrel {

// What moves over the ground of each location.
class VectorsDB final : public platform::Counted {
 public:
  explicit VectorsDB(Routes routes) : mapVectors(std::move(routes)) {}

  Routes mapVectors;
  static const std::array<platform::Color, 5> ColorList;

  static const std::vector<VectorType>& DependenceByLocation(std::string_view location);  // empty for others
  static constexpr std::string_view GetObjectByType(VectorType) { return "base_path"; }

  // A kind without ways raises.
  const std::vector<Route>& GetVectorsByType(VectorType vectorType) const;
  const Route& GetVectorByType(VectorType vectorType) const;  // any of them
  static platform::Color GetRandomColor();
};

}  // namespace Ostrel
