#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "city/config/ground/map_db.h"

namespace Ostrel {

class BaseCheckerMObject;
class BaseObjectTypeManager;
class MovingObjectsPull;

// The trains, cars, skiers and water bikes that follow a fixed way, each kind while its buildings allow it.
class MovingObjectsManager final : public platform::Counted {
 public:
  MovingObjectsManager();

  void LoadLocation(std::string_view locationId);  // after every load
  void Update();                                   // every frame

 private:
  void CheckVectorType(VectorType vt);
  void ConnectBuildingToManager(int entityId, VectorType type);             // while it works
  void ConnectProdctionToManager(std::span<const int> ids, VectorType vt);  // once all are built
  void AddNewWay(VectorType type);
  void CloseWay(VectorType type);

  std::vector<platform::Ptr<BaseObjectTypeManager>> waysOpen;
  std::vector<platform::Ptr<BaseCheckerMObject>> checkers;
  platform::Ptr<MovingObjectsPull> movingObjectsPull;
};

}  // namespace Ostrel
