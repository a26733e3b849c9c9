/*
 * Connects buttons in templates to tutorials and drives the counter of the piggy bank. The three
 * tutorial widgets subscribe to a button and build their tutorial only on the click, from ids set
 * in the template. PigBehaviour instead follows its animator: entering a listed state tracks a
 * tap, and each step within that state updates the number shown.
 */
#include "city/tutorials/tutorial_widgets.h"

#include <algorithm>
#include <cmath>

#include "city/config/resource.h"
#include "city/feature_windows/tutorial/tutorial_windows.h"
#include "city/tutorials/library/building_tutorials.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/tutorials/tutorial_library_helper.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(EntityShowTutorialWidget) {
  BASE(Component);
  FIELDS(entitiesIds, button);
}

DESCRIBE(ResourceTutorialWidget) {
  BASE(Component);
  FIELDS(button, itemId);
}

DESCRIBE(ItemResourceTutorialWidget) {
  BASE(Component);
  FIELDS(itemId);
}

DESCRIBE(CountAnimatorBehaviour) { FIELDS(State, Start, Length); }

DESCRIBE(PigBehaviour) {
  BASE(Component);
  FIELDS(BucksCounter, PigWindow, countingStates);
  OPERATIONS(HandlePigTap, OnCountingFinish);
}

void EntityShowTutorialWidget::OnStart() { button->OnClick.Add(this, &EntityShowTutorialWidget::ShowTutor); }

void EntityShowTutorialWidget::ShowTutor() {
  // The ids are tried in order and the first tutorial with steps is started. If all are empty the
  // click does nothing.
  for (const int id : entitiesIds) {
    const auto tutor = New<ShowBuildingTutorial>(id);
    if (!tutor->IsEmpty()) return TheTutorials().StartTutorial(tutor);
  }
}

void ResourceTutorialWidget::OnStart() { button->OnClick.Add(this, &ResourceTutorialWidget::ShowTutor); }

void ResourceTutorialWidget::ShowTutor() {
  TheTutorials().StartTutorial(New<ResourceTutorial>(*New<ItemResource>(itemId, 1)));
}

void ItemResourceTutorialWidget::OnWake() {
  // The button is looked up on the same object, so this widget needs one beside it.
  Object().Find<Button>()->OnClick.Add(
      this, [this] { TheTutorials().StartResourceTutorial(ItemResourceType(itemId)); });
}

// --- PigBehaviour

void PigBehaviour::OnWake() {
  anim = Object().Find<Animator>();
  anim->OnStateEntered.Add(this, [this](std::string_view state) {
    if (CountingOf(state)) OnCountStep();
  });
  anim->OnStateStep.Add(this, [this](std::string_view state, float time) {
    const CountAnimatorBehaviour* counting = CountingOf(state);
    // Both ends of the state are left out. With Start 10 and Length 20, a time of 0.25 gives 0.25
    // * 20 + 10 = 15.
    if (counting && time > 0 && time < 1)
      OnCountUpdate(static_cast<int>(std::nearbyint(time * counting->Length + counting->Start)));
  });
}

const CountAnimatorBehaviour* PigBehaviour::CountingOf(std::string_view state) const {
  const auto found = std::ranges::find(countingStates, state, &CountAnimatorBehaviour::State);
  // The pointer leads into countingStates and holds only while that list is unchanged.
  return found == countingStates.end() ? nullptr : &*found;
}

void PigBehaviour::HandlePigTap() { anim->SetTrigger("Tap"); }
void PigBehaviour::OnCountingFinish() { PigWindow->TryToClose(); }
void PigBehaviour::OnCountUpdate(int count) { BucksCounter->SetText(Format("+{}", count)); }

void PigBehaviour::OnCountStep() {
  constexpr TrackCode taps[] = {TrackCode::finish_tap1, TrackCode::finish_tap2, TrackCode::finish_tap3};
  // The first three counting states are tracked in order; later ones only raise the counter and
  // stay clear of the array's end.
  if (countStep < std::ssize(taps)) TutorialLibraryHelper::Track(taps[countStep]);
  ++countStep;
}

}  // namespace Ostrel
