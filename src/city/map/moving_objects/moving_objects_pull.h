#pragma once

#include <vector>

#include "city/config/ground/map_db.h"

namespace Ostrel {

class MObjectBehaviour;

// The views of moving objects. None is ever destroyed; one that serves again keeps its pictures.
class MovingObjectsPull final : public platform::Counted {
 public:
  MObjectBehaviour& GetBehaviour(VectorType type);

 private:
  std::vector<platform::Ref<MObjectBehaviour>> listOfObjects;
};

}  // namespace Ostrel
