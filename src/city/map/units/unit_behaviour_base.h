#pragma once

#include <string_view>
#include <vector>

#include "city/map/input/map_object.h"
#include "core/geometry/vector2i.h"
#include "platform/scenes/component.h"
#include "platform/stream/event.h"

namespace platform {
class Animator;
class Renderer;
template <class T>
class Task;
}  // namespace platform

namespace Ostrel {

class BaseInputHandler;
class PathMapAI;
class UnitProcess;
class UnitRenderer;

// What is seen of somebody who walks or drives through the city. His AI says where he is.
class UnitBehaviourBase : public platform::Component, public IMapObject {
 public:
  static void Describe(platform::Description<UnitBehaviourBase>);
  static constexpr std::string_view PATH = "Prefabs/Map/Characters/";

  static platform::Ref<UnitBehaviourBase> Create(std::string_view name);

  platform::Ptr<PathMapAI> AI;  // none once it has been despawned
  platform::Event<UnitBehaviourBase&> OnDestroyed;
  platform::Event<> OnAnimationComplete, OnAnimationMiddle, OnInterrupt;

  Vestra::Vector2i Position() const;  // its map cell
  void Despawn();
  void FadeOutAndDespawn();                                              // it goes on its way meanwhile
  virtual void SetEnabled(bool value) { Component::SetEnabled(value); }  // off: it stands still
  virtual void SpeedUp() {}                                              // a tap on it

  platform::Ref<BaseInputHandler> InputHandler() const override;
  SortingLayers SortingLayerName() const override;
  int SortingOrder() const override;

  // --- For its AI, in array cells
  virtual void CellChanged(Vestra::Vector2i position, int moveDirection);
  virtual void OnSpawn(Vestra::Vector2i) {}
  virtual UnitProcess OnFadeIn();
  virtual UnitProcess OnFadeOut();
  virtual platform::Ref<platform::Animator> UnitAnimator() const { return {}; }
  virtual void SetAlpha(float alpha) = 0;

 protected:
  void OnWake() override;
  void OnDestroy() override;

  virtual platform::Ptr<PathMapAI> CreateAI() = 0;
  virtual platform::Ptr<BaseInputHandler> CreateInputHandler();
  virtual void Show() = 0;  // places and animates it, in every frame in which it can be seen
  virtual void UpdateDirection(int) {}

  void AnimationCompleteHandler() { OnAnimationComplete(); }
  void AnimationMiddleHandler() { OnAnimationMiddle(); }
  void InterruptHandler();

  std::vector<platform::Ref<platform::Renderer>> Renderers;
  platform::Ptr<UnitRenderer> unitRenderer;

 private:
  void OnUpdate() override;
  UnitProcess Fade(float from, float to);
  platform::Task<void> Leave();
  void DestroyAI();

  platform::Ptr<BaseInputHandler> inputHandler;
  bool destroyed = false;
};

}  // namespace Ostrel
