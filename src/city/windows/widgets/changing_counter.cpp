/*
 * Rolls a shown number to a new one within a time planned digit by digit. ChangeTo has PlanDigits
 * work out how often each digit turns, and OnUpdate counts those turns down. The text shows the
 * share of the way that matches the share of turns done, not the digits themselves.
 * CurrencyCounter feeds this from the profile's balance and its change event.
 */
#include "city/windows/widgets/changing_counter.h"

#include <algorithm>
#include <cmath>

#include "city/economy/currency_manager.h"
#include "city/profile/profile_controller.h"
#include "platform/loop/frame.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr float SHAKE_TIME = 1, SHAKE_STR = 0.3f;
constexpr float TOTAL_CHANGE_TIME = 2, MIN_STEP_TIME = 0.033f;  // seconds
constexpr int MAX_CHANGES = 60;                                 // a digit with more just whirls
constexpr int largestRolled = 999'999'999;

bool CanRoll(int value) { return value >= 0 && value <= largestRolled; }

}  // namespace

DESCRIBE(ChangingCounter) {
  BASE(Component);
  FIELDS(rectToScale);
}

void ChangingCounter::Init(int value, std::optional<int> maximum) {
  maxValue = maximum;
  digits_.clear();
  ShowValue(value);
}

void ChangingCounter::ShowValue(int value) {
  curValue = value;
  Object().Find<Text>()->SetText(maxValue ? Format("{}/{}", value, *maxValue) : std::to_string(value));
}

void ChangingCounter::ChangeTo(int val) {
  digits_.clear();
  // During a roll curValue is the number on show, so a new roll starts from there. Values that
  // cannot roll appear at once and still raise OnCompleted.
  if (val == curValue || !CanRoll(val) || !CanRoll(curValue)) {
    ShowValue(val);
    return OnCompleted();
  }
  counterSideIsUp = curValue < val;
  from_ = curValue;
  target_ = val;
  timeLast = 0;
  PlanDigits(val);
  Shake();
}

int ChangingCounter::CalcStepsCount(int cur, int trg) const {
  // Adding 10 handles the wrap: upwards from 7 to 2 gives (2 - 7 + 10) % 10 = 5 steps.
  return ((counterSideIsUp ? trg - cur : cur - trg) + 10) % 10;
}

void ChangingCounter::PlanDigits(int target) {
  std::string from = std::to_string(curValue), to = std::to_string(target);
  const std::size_t length = std::max(from.size(), to.size());
  from.insert(0, length - from.size(), '0');
  to.insert(0, length - to.size(), '0');

  // A digit goes round ten times for each step of the one before it that it does not make on its own way.
  long long rounds = 0;
  // From 1850 to 2000 the digits turn 1, 2 and 15 times; the last would need 150, so it whirls
  // with 60. Downwards, a digit that does not whirl keeps a step of 0 and turns once a frame.
  for (std::size_t j = 0; j < length; ++j) {
    Digit& digit = digits_.emplace_back(Digit{.value = from[j] - '0'});
    const int steps = CalcStepsCount(digit.value, to[j] - '0');
    if (j > 0)
      rounds =
          10 *
          (rounds + std::abs(CalcStepsCount(from[j - 1] - '0', to[j - 1] - '0') - (digit.value + steps > 9)));
    const bool whirls = rounds + steps > MAX_CHANGES;
    digit.changes = (whirls ? MAX_CHANGES : static_cast<int>(rounds)) + steps;
    if (whirls) digit.step = MIN_STEP_TIME;
    if (!whirls && counterSideIsUp && digit.changes > 0)
      digit.step = TOTAL_CHANGE_TIME / static_cast<float>(digit.changes);
  }

  changes_ = 0;
  for (const Digit& digit : digits_) changes_ += digit.changes;

  // Upwards, each begins when those after it first roll over.
  float start = 0;
  for (auto digit = digits_.rbegin(); counterSideIsUp && digit != digits_.rend(); ++digit) {
    if (digit->changes == 0 || digit->changes > MAX_CHANGES) continue;
    digit->nextChange = start;
    start += digit->step * static_cast<float>(9 - digit->value);
  }
}

void ChangingCounter::Shake() {
  if (!rectToScale) return;
  tweener.Kill();
  // A shake cut short leaves an odd scale, which the next would otherwise start from.
  rectToScale->SetLocalScale(Vector3::One);
  tweener = ShakeScale(*rectToScale, Vector3::One * SHAKE_STR, SHAKE_TIME);
}

void ChangingCounter::OnUpdate() {
  if (digits_.empty()) return;
  timeLast += FrameStep();
  int changesLeft = 0;
  for (Digit& digit : digits_) {
    if (digit.changes > 0 && digit.nextChange < timeLast) {
      digit.nextChange += digit.step;
      --digit.changes;
    }
    changesLeft += digit.changes;
  }
  const long long way = target_ - from_;
  // Different numbers differ in some digit, so changes_ is above 0. With no turns left this gives
  // exactly target_; long long holds the product, which can exceed an int.
  const int value = from_ + static_cast<int>(way * (changes_ - changesLeft) / changes_);
  if (value != curValue) ShowValue(value);
  if (changesLeft > 0) return;
  // Cleared before the event, so that a listener can call ChangeTo without losing its new plan.
  digits_.clear();
  OnCompleted();
}

DESCRIBE(CurrencyCounter) { BASE(ChangingCounter); }

void CurrencyCounter::Init(AwardType type) {
  if (currencyType) return;
  currencyType = type;
  if (IsActive()) OnEnable();
}

int CurrencyCounter::CurrentValue() const {
  return currencyType ? TheProfile().GetCurrencyCount(*currencyType) : 0;
}

void CurrencyCounter::OnEnable() {
  if (!currencyType) return;
  // Changes were not heard while inactive, so the balance is shown at once, without a roll.
  ChangingCounter::Init(CurrentValue());
  TheCurrencies().OnCurrencyCountChanged.Add(TiesWhileActive(), [this](AwardType type, int count) {
    if (type == currencyType) ChangeTo(count);
  });
}

}  // namespace Ostrel
