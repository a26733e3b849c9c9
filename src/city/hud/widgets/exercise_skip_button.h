#pragma once

#include <optional>

#include "platform/scenes/component.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace Ostrel {

// Whoever shows a task that can be skipped.
struct IExerciseSkip {
  virtual void Skip(std::optional<int> boosterId) = 0;  // without one it costs cash

 protected:
  ~IExerciseSkip() = default;
};

// Shows what skipping a task costs, and asks its owner to do it. Who has a pass for that may give it instead.
class ExerciseSkipButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ExerciseSkipButton>);

  void Init(platform::Ref<IExerciseSkip> exerciseSkip);
  void UpdatePrice(int cashPrice, bool disableBooster);
  void UseBooster();
  platform::Button& Button() const;

 private:
  void OnEnable() override { ShowBooster(); }
  void OnDisable() override { ShowBooster(); }
  void ShowBooster();

  platform::Ref<platform::Text> cashPriceTextField;
  platform::Ref<platform::SceneObject> boosterLayout;  // may be missing
  platform::Ref<platform::Text> boosterCount;

  platform::Ref<IExerciseSkip> exerciseSkip;
  bool mayTakeBooster = false;
};

}  // namespace Ostrel
