/*
 * Gives an effect back once its particles and its animation have run out. Enabling it looks up
 * both and starts a watch that asks CheckCondition frame by frame; with neither of them there is
 * no watch, and it stays until DespawnSelf is called or somebody switches it off.
 */
#include "lobby/map/effects/despawn_effect.h"

#include "platform/object/described.h"
#include "platform/scenes/pool.h"
#include "scene/pools/ui_pools_manager.h"

namespace Vestra {

using namespace platform;

DESCRIBE(DespawnEffect) {
  BASE(Component);
  FIELDS(fromSharedPool, onDisableDespawn);
}

void DespawnEffect::OnEnable() {
  _particleSystem = Object().FindBelow<Particles>();
  _animator = Object().FindBelow<Animator>();
  if (_particleSystem || _animator) WatchForEnd().WhileActive(this);
}

// Its pool may have handed it out again meanwhile.
void DespawnEffect::OnDisable() {
  if (!onDisableDespawn) return;
  InNextFrame(this, [this] {
    if (!Object().IsActive()) ReturnToPool();
  });
}

Task<> DespawnEffect::WatchForEnd() {
  constexpr int framesToBeSure = 5;
  // The count falls back to 0 whenever something still runs, so it takes six ended frames in a
  // row. A short gap between two bursts does not end the effect.
  for (int ended = 0; ended <= framesToBeSure;) {
    co_await NextFrame();
    ended = CheckCondition() ? ended + 1 : 0;
  }
  DespawnSelf();
}

bool DespawnEffect::CheckCondition() const {
  if (_particleSystem && _particleSystem->IsAlive()) return false;
  return !_animator || (_animator->NormalizedTime() > 1 && !_animator->IsInTransition());
}

void DespawnEffect::DespawnSelf() {
  if (Object().IsActive()) ReturnToPool();
}

void DespawnEffect::ReturnToPool() {
  const Ref<UIPoolsManager> pool = UIPoolsManager::Instance;
  if (fromSharedPool) {
    GiveBack(Object());
  } else if (pool && pool->IsSpawned(Object())) {
    pool->Despawn(Object());
  } else {
    // Neither pool claims it, so it is merely switched off and stays in the scene.
    Object().SetActive(false);
  }
}

void DespawnEffect::SetOrder(int sortingOrder) {
  if (_particleSystems.empty()) _particleSystems = Object().FindAllBelow<Particles>(Inactive::Include);
  for (const Ref<Particles>& particles : _particleSystems) particles->SetSortingOrder(sortingOrder);
}

}  // namespace Vestra
