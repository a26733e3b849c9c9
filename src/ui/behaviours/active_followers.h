#pragma once

#include <vector>

#include "platform/container/need.h"
#include "platform/scenes/scene_object.h"
#include "ui/popups/interactable_controller.h"
#include "ui/sound/sounds.h"

// Objects that follow whether others are on, and sounds that come with them.
namespace Vestra {

// Its objects appear a while after its own one, and go with it.
class DelayedObjOnOff final : public platform::Component {
 public:
  static void Describe(platform::Description<DelayedObjOnOff>);
  void SetObjects(bool onOff);

 private:
  void OnInjected() override;

  float _delaySec = 0;
  std::vector<platform::Ref<platform::SceneObject>> _goList;
  platform::Ptr<platform::Tie> _timer;
};

// Its object is on exactly while the target is off.
class OffActiveWhenTargetOn final : public platform::Component {
 public:
  static void Describe(platform::Description<OffActiveWhenTargetOn>);

 private:
  void OnInjected() override;

  platform::Ref<platform::SceneObject> _go, _checkGo;
};

class EnablePlaySoundOnOff final : public platform::Component {
 public:
  static void Describe(platform::Description<EnablePlaySoundOnOff>);

 private:
  void OnEnable() override;
  void OnDisable() override;
  void Play();

  SFX _playSFX{};
  BGM _playBGM{};  // stands before the effect
  float _delaySec = 0;
};

// The control on its object can be used while the interface can.
class SharedInteractableTransform final : public platform::Component {
 public:
  static void Describe(platform::Description<SharedInteractableTransform>);

 private:
  void OnInjected() override;
  platform::Need<InteractableController> interactable_;
};

}  // namespace Vestra
