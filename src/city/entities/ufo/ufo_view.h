/*
 * Declares the view that turns the saucer's state into animations, sounds and a light show, and
 * lets callers start its animation once the models are loaded.
 */
#pragma once

#include "city/entities/views/entity_view.h"
#include "platform/loop/task.h"

namespace Ostrel {

class AudioEmitter;
enum class UFOState;

// The saucer is its animation: its model is only what a finger can hit.
class UfoView final : public EntityView {
 public:
  UfoView(EntityBehaviour& entityBehaviour, MoveEntityAction entityAction, bool visible, bool subLocation)
      : EntityView(entityBehaviour, entityAction, visible), animationLoaded(subLocation) {}

  bool StartAnimation(const platform::Ptr<EntityState>& newState, const OnAnimation& OnLoad = {}) override;
  bool StartAnimationInLocationBuildingWindow(const OnAnimation& onLoad);

 private:
  void OnMade() override;
  void MakeBuilding(bool visible) override { MakeChildrenMeshes({}, true, visible, {}); }
  void HideUntilTutorialEnds();
  platform::Task<> Preload();
  void SetAnimation(UFOState state, const OnAnimation& onLoad = {});
  void PlayLights(std::size_t lightsIndex);

  // Starts as subLocation, so a view made with that set skips Preload and can animate at once.
  bool animationLoaded;
  platform::Ref<AudioEmitter> soundEmitter;
};

}  // namespace Ostrel
