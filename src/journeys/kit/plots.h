#pragma once

#include <optional>
#include <vector>

#include "core/geometry/vector2i.h"

namespace Ostrel {
class Entity;
}

// Where the town has room for houses and for the streets that they need.
namespace Journeys {

constexpr int pavement = 1001;

bool StandsWell(const Ostrel::Entity& held);
// The nearest place beside a street, with nothing to clear away.
std::optional<Vestra::Vector2i> PlaceFor(const Ostrel::Entity& entity);

// A strip of free ground that begins at a street.
struct Strip {
  Vestra::Vector2i begin, end;
  int room = 0;  // of the ground beside it
};
Strip StripForStreet(const std::vector<Vestra::Vector2i>& hopeless);

}  // namespace Journeys
