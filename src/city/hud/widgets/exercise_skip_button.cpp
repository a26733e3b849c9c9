#include "city/hud/widgets/exercise_skip_button.h"

#include "city/config/goods/items_db.h"
#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ExerciseSkipButton) {
  BASE(Component);
  FIELDS(cashPriceTextField, boosterLayout, boosterCount);
  OPERATIONS(UseBooster);
}

Button& ExerciseSkipButton::Button() const { return *Object().Find<platform::Button>(); }

void ExerciseSkipButton::Init(Ref<IExerciseSkip> owner) {
  exerciseSkip = owner;
  Button().OnClick.Add(this, [owner] { owner->Skip({}); });
  if (boosterLayout) TheInventory().OnItemCountChanged.Add(this, &ExerciseSkipButton::ShowBooster);
}

void ExerciseSkipButton::UpdatePrice(int cashPrice, bool disableBooster) {
  cashPriceTextField->SetText(std::to_string(cashPrice));
  mayTakeBooster = !disableBooster;
  ShowBooster();
}

void ExerciseSkipButton::ShowBooster() {
  if (!boosterLayout) return;
  const auto booster = mayTakeBooster && Object().IsActive()
                           ? TheInventory().GetBoosterItem(BoostItemType::SkipQuest)
                           : std::nullopt;
  boosterLayout->SetActive(booster.has_value());
  if (booster) boosterCount->SetText(std::to_string(booster->Count));
}

void ExerciseSkipButton::UseBooster() {
  if (const auto booster = TheInventory().GetBoosterItem(BoostItemType::SkipQuest))
    exerciseSkip->Skip(booster->Data->Id);
}

}  // namespace Ostrel
