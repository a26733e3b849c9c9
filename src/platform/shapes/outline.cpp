/*
 * Answers whether closed lines hold a point or touch each other. Both questions first compare
 * bounds, which is cheap, and then walk the edges of all paths together, which is what turns an
 * inner path into a hole. Points on an edge belong to the outline, so each comparison with zero or
 * with a bound has to keep its equal case.
 */
#include "platform/shapes/outline.h"

#include <algorithm>
#include <cmath>

namespace platform {

namespace {

struct Edge {
  Vector2 from, to;
};

// Stops at the first edge for which the deed gives true. The edge from the last point back to the
// first comes first; a path of one point gives an edge without length.
template <class Deed>
bool AnyEdge(const std::vector<Path>& paths, Deed deed) {
  for (const Path& path : paths) {
    for (std::size_t i = 0, before = path.size() - 1; i < path.size(); before = i++) {
      if (deed(Edge{path[before], path[i]})) return true;
    }
  }
  return false;
}

// Positive when the point is left of the edge, 0 on its endless line: from (0, 0) to (2, 0), the
// point (1, 1) gives 2.
float Side(const Edge& edge, Vector2 point) {
  const Vector2 along = edge.to - edge.from, away = point - edge.from;
  return along.x * away.y - along.y * away.x;
}

bool IsInBox(const Edge& edge, Vector2 point) {
  const Vector2 min = Min(edge.from, edge.to), max = Max(edge.from, edge.to);
  return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
}

bool Meet(const Edge& a, const Edge& b) {
  const float b1 = Side(a, b.from), b2 = Side(a, b.to), a1 = Side(b, a.from), a2 = Side(b, a.to);
  if (((b1 > 0 && b2 < 0) || (b1 < 0 && b2 > 0)) && ((a1 > 0 && a2 < 0) || (a1 < 0 && a2 > 0))) return true;
  // An end of one edge lies on the other. This also finds edges along the same line, for which all
  // four sides are 0.
  return (b1 == 0 && IsInBox(a, b.from)) || (b2 == 0 && IsInBox(a, b.to)) ||
         (a1 == 0 && IsInBox(b, a.from)) || (a2 == 0 && IsInBox(b, a.to));
}

bool Apart(const Rect& a, const Rect& b) {
  return a.Right() < b.x || b.Right() < a.x || a.Top() < b.y || b.Top() < a.y;
}

}  // namespace

Outline::Outline(std::vector<Path> paths) : paths_(std::move(paths)) {
  // Without empty paths, front() is valid on every path that is left.
  std::erase_if(paths_, [](const Path& path) { return path.empty(); });
  if (paths_.empty()) return;
  Vector2 min = paths_.front().front(), max = min;
  for (const Path& path : paths_) {
    for (const Vector2 point : path) min = Min(min, point), max = Max(max, point);
  }
  bounds_ = Rect::Between(min, max);
}

Outline Outline::Circle(Vector2 center, float radius) {
  // The corners lie on the circle, so the middle of a side is about 0.5% of the radius inside it.
  constexpr int kCorners = 32;
  Path path;
  for (int i = 0; i < kCorners; ++i) {
    const float angle = 2 * kPi * i / kCorners;
    path.push_back(center + Vector2(std::cos(angle), std::sin(angle)) * radius);
  }
  return Outline({std::move(path)});
}

bool Outline::Contains(Vector2 point) const {
  if (IsEmpty() || Apart(bounds_, Rect::Between(point, point))) return false;
  bool isInside = false;
  const bool isOnEdge = AnyEdge(paths_, [&](const Edge& edge) {
    const float side = Side(edge, point);
    if (side == 0 && IsInBox(edge, point)) return true;
    const bool crosses = (edge.from.y > point.y) != (edge.to.y > point.y);
    // Counts the edges that pass at a larger x than the point; an odd number means inside. In a
    // box of 0 to 10 with a hole of 3 to 7, (8, 5) meets one and (5, 5) meets two.
    if (crosses && (side > 0) == (edge.to.y > edge.from.y)) isInside = !isInside;
    return false;
  });
  return isOnEdge || isInside;
}

bool Outline::Touches(const Outline& other) const {
  if (IsEmpty() || other.IsEmpty() || Apart(bounds_, other.bounds_)) return false;
  const bool edgesMeet = AnyEdge(paths_, [&](const Edge& mine) {
    return AnyEdge(other.paths_, [&](const Edge& theirs) { return Meet(mine, theirs); });
  });
  if (edgesMeet) return true;
  // With no edges meeting, a path lies wholly inside or wholly outside the other outline, so one
  // point of it is enough. Either outline may be the outer one.
  const auto holdsOneOf = [](const Outline& outer, const Outline& inner) {
    return std::ranges::any_of(inner.paths_, [&](const Path& path) { return outer.Contains(path.front()); });
  };
  return holdsOneOf(*this, other) || holdsOneOf(other, *this);
}

}  // namespace platform
