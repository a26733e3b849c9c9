/*
 * Chooses the routes and colours of what moves over the ground: a location gives its kinds, a kind
 * gives its routes, and one of these is picked at random.
 */
#include "city/config/ground/vectors_db.h"

#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

namespace {

// The list must not be empty, and RandomInt must leave out its upper bound. The result refers into
// the list, which has to outlive it.
const auto& AnyOf(const auto& list) {
  return list[static_cast<std::size_t>(RandomInt(0, static_cast<int>(list.size())))];
}

}  // namespace

const std::array<Color, 5> VectorsDB::ColorList = {Color{0, 0, 1}, Color{0, 1, 0}, Color{0.5f, 0.5f, 0.5f},
                                                   Color{1, 0, 0}, Color{1, 0.92f, 0.016f}};

const std::vector<VectorType>& VectorsDB::DependenceByLocation(std::string_view location) {
  using enum VectorType;
  // Static, because the function returns references to these lists.
  static const std::vector<VectorType> none, city{defTrain, defSki, defSnowBoard, defCar, defWaterBike},
      valley{valleyCar, valleyTrain}, winter{winterTrain}, hills{nagorCar};
  if (location == "def") return city;
  if (location == "valley") return valley;
  if (location == "winter") return winter;
  return location == "nagor" ? hills : none;
}

const std::vector<Route>& VectorsDB::GetVectorsByType(VectorType vectorType) const {
  const auto found = mapVectors.find(vectorType);
  if (found == mapVectors.end()) Raise("there is no way for {}", ToText(vectorType));
  return found->second;
}

const Route& VectorsDB::GetVectorByType(VectorType vectorType) const {
  return AnyOf(GetVectorsByType(vectorType));
}

Color VectorsDB::GetRandomColor() { return AnyOf(ColorList); }

}  // namespace Ostrel
