/*
 * Files each object under the squares its bounds touch and tells it whether those meet the squares
 * in view. Drag tells only the objects in squares that entered or left the view, while SetVisible
 * tells all. An object's entry in `cullables` and its pointers in `culledMap` must be added and
 * removed together, using the same squares.
 */
#include "city/map/grid/culling.h"

#include <algorithm>
#include <cmath>

#include "city/entities/entity.h"
#include "city/hud/ui_controller.h"
#include "city/map/ground/background.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/windows/window_manager.h"
#include "platform/draw/world/camera.h"

namespace Ostrel {

using namespace platform;
using Vestra::IntRect;
using Vestra::Vector2i;

namespace {

constexpr bool SquaresMeet(const IntRect& a, const IntRect& b) {
  return a.xmin <= b.xmax && b.xmin <= a.xmax && a.ymin <= b.ymax && b.ymin <= a.ymax;
}

// At least one square, even for ground without size, because GetBaseMinMax clamps to count - 1. A
// width of 600 gives 3 squares.
int SquaresFor(float pixels) {
  return std::max(static_cast<int>(std::ceil(pixels / Culling::CullingTileSize)), 1);
}

}  // namespace

Culling::Culling() {
  const Rect& ground = TheMap().Background->Rect;
  corner_ = {ground.x, ground.Top()};
  culledMapWidth = SquaresFor(ground.width);
  culledMapHeight = SquaresFor(ground.height);
  culledMap.resize(static_cast<std::size_t>(culledMapWidth * culledMapHeight));
  // Needs the corner and both counts, so it comes after them.
  view_ = GetMinMax();
  WindowManager& windows = TheWindows();
  windows.OnCameraStop.Add(this, [this] { SetVisible(false); });
  windows.OnCameraStart.Add(this, [this] { SetVisible(true); });
}

IntRect Culling::GetMinMax() const { return GetBaseMinMax(MinMax(TheCamera().Camera().VisibleWorld())); }

// What reaches beyond the ground counts to the squares at its edge.
IntRect Culling::GetBaseMinMax(const MinMax& bounds) const {
  const auto square = [](float pixels, int count) {
    return std::clamp(static_cast<int>(std::floor(pixels / CullingTileSize)), 0, count - 1);
  };
  // World y grows upwards and rows grow downwards from the top, so the signs turn and max.y gives
  // the first row. With the corner at y 1000, bounds from 300 to 700 lie 300 to 700 below it, in
  // rows 1 to 2.
  const Vector2 min = bounds.min.ToVector2() - corner_, max = bounds.max.ToVector2() - corner_;
  return {square(min.x, culledMapWidth), square(-max.y, culledMapHeight), square(max.x, culledMapWidth),
          square(-min.y, culledMapHeight)};
}

std::vector<const ICullable*>& Culling::At(Vector2i square) {
  return culledMap[static_cast<std::size_t>(square.y * culledMapWidth + square.x)];
}

bool Culling::CheckIsInVision(const Entity& entity) const {
  return SquaresMeet(GetBaseMinMax(entity.MakeCullingBounds()), view_);
}

bool Culling::CheckIsInVision(const ICullable& cullable) const {
  return SquaresMeet(GetBaseMinMax(cullable.CullingBounds()), view_);
}

void Culling::AddToCulling(Ref<ICullable> cullable) {
  const MinMax bounds = cullable->CullingBounds();
  if (bounds == MinMax::Zero || cullables.contains(cullable.Get())) return;
  const IntRect squares = GetBaseMinMax(bounds);
  cullables.emplace(cullable.Get(), Filed{cullable, squares});
  ForEachCell(squares, [&](Vector2i square) { At(square).push_back(cullable.Get()); });
  // Told last, when the filing is complete, so that the object may remove or move itself in
  // answer.
  cullable->OnCullingVisible(visible && SquaresMeet(squares, view_));
}

bool Culling::RemoveFromCulling(const Ref<ICullable>& cullable) { return Forget(cullable.Get()); }

bool Culling::Forget(const ICullable* cullable) {
  const auto filed = cullables.extract(cullable);
  if (!filed) return false;
  // Uses the squares noted at filing, since the object's bounds may have changed and would miss
  // some of its pointers.
  ForEachCell(filed.mapped().squares, [&](Vector2i square) { std::erase(At(square), cullable); });
  return true;
}

void Culling::UpdateCulling(Ref<ICullable> cullable, bool check) {
  // The removal runs first in either case; its result matters only with the check.
  if (RemoveFromCulling(cullable) || !check) AddToCulling(std::move(cullable));
}

// The view is updated even while everything is hidden, so SetVisible finds the right one later. If
// the columns in view go from 0-3 to 1-4, only columns 0 and 4 are visited.
void Culling::Drag() {
  const IntRect before = std::exchange(view_, GetMinMax());
  if (before == view_ || !visible) return;
  // Gathered before anyone is told, because an answer may change the lists being walked. An object
  // in several of these squares is told several times.
  std::vector<const ICullable*> concerned;
  for (const auto& [squares, except] : {std::pair(before, view_), std::pair(view_, before)}) {
    ForEachCell(squares, [&](Vector2i square) {
      if (SquaresMeet({square.x, square.y, square.x, square.y}, except)) return;
      concerned.insert(concerned.end(), At(square).begin(), At(square).end());
    });
  }
  Tell(concerned);
}

void Culling::SetVisible(bool value) {
  // Set before telling, as Tell reads it.
  visible = value;
  std::vector<const ICullable*> all;
  for (const auto& [key, filed] : cullables) all.push_back(key);
  Tell(all);
}

// Those who are told may come, go and move meanwhile.
void Culling::Tell(const std::vector<const ICullable*>& concerned) {
  for (const ICullable* key : concerned) {
    // The key is looked up again and not followed as a pointer, since an earlier answer may have
    // removed the object.
    const auto found = cullables.find(key);
    if (found == cullables.end()) continue;
    // A copy, because the call may erase the entry it came from. An entry whose reference has
    // become empty is dropped instead.
    if (const Filed filed = found->second; filed.cullable) {
      filed.cullable->OnCullingVisible(visible && SquaresMeet(filed.squares, view_));
    } else {
      Forget(key);
    }
  }
}

}  // namespace Ostrel
