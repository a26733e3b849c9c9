#include "city/map/input/tutorial_gate.h"

#include "city/tutorials/tutorial_controller.h"

namespace Ostrel::TutorialGate {

using namespace platform;

bool IsActive() { return TutorialController::Instance->IsActive(); }

// TODO(tutorials): a MapTutorialStep lets through the objects of its CanPassClick, for a tap with the ability
// ClickEntity and for a long press with LongClickEntity; with the ability None it stops drags
bool LetsPress(const Ref<IMapObject>&) { return !IsActive(); }
bool LetsTap(const Ref<IMapObject>& object) { return LetsPress(object); }
bool LetsHold(const Ref<IMapObject>& object) { return LetsPress(object); }
bool LetsDrag() { return true; }

bool IsFirstTutorialFinished() { return TutorialController::Instance->IsFirstStartTutorialFinished(); }
SignalStream FirstTutorialFinished() { return TutorialController::Instance->StartTutorFinishedObservable(); }

SignalStream Starts() {
  TutorialController& tutorials = *TutorialController::Instance;
  return ValuesOf(tutorials.OnStartTutorial, tutorials);
}

}  // namespace Ostrel::TutorialGate
