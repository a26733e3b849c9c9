#include "city/hud/widgets/exercise_skip_button.h"

#include "platform/object/described.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ExerciseSkipButton) {
  BASE(Component);
  FIELD(cashPriceTextField);
}

Button& ExerciseSkipButton::Button() const { return *Object().Find<platform::Button>(); }

void ExerciseSkipButton::Init(Ref<IExerciseSkip> exerciseSkip) {
  Button().OnClick.Add(this, [exerciseSkip] { exerciseSkip->Skip({}); });
}

void ExerciseSkipButton::UpdatePrice(int cashPrice) {
  cashPriceTextField->SetText(std::to_string(cashPrice));
}

}  // namespace Ostrel
