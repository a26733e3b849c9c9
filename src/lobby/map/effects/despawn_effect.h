#pragma once

#include "platform/draw/world/particles.h"
#include "platform/loop/task.h"
#include "platform/motion/animator.h"

namespace Vestra {

// Particles, an animation or both, which go back to their pool some frames after they have ended.
class DespawnEffect final : public platform::Component {
 public:
  static void Describe(platform::Description<DespawnEffect>);

  void SetOrder(int sortingOrder);  // of all its particles
  bool CheckCondition() const;      // it has ended
  void DespawnSelf();

 private:
  void OnEnable() override;
  void OnDisable() override;
  platform::Task<> WatchForEnd();
  void ReturnToPool();

  bool fromSharedPool = false;    // of the platform, not of the scene
  bool onDisableDespawn = false;  // goes back also when somebody switches it off
  platform::Ref<platform::Particles> _particleSystem;
  platform::Ref<platform::Animator> _animator;
  std::vector<platform::Ref<platform::Particles>>
      _particleSystems;  // all; collected when they are first sorted
};

}  // namespace Vestra
