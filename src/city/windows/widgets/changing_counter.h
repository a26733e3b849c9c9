#pragma once

#include <optional>

#include "city/config/configs_lib/enums.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace platform {
class Text;
}

namespace Ostrel {

// A number that rolls to its new value, in the text beside it. It takes as long as the digits of a mechanical
// counter would, but never turns back on its way.
class ChangingCounter : public platform::Component {
 public:
  static void Describe(platform::Description<ChangingCounter>);

  platform::Event<> OnCompleted;
  platform::Ref<platform::SceneObject> rectToScale;

  void Init(int value, std::optional<int> maxValue = {});  // a maximum stands behind a slash
  void ChangeTo(int val);
  int Shown() const { return curValue; }

 protected:
  void OnUpdate() override;

 private:
  struct Digit {
    int value = 0, changes = 0;      // where it begins, and how often it still turns
    float nextChange = 0, step = 0;  // seconds
  };

  int CalcStepsCount(int cur, int trg) const;
  void PlanDigits(int target);
  void Shake();
  void ShowValue(int value);

  int curValue = 0, from_ = 0, target_ = 0;
  int changes_ = 0;  // of all digits, on the whole way
  std::optional<int> maxValue;
  bool counterSideIsUp = true;
  float timeLast = 0;
  std::vector<Digit> digits_;  // the highest first; none while it stands still
  platform::Tween tweener;
};

// Follows one of the player's balances.
class CurrencyCounter final : public ChangingCounter {
 public:
  static void Describe(platform::Description<CurrencyCounter>);

  void Init(AwardType type);  // only the first call counts
  int CurrentValue() const;

 private:
  void OnEnable() override;

  std::optional<AwardType> currencyType;
};

}  // namespace Ostrel
