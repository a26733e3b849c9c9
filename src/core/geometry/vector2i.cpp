/*
 * Printing, distance and random choice of cells, kept apart from the arithmetic in the header.
 */
#include "core/geometry/vector2i.h"

#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/text/format.h"

namespace Vestra {

DESCRIBE(Vector2i) { FIELDS(x, y); }

// Doubled braces print as single ones.
std::string Vector2i::ToString() const { return platform::Format("{{ {}, {} }}", x, y); }

int Vector2i::Distance(Vector2i first, Vector2i second) {
  // The cast drops the fraction: a length of 1.41 gives 1.
  return static_cast<int>((second - first).ToVector2().Length());
}

Vector2i Vector2i::RandomRange(Vector2i first, Vector2i second) {
  const int x = platform::RandomInt(first.x, second.x);
  return {x, platform::RandomInt(first.y, second.y)};
}

}  // namespace Vestra
