#include "ui/screens/pingmu_guodu.h"

#include "core/constants/environment.h"
#include "merge/board/board_messages.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "scene/game_log.h"
#include "scene/scene_game.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(pingmu_guodu) {
  BASE(Component);
  FIELDS(_goLobby, _goMissionGame, shield, animation, selfAdap);
}

void pingmu_guodu::OnWake() {
  Instance = *this;
  _canvas = Object().Find<Canvas>();
  if (_canvas) _canvas->SetEnabled(false);
}

void pingmu_guodu::OnStart() {
  if (GlobalVars::BoardEditor) return;
  if (const auto root = SceneGame::Instance()) _goLobby.push_back(root->Object());
  ScreenLobby();
}

void pingmu_guodu::TransitionScreen(Vestra::ScreenState screen, Callback<> action) {
  switch (screen) {
    case ScreenState::MissionGame:
      return TransitionMissionGame(std::move(action));
    case ScreenState::Lobby:
      return TransitionLobby(std::move(action));
  }
  Raise("screen");
}

void pingmu_guodu::TransitionLobby(Callback<> action) {
  Transition({this, &pingmu_guodu::ScreenLobby}, std::move(action)).OwnedBy(this);
}

void pingmu_guodu::TransitionMissionGame(Callback<> action) {
  Transition({this, &pingmu_guodu::ScreenMissionGame}, std::move(action)).OwnedBy(this);
}

void pingmu_guodu::TestTransition() { Transition({}, {}).OwnedBy(this); }

Task<> pingmu_guodu::Transition(Callback<> action1, Callback<> action2) {
  try {
    _canvas->SetEnabled(true);
    if (shield) shield->SetActive(true);
    _gameSoundManager->PlaySfx(SFX::xu_guodu);
    if (selfAdap) selfAdap->Adaptive();
    animation->Play("animation");
    Switch(action1, action2).OwnedBy(this);
    co_await Seconds(animation->LengthOf("animation"));
    _canvas->SetEnabled(false);
  } catch (...) {
    AppUtils::Error(std::current_exception());
  }
}

Task<> pingmu_guodu::Switch(Callback<> action1, Callback<> action2) {
  constexpr float covered = 1;  // from then on the animation hides all
  co_await Seconds(covered);
  if (shield) shield->SetActive(false);
  action1();
  co_await NextFrame();
  action2();
}

void pingmu_guodu::ScreenLobby() {
  _screenState = ScreenState::Lobby;
  Publish(ClearMissionGame());
  Publish(EnterScreen{_screenState});
  if (const auto root = SceneGame::Instance()) {
    root->Object().SetActive(true);
    root->Reset();
  }
  Show(_screenState);
}

void pingmu_guodu::ScreenMissionGame() {
  _screenState = ScreenState::MissionGame;
  Publish(ClearLobby());
  Publish(EnterScreen{_screenState});
  if (const auto root = SceneGame::Instance()) root->Object().SetActive(false);
  Show(_screenState);
}

void pingmu_guodu::Show(Vestra::ScreenState screen) {
  const auto switchAll = [](const std::vector<Ref<SceneObject>>& objects, bool on) {
    for (const Ref<SceneObject>& object : objects) {
      if (object) object->SetActive(on);
    }
  };
  switchAll(_goLobby, screen == ScreenState::Lobby);
  switchAll(_goMissionGame, screen == ScreenState::MissionGame);
}

}  // namespace Vestra
