#pragma once

#include <vector>

#include "city/promotions/promotion_type.h"
#include "platform/object/counted.h"

namespace Ostrel {

// What must hold for a promotion to enter a status. It is asked only when a trigger of that status fires.
class ICondition : public platform::Counted {
 public:
  virtual bool Success() const = 0;
};

template <class F>
platform::Ptr<ICondition> FuncCondition(F holds) {
  struct Function final : ICondition {
    explicit Function(F holds) : holds(std::move(holds)) {}
    bool Success() const override { return holds(); }
    F holds;
  };
  return platform::New<Function>(std::move(holds));
}

namespace Condition {
platform::Ptr<ICondition> Never();
}

// Any of the actions can still be used, or all of them.
class AwardCanBeGotCondition final : public ICondition {
 public:
  AwardCanBeGotCondition(std::vector<int> awards, bool any) : awards(std::move(awards)), any(any) {}
  bool Success() const override;

 private:
  const std::vector<int> awards;
  const bool any;
};

platform::Ptr<ICondition> AndroidDeviceCondition();  // every device passes
platform::Ptr<ICondition> FBConnectedCondition(bool connected);
platform::Ptr<ICondition> HasAnyItemCondition(std::vector<int> items);
platform::Ptr<ICondition> HaveActivePromotionWithTypeCondition(PromotionType type, bool have);
platform::Ptr<ICondition> CanUnlockAnyExpansionCondition();

}  // namespace Ostrel
