#pragma once

#include "city/entities/placing/entity_isometric_data.h"
#include "core/results/callback.h"
#include "core/time/timer_manager.h"
#include "platform/motion/tweens/tween.h"

namespace platform {
class SceneObject;
}

namespace Ostrel {

ENUM(UFOState, flying, stealingMap, lightShow, controllingByUser);
ENUM(ControlPointOffset, none, soft, hard);  // how far a flight bends

// The saucer wanders over the city in curves, visits parties and lets the player push it about. Places are in
// cells and parts of cells.
class UFOIsometricData final : public EntityIsometricData {
 public:
  static constexpr platform::Vector2 START_POSITION{30, 117};
  static constexpr float WAIT_LIGHTSHOW_TIME_SEC = 14, WAIT_TIME_SEC = 15, BETWEEN_LIGHTSHOW_TIME_SEC = 10;
  static constexpr float CHANCE_NEXT_SHOW_0_1 = 0.75f;
  static constexpr int LEVEL_TO_ACTION = 4;  // then it comes to look at the player

  using EntityIsometricData::EntityIsometricData;

  platform::Event<UFOState> OnChangeState;
  UFOState State() const { return state; }
  platform::Vector2 Target() const { return target; }
  float TimeCur() const { return time; }
  float FlyProgress() const { return flyProgress; }

  Vector2i Position() const override;
  void SetPixelsPosition() override;
  bool Enable() override;
  bool Disable() override;

  // Steering, by places and speeds on the screen.
  void SetControllable();
  void UnSetControllable() { SetState(UFOState::flying); }
  void UpdatePressed(const platform::Vector3& mousePosition);
  void InpulseTo(const platform::Vector3& acceleraion);
  void FlySomewhere();

  void PauseOnWindowOpen() { tween.Pause(); }
  void ResumeOnWindowOpen() { tween.Play(); }
  void OnFlyAway();

  static platform::Vector2 ContrtolPoint(platform::Vector2 from, platform::Vector2 to,
                                         ControlPointOffset offset);

 private:
  platform::SceneObject* Saucer() const;
  void SetState(UFOState value);
  void StartFlyUfo();
  platform::Tween FlyTo(platform::Vector2 to, ControlPointOffset offset, float timeCoef,
                        bool chooseTaskOnComplete);
  void SetFlyProgress(float t);
  void ChooseTask();
  void RandomTimeAction(float seconds, Vestra::Callback<> action);
  void OnStartEvent(int eventId);
  void FlyToClub();
  void EndLightShow();
  void OnLevelChanged(int level);
  void OnBuildStepFinished();

  platform::Ptr<platform::Counted> listening_;  // owns all that it hears while it is shown
  float flyProgress = 0, time = 0;
  platform::Vector2 start, control, target;
  Vector2i lastPos;
  platform::Tween tween;
  platform::Ptr<Vestra::TimerManager::ITimer> timer;
  bool centerFlight = false;
  UFOState state = UFOState::flying;
  double nextTimeMove = 0;
  platform::Ref<Entity> club;
};

}  // namespace Ostrel
