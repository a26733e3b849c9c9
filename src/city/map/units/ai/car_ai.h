#pragma once

#include <span>

#include "city/map/units/ai/path_map_ai.h"

namespace Ostrel {

class CarCellLocker;

// Keeps to the right lane of the 2 x 2 road tiles, and decides anew where it enters each.
class PathMapAICar : public PathMapAI {
 public:
  PathMapAICar();

  void Destroy() override;
  UnitProcess Decide(UnitProcess requestStop) override;
  // A car runs from border to border of its cells, round corners on a quarter circle. Its progress is its
  // heading.
  PrecisePosition GetPrecisePosition() const override;

  // The share of a full turn, beginning at +y.
  static float GetDirectionAnim(int direction);

 protected:
  using Manuever = std::span<const int>;  // the turn before each of its steps
  static Manuever ManueverOf(int turn);

  void Spawn(bool initial) override;
  UnitProcess PerformManuever(Manuever manuever, UnitProcess requestStop);

  platform::Ptr<CarCellLocker> locker;

 private:
  int currentTurn = Streets::MOVE_FORWARD;  // of the present step
};

// A car that may also hover over open ground. It steers round others, and now and then jumps elsewhere.
class PathMapAIUfoCar final : public PathMapAICar {
 public:
  UnitProcess Decide(UnitProcess requestStop) override;

 private:
  UnitProcess Teleport();
  int GetTurn(Streets::PathValue path, Streets::Directions mask);
  Streets::Directions GetLockedDirection() const;
  unsigned GetManueverDirection(Vector2i pos) const;  // a bit for each turn that has room
  bool IsLockedManuever(Vector2i pos, Manuever manuever) const;

  double lastRespawnTime = 0;
};

}  // namespace Ostrel
