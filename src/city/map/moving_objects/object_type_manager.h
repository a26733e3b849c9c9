#pragma once

#include <vector>

#include "city/config/ground/map_db.h"
#include "core/time/timer_manager.h"

namespace Ostrel {

class MovingObject;
class MovingObjectsPull;

// An open way: sends off one object of its kind at once, and further ones as time goes by.
class BaseObjectTypeManager final : public platform::Counted {
 public:
  BaseObjectTypeManager(VectorType vt, MovingObjectsPull& pool);

  const VectorType TypeOfVector;

  void Update();
  void Dispose();  // all of them vanish

 private:
  void DoTimer();
  void CreateMovingObject();
  void OnObjectDestroy(MovingObject& obj);

  platform::Ref<MovingObjectsPull> movingObjectsPull;
  std::vector<platform::Ptr<MovingObject>> movingObjects;
  platform::Ptr<Vestra::TimerManager::ITimer> timer;
};

}  // namespace Ostrel
