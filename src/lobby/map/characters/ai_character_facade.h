#pragma once

#include <deque>

#include "lobby/dialogues/dialogue_types.h"
#include "lobby/map/characters/character_model.h"
#include "platform/loop/time.h"

namespace Vestra {

ENUM(CharacterMoveState, Idle, Moving);
ENUM(CharacterAction, Idle, Speech, Angry);
ENUM(AnimationTriggerType, Afraid = 10, Broom = 20, Clap = 30, Cry = 40, Hammering = 50, Jumping = 60,
     LookAround = 70, ScissoringDown = 71, ScissoringUp = 80, Stretch = 90, Surprise_A = 100, WaterPot = 110,
     Worry = 120, Talk_A = 130);

// Somebody of the story in the garden: he walks from point to point, and does this and that while he stands.
class AICharacterFacade final : public platform::Component {
 public:
  static void Describe(platform::Description<AICharacterFacade>);

  const std::string& Key() const { return currentKey; }
  bool Is3DModel() const { return characterModelFacade && characterModelFacade->is3DModel; }
  platform::Ref<AICharModelFacade> GetCharacterModel() const { return characterModelFacade; }
  platform::Ref<AICharAnimationController> GetAnimationController() const { return animationController; }

  // --- His model
  platform::Task<bool> LoadModelAsync(std::string key);  // false: he keeps the one that he has
  platform::Task<> StartMetamorphosis(std::string key);  // the same, before the player's eyes
  void Test_Metamorphosis(std::string key) { StartMetamorphosis(std::move(key)).OwnedBy(this); }
  void Test_Rollback(std::string key) { LoadModelAsync(std::move(key)).OwnedBy(this); }
  platform::Task<> StartFade(bool onOff, float duration, Callback<> onComplete = {});  // on: he fades away
  void SetFadeForce(bool onOff) const { characterModelFacade->SetFade(onOff ? 1 : 0); }
  void OnDespawn();

  // --- His way. A new one takes the place of the old, which then never arrives.
  bool CheckMoving() const { return characterMoveState == CharacterMoveState::Moving; }
  void TeleportTo(const platform::Vector3& pos);
  void RotateTo(const platform::Vector3& pos) const;
  void AddMovePosQueue(const platform::Vector3& pos) { nextPosQueue.push_back(pos); }
  platform::Task<> MoveTo(platform::Vector3 pos, bool isWalk, Callback<> onComplete = {});
  // Without moving his legs.
  platform::Task<> MoveToForce(platform::Vector3 pos, bool isWalk, bool isRotate, Callback<> onComplete = {});

  // --- His gestures
  void DoAnimation(DialogueExpressionType action);
  void DoAnimation(AnimationTriggerType action);
  void DoAnimation(AnimationTriggerType randomAction, std::vector<AnimationTriggerType> args);  // one of all
  void DOIntervalAnimation(bool fromIdle);

  bool isLoaded = false;
  platform::Vector3 finalPos;  // where he was last sent
  platform::DateTime moveCoolTime;
  float walkSpeed = 1, runSpeed = 1;

 private:
  struct Step {
    platform::Vector3 to;
    bool isWalk = true, isRotate = true, movesLegs = true;
  };
  platform::Task<> Go(Step step, Callback<> onComplete);
  void Stand();
  void Play(std::optional<CharacterTrigger> trigger);

  platform::Ref<AICharModelSpawner> charModelSpawner;
  platform::Ref<platform::SceneObject> modelPos, rotatePos;

  std::string currentKey;
  platform::Ref<AICharModelFacade> characterModelFacade;
  platform::Ptr<AICharAnimationController> animationController;  // of his first model, for good
  CharacterMoveState characterMoveState{};
  std::deque<platform::Vector3> nextPosQueue;
  platform::Tween moveTweener;
  platform::Ptr<platform::Tie> timer;
};

}  // namespace Vestra
