#pragma once

#include <unordered_map>
#include <vector>

#include "city/map/edit_mode/entity_placement_util.h"
#include "platform/loop/task.h"
#include "platform/object/enum.h"

namespace Ostrel {

class Entity;
class EntityBehaviour;
class EntityData;
class PlacementViewModel;
struct EntityMoveData;
struct IEditModeApplicable;

ENUM(EditMode, HIDE_OVERLAP, HIDE_ALL);

// Helps to see what stands where on a crowded map. In the alpha mode flat footprints take the place of the
// pictures; outside it, what hides the entity in the player's hand turns pale.
class EntityEditModeController final : public platform::Counted {
 public:
  EntityEditModeController();
  void Init();
  void Dispose();

  bool IsAlphaModeActivated() const { return alphaMode_; }
  void ActivateAlphaMode(bool enable);
  static void CheatTriggerHideAllMode();

  static bool RequirementsMet(const EntityData& data);  // whether it takes part
  static PlacementData GetPlacementData(const Entity& entity);

 private:
  using Applicables = std::vector<platform::Ref<IEditModeApplicable>>;

  void InitHideAllMode();
  void CreatePlacement(Entity& entity);
  void RemovePlacement(const Entity& entity);

  void OnMoveStart(const EntityMoveData& move);
  platform::Task<> WatchOverlaps(platform::Ref<EntityBehaviour> moved);
  void SetOverlapped(const Applicables& overlapped);
  void EndWatch(bool release);
  static Applicables QueryCollidingEntities(const EntityBehaviour& self);

  platform::Ref<platform::SceneObject> placementsSuperRoot, placementsRoot;
  std::unordered_map<const Entity*, platform::Ref<PlacementViewModel>> placements_;
  bool alphaMode_ = false;
  bool hasPlacements_ = false;  // most visits never need them
  platform::Ptr<platform::Job> watch_;
  Applicables oldOverlapped;
};

}  // namespace Ostrel
