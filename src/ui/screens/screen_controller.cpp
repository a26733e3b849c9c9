#include "ui/screens/screen_controller.h"

#include "lobby/dialogues/dialogue_controller.h"
#include "merge/guide/guide_hand.h"

namespace Vestra {

using namespace platform;

void ScreenController::Transition(Vestra::ScreenState screen, Callback<> action) {
  if (screen == _screenState.Get()) return action();
  if (screen == Vestra::ScreenState::MissionGame) DialogueController::BreakOff();
  TransitionForce(screen, std::move(action));
}

void ScreenController::TransitionForce(Vestra::ScreenState screen, Callback<> action) {
  GuideHandClick::Despawn();  // it would stand before the curtain
  GuideHandMerge::Despawn();
  transition_->TransitionScreen(screen, {this, [this, screen, action = std::move(action)] {
                                           action();
                                           _screenState.Set(screen);
                                         }});
}

Task<> ScreenController::WaitUntilScreen(Vestra::ScreenState state) {
  const auto tied = co_await EndWith(Ptr<Counted>(_sceneDisposable));
  co_await NextOf(_screenState.Values().Filter([state](Vestra::ScreenState now) { return now == state; }));
}

}  // namespace Vestra
