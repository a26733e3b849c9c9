#pragma once

#include "core/geometry/vector2i.h"
#include "platform/object/counted.h"

namespace Ostrel {

class PathMap;

// Reserves what a step needs. All cells are array cells.
class ICellLocker : public platform::Counted {
 public:
  virtual bool Lock(Vestra::Vector2i pos) = 0;  // false: the unit must wait, and ask again
  virtual bool IsLocked(Vestra::Vector2i pos) const;
  virtual void Dispose() = 0;  // gives back what it holds

 protected:
  explicit ICellLocker(PathMap& map);

  platform::Ptr<PathMap> map;
};

// Holds the cell that the car drives into, and the one that it leaves.
class CarCellLocker final : public ICellLocker {
 public:
  explicit CarCellLocker(PathMap& map) : ICellLocker(map) {}

  bool Lock(Vestra::Vector2i pos) override;
  void Dispose() override;

 private:
  Vestra::Vector2i pos1 = Vestra::Vector2i::invalid, pos2 = Vestra::Vector2i::invalid;  // the newer first
};

// Holds both lanes for one crossing.
class PedestrianCellLocker final : public ICellLocker {
 public:
  PedestrianCellLocker(Vestra::Vector2i pos1, Vestra::Vector2i pos2, PathMap& map)
      : ICellLocker(map), pos1(pos1), pos2(pos2) {}
  // The first step may outlast a crossing that was broken off, and lock the lanes after it.
  ~PedestrianCellLocker() override { Dispose(); }

  bool Lock(Vestra::Vector2i) override;
  void Dispose() override;

 private:
  Vestra::Vector2i pos1, pos2;
  bool locked = false;
};

// The monster never waits. Cars wait for it.
class GodzillaCellLocker final : public ICellLocker {
 public:
  explicit GodzillaCellLocker(PathMap& map) : ICellLocker(map) {}

  bool Lock(Vestra::Vector2i pos) override;
  bool IsLocked(Vestra::Vector2i pos) const override;
  void Dispose() override;

 private:
  Vestra::Vector2i locked = Vestra::Vector2i::invalid;
};

}  // namespace Ostrel
