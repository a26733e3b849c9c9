#pragma once

#include "city/config/ground/map_db.h"
#include "platform/stream/event.h"

namespace Ostrel {

// Named as the pictures are, where "w" lies towards +x of the world.
ENUM(DirectionsFull, n, s, w, e, ne, nw, se, sw);

// Something that runs along a way of world points, and leaves the map at its end.
class MovingObject : public platform::Counted {
 public:
  // Of the class that the kind calls for; a kind without one raises. The way has two points at least.
  static platform::Ptr<MovingObject> Create(VectorType vtType, Route way);

  const VectorType vtType;
  platform::Event<MovingObject&> OnUpdatePosition, OnDestroy;
  platform::Event<DirectionsFull> OnUpdateDirection;

  platform::Vector2 curPos() const { return curPos_; }
  DirectionsFull CurDirection() const { return direction_; }
  int CurIndex() const { return pIndex; }       // the segment
  float CurPercent() const { return timeCur; }  // 0 to 1 on it

  void Update();
  void Destroy() { OnDestroy(*this); }

  static DirectionsFull ParseDirection(platform::Vector2 from, platform::Vector2 to);      // a diagonal
  static DirectionsFull ParseFullDirection(platform::Vector2 from, platform::Vector2 to);  // one of eight

 protected:
  MovingObject(VectorType vtType, Route way);
  void OnMade() override;

  virtual float GetSpeed() const = 0;  // share of the present segment in a second
  // Unless it says otherwise it keeps the direction of its first segment.
  virtual void OnSegment(platform::Vector2 /*from*/, platform::Vector2 /*to*/) {}
  float SegmentLength() const { return platform::Distance(lastTarget, target); }

  DirectionsFull direction_;

 private:
  bool SetTargetsToLerp();  // false at the end of the way
  bool GetNextStep();

  Route way;
  int pIndex = 0;
  platform::Vector2 curPos_, lastTarget, target;
  float timeCur = 0;
  bool isCome = false;
};

// Takes the same time for every segment, however long.
class CarMObject final : public MovingObject {
 public:
  CarMObject(VectorType vtType, Route way) : MovingObject(vtType, std::move(way)) {}

 private:
  float GetSpeed() const override;
};

// Comes from either end, brakes for the station at the end of its first segment, and pulls out again.
class TrainMObject final : public MovingObject {
 public:
  TrainMObject(VectorType vtType, Route way);

 private:
  float GetSpeed() const override;
};

// Skiers and water bikes: at an even speed, and looking where they go.
class MObjectWithOffset final : public MovingObject {
 public:
  MObjectWithOffset(VectorType vtType, Route way) : MovingObject(vtType, std::move(way)) {}

 private:
  float GetSpeed() const override;
  void OnSegment(platform::Vector2 from, platform::Vector2 to) override;
};

}  // namespace Ostrel
