#pragma once

#include <map>

#include "city/config/prices/disaster_db.h"
#include "platform/stream/event.h"

namespace Ostrel {

class DisasterContainer;

ENUM(ActionDisasterType, start, cure, disasterEnd, resolve);

// Which disaster of each type can strike the city, and the one place where all hear of them.
class DisasterController final : public platform::Counted {
 public:
  void Init();  // once the entities are there

  // The disaster, and the scene id of the building.
  platform::Event<DisasterData&, int> OnDisasterStart, OnDisasterCure, OnCorruptedCure, OnDisasterEnd;

  platform::Ptr<DisasterContainer> GetActiveDisaster(DisasterType type);  // empty while none can strike
  bool IsDisastering(DisasterType type) const;
  // The highest one that a finished building has brought; empty without any.
  static platform::Ptr<DisasterData> GetActiveDisasterBytype(DisasterType type);

  // --- For the containers
  void CheckAndStart();
  void DisasterAction(DisasterData& data, int sceneId, ActionDisasterType type);
  void DisasterEnd(DisasterContainer&) { CheckAndStart(); }

  // --- For developers
  void DoCheatFire();
  void ClearTimer();

 private:
  bool CheckAvailableDisasters();  // whether a type has got its first container
  void OnBuildingFinished();

  std::map<DisasterType, platform::Ptr<DisasterContainer>> activeDisasters;
  std::vector<platform::Ptr<DisasterContainer>> replaced;  // their wait or their fire may still be running
  bool isInited = false;
};

}  // namespace Ostrel
