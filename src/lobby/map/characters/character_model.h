/*
 * Ties a character's visible model to the code that moves it. A facade holds the animator, sounds
 * and sprites of one model, and a controller bound to that facade turns gaits and triggers into
 * animation by name. The cat's controller overrides only how a trigger is handled and shares the
 * gaits. CustomBrown joins the two for a scene, and animation calls come back in through its
 * public methods and through the facade's dress-up events.
 */
#pragma once

#include <map>
#include <vector>

#include "core/results/callback.h"
#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/component.h"

namespace platform {
class Animator;
class SpriteRenderer;
}  // namespace platform

// What is seen of a character in the garden, and how it is moved.
namespace Vestra {

class AICharacterFacade;
class CameraFollowObj;
class PlaySoundByAnimation;

// Code that must wait for a dress-up animation leaves a callback with SetAnimationEvent. The two
// OnDressUp methods then pass their own event to Tell, so a new event needs both an enum value and
// a method of this kind.
class AICharModelFacade final : public platform::Component {
 public:
  static void Describe(platform::Description<AICharModelFacade>);
  enum class AnimationEvent { None, OnDressUpEnd, OnDressUpEquipEnd };

  platform::Ref<AICharacterFacade> GetAICharacterFacade() const { return _aiCharacterFacade; }
  void SetCharacter(platform::Ref<AICharacterFacade> character) { _aiCharacterFacade = std::move(character); }
  void SetSortingOrder(int order) const;
  void SetFade(float value) const;
  // A caller may await the task, pass onComplete, or do both; the callback can be left out.
  platform::Task<> StartFade(float from, float to, float duration, Callback<> onComplete = {});

  void SetAnimationEvent(AnimationEvent animationEvent, Callback<> action);  // for its next time
  void OnDressUpEnd() { Tell(AnimationEvent::OnDressUpEnd); }
  void OnDressUpEquipEnd() { Tell(AnimationEvent::OnDressUpEquipEnd); }

  bool is3DModel = false;
  platform::Ref<platform::Animator> animator;
  platform::Ref<PlaySoundByAnimation> playSoundByAnimation;

 private:
  void Tell(AnimationEvent animationEvent);

  std::vector<platform::Ref<platform::SpriteRenderer>> spriteRenderers;
  platform::Tween colorTweener;
  platform::Ref<AICharacterFacade> _aiCharacterFacade;
  // Each event keeps a list, so several callbacks can wait for the same one.
  std::map<AnimationEvent, std::vector<Callback<>>> actionDictionary;
};

class AICharModelSpawner final : public platform::Component {
 public:
  static void Describe(platform::Description<AICharModelSpawner>);

  // None, without a failure, for one that has to be fetched first.
  platform::Task<platform::Ref<platform::SceneObject>> LoadAsyncCharacterModelAsync(
      std::string item, platform::Ref<platform::SceneObject> parent, Callback<> onFail = {});
};

// The triggers of a model's animator, and of its sounds.
ENUM(CharacterTrigger, Negative, Positive, Afraid, Cry, Jumping, LookAround, Stretch, Talk_A, Surprise_A,
     Point, Broom, Hammering, ScissoringDown, ScissoringUp, WaterPot, DressUp, DressUpEquip);

class AICharAnimationController : public platform::Counted {
 public:
  // The gaits and triggers act on the model given here, so bind before calling them. Binding again
  // points the same controller at another model.
  void Bind(AICharModelFacade& model) { model_ = model; }

  void SetWalk(bool onOff) const { SetGait("Walk", onOff); }
  void SetRun(bool onOff) const { SetGait("Run", onOff); }
  void SetRunBack(bool onOff) const { SetGait("RunBack", onOff); }
  void SetAngle(float angle) const;
  // Virtual because owners may hold the controller by its base type, as CustomBrown does.
  virtual void Trigger(CharacterTrigger trigger) const;

 private:
  platform::Ref<platform::Animator> ActiveAnimator() const;
  void SetGait(const std::string& gait, bool onOff) const;
  void SetBoolAnim(std::string_view key, bool onOff) const;
  void TriggerAnim(std::string_view parameter, std::string_view sound) const;

  platform::Ref<AICharModelFacade> model_;
};

// A cat knows fewer gestures.
class CatAnimationController final : public AICharAnimationController {
 public:
  void Trigger(CharacterTrigger trigger) const override;
};

// The cat in the scene at the fortress; its animation calls these.
class CustomBrown final : public platform::Component {
 public:
  static void Describe(platform::Description<CustomBrown>);
  static constexpr const char* HudKey = "FortressCutscene";

  void TriggerStart() const;
  void OnPointEnd() const { _animationController->SetRunBack(true); }
  void OnArrived() const;

 private:
  void OnWake() override;

  platform::Ref<AICharModelFacade> _aiCharModelFacade;
  platform::Ref<CameraFollowObj> _cameraFollowObj;
  // The pointer is const, so the cat's controller stays for the life of the component. Trigger
  // reaches the cat's override, while SetRunBack is the shared one.
  const platform::Ptr<AICharAnimationController> _animationController =
      platform::New<CatAnimationController>();
};

}  // namespace Vestra
