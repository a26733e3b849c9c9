#pragma once

#include <string>
#include <vector>

#include "city/map/streets/path_value.h"
#include "city/map/units/ai/unit_process.h"
#include "core/results/callback.h"

namespace Ostrel {

class ICellLocker;
class PathMap;
class UnitBehaviourBase;

// The brain of a unit: it appears somewhere, and then decides on one step after the other. Its behaviour
// advances it and shows where it is. Positions are array cells of the path map.
class PathMapAI : public platform::Counted {
 public:
  using Vector2i = Vestra::Vector2i;

  struct PrecisePosition {
    platform::Vector2 pos;  // in cells of the map
    float animProgress;     // 0 to 1: which picture shows the unit
  };

  static const std::vector<platform::Ref<PathMapAI>>& all();  // the oldest first

  void Init(UnitBehaviourBase& behaviour);
  virtual void Update();
  virtual void Destroy();

  bool initialSpawn = false;  // it is there at once, without a fade
  float maxSpeed = 0;         // cells a second
  int wantedTurn = Streets::MOVE_FORWARD;

  Vector2i prevPosition() const { return prevPosition_; }
  Vector2i position() const { return position_; }
  Vector2i nextPosition() const { return nextPosition_; }  // where the present step ends
  int moveDirection() const { return moveDirection_; }
  float curSpeed() const { return curSpeed_; }
  virtual PrecisePosition GetPrecisePosition() const;

  // Puts it on a map cell and breaks off what it had begun.
  void SetPosition(Vector2i pos, int direction);
  void TryTurnToDirection(int direction);
  static int CalcDirectionFromVector(Vector2i vec);
  // Mostly straight on, back only out of a dead end; NOWHERE_TO_GO when nothing is allowed.
  int GetTurnDirection(Streets::Directions allowed);

  // It runs in place of the next decision.
  void StartCustomBehaviour(UnitProcess process) { customBehaviour = std::move(process); }
  bool free() const { return !customBehaviour && !isInCustomBehaviour && interactionCooldown < 1; }

  // What it does next. The request, if any, is played at a halt in the middle of the first step.
  virtual UnitProcess Decide(UnitProcess requestStop) = 0;
  virtual UnitProcess FadeIn();
  virtual UnitProcess FadeOut();
  UnitProcess Respawn();
  UnitProcess Despawn();

 protected:
  enum class AnimType { Anim, Condition, Trigger };  // a state, a flag or a trigger of the animator

  PathMapAI();

  virtual void Spawn(bool initial) = 0;
  void SpawnAtPos(Vector2i pos, int direction);  // on a map cell
  void Break();

  UnitProcess Move(int direction, platform::Ptr<ICellLocker> cellLocker = {}, UnitProcess requestStop = {});
  UnitProcess PlayCustomAnim(std::string anim, AnimType type, Vestra::Callback<> middleAction = {});
  virtual void OnAnimationComplete();
  virtual void OnInterrupt();
  bool IsInterrupted() const;

  Streets::PathValue Here() const;

  platform::Ptr<PathMap> map;
  platform::Ref<UnitBehaviourBase> behaviour;
  float moveProgress = 0;
  bool customAnim = false;
  int interactionCooldown = 0;  // in decisions

 private:
  UnitProcess MainLoop();
  void BeginStep(int direction);
  bool AdvanceStep(float seconds);
  void OnAnimationMiddle() { currentMiddleAction(); }

  Vector2i prevPosition_, position_, nextPosition_;
  int moveDirection_ = Streets::DIR_XP;
  float curSpeed_ = 0;
  float unspentTime = 0;  // of this frame
  bool animInProgress = false;
  Vestra::Callback<> currentMiddleAction;
  bool isInCustomBehaviour = false;
  UnitProcess customBehaviour;
  ProcessStack processStack;
};

namespace TemporaryBehaviours {
UnitProcess MoveFasterFor(PathMapAI& ai, int cycles, float speedModifier);  // so many decisions
}

}  // namespace Ostrel
