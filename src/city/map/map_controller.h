#pragma once

#include <string>

#include "core/results/singletons.h"
#include "platform/loop/task.h"

namespace Ostrel {

class AwardController;
class CameraBehaviour;
class ContinuousPlacing;
class ContinuousSelecting;
class EntityActionManager;
class GridRenderer;
class Map;

// The way to the city's map, its camera and what the player is doing there.
class MapController final : public Vestra::SingletonBehaviour<MapController> {
 public:
  static constexpr int HOME_ENTITY_ID = 2796;  // where this stands, its owner is at home
  static void Describe(platform::Description<MapController>);

  platform::Ref<Ostrel::Map> Map;
  platform::Ref<Ostrel::CameraBehaviour> CameraBehaviour;
  platform::Ref<Ostrel::GridRenderer> GridRenderer;

  // Empty before Init.
  platform::Ptr<Ostrel::EntityActionManager> EntityActionManager;
  platform::Ptr<Ostrel::AwardController> AwardController;
  platform::Ptr<Ostrel::ContinuousPlacing> ContinuousPlacing;
  platform::Ptr<Ostrel::ContinuousSelecting> ContinuousSelecting;

  void Init();

  // A load runs on by itself; an unknown location raises.
  platform::Ptr<platform::Job> InitialLoadLocation();
  platform::Ptr<platform::Job> LoadLocation(const std::string& locationId, bool isFriend);

  std::string GetHomeLocation(bool isFriend) const;
  bool IsTraveledToLocation(std::string_view locationId) const;
};

}  // namespace Ostrel
