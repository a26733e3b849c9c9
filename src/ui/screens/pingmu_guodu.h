#pragma once

#include <vector>

#include "platform/motion/animator.h"
#include "platform/ui/canvas.h"
#include "ui/behaviours/scale_adaptation.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

class GameSoundController;

// Covers the whole screen while the lobby and the boards change places beneath.
class pingmu_guodu final : public platform::Extends<platform::Component, Ipingmu_guodu> {
 public:
  static void Describe(platform::Description<pingmu_guodu>);
  static inline platform::Ref<pingmu_guodu> Instance;
  // What is on the screen; it changes a frame before the screen controller's state does.
  static Vestra::ScreenState ScreenState() {
    return Instance ? Instance->_screenState : Vestra::ScreenState::Lobby;
  }

  void TransitionScreen(Vestra::ScreenState screen, Callback<> action) override;
  void TransitionLobby(Callback<> action);
  void TransitionMissionGame(Callback<> action);
  // Until everything is covered. What the player does now would reach the screen that he leaves.
  static bool IsLeaving() { return Instance && Instance->shield && Instance->shield->IsActive(); }
  static bool IsInLobby() { return ScreenState() == Vestra::ScreenState::Lobby && !IsLeaving(); }
  // Calls the first one when everything is covered, and the other a frame later.
  platform::Task<> Transition(Callback<> action1, Callback<> action2);
  void TestTransition();

  // The change alone.
  void ScreenLobby();
  void ScreenMissionGame();

 private:
  void OnWake() override;
  void OnStart() override;
  platform::Task<> Switch(Callback<> action1, Callback<> action2);
  void Show(Vestra::ScreenState screen);

  std::vector<platform::Ref<platform::SceneObject>> _goLobby, _goMissionGame;
  platform::Ref<platform::SceneObject> shield;  // takes the touches meanwhile
  platform::Ref<platform::Animator> animation;
  platform::Ref<Scale_Adaptation> selfAdap;
  platform::Need<GameSoundController> _gameSoundManager;
  platform::Ref<platform::Canvas> _canvas;
  Vestra::ScreenState _screenState{};
};

}  // namespace Vestra
