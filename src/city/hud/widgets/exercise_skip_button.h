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

// Shows what skipping a task costs, and asks its owner to do it.
class ExerciseSkipButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ExerciseSkipButton>);

  void Init(platform::Ref<IExerciseSkip> exerciseSkip);
  void UpdatePrice(int cashPrice);
  platform::Button& Button() const;

 private:
  platform::Ref<platform::Text> cashPriceTextField;
};

}  // namespace Ostrel
