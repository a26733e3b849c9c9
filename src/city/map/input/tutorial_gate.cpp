/*
 * Turns the current step of the tutorials into a yes or no for each gesture on the map, and passes
 * on their signals. A press asks the step about the object, while a tap or a hold must also be the
 * gesture that the step names.
 */
#include "city/map/input/tutorial_gate.h"

#include "city/tutorials/steps/map_steps.h"
#include "city/tutorials/tutorial_controller.h"

namespace Ostrel::TutorialGate {

using namespace platform;

bool IsActive() { return TheTutorials().IsActive(); }

static const MapTutorialStep* MapStep() {
  return dynamic_cast<const MapTutorialStep*>(TheTutorials().CurrentStep().Get());
}

static bool Lets(const Ref<IMapObject>& object, MapStepAbility gesture) {
  // LetsPress has already found a map step by the time its ability is read, so MapStep is not null
  // here.
  return !IsActive() || (LetsPress(object) && MapStep()->MapStepAbility == gesture);
}

bool LetsPress(const Ref<IMapObject>& object) {
  return !IsActive() || (MapStep() && MapStep()->CanPassClick(object));
}
bool LetsTap(const Ref<IMapObject>& object) { return Lets(object, MapStepAbility::ClickEntity); }
bool LetsHold(const Ref<IMapObject>& object) { return Lets(object, MapStepAbility::LongClickEntity); }
// During a step that is no map step, objects refuse a press, yet land and dragging stay free.
bool LetsTapLand() { return !MapStep() || MapStep()->MapStepAbility != MapStepAbility::Zoom; }
bool LetsDrag() { return !MapStep() || MapStep()->MapStepAbility != MapStepAbility::None; }

bool IsFirstTutorialFinished() { return TheTutorials().IsFirstStartTutorialFinished(); }
SignalStream FirstTutorialFinished() { return TheTutorials().StartTutorFinishedObservable(); }

SignalStream Starts() {
  TutorialController& tutorials = TheTutorials();
  return ValuesOf(tutorials.OnStartTutorial, tutorials);
}

}  // namespace Ostrel::TutorialGate
