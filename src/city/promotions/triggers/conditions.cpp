/*
 * Makes the conditions that are asked before a promotion changes its status. All but one are
 * lambdas wrapped by FuncCondition, and those that depend on the player ask the managers anew at
 * each Success, so the answer can differ from call to call.
 */
#include "city/promotions/triggers/conditions.h"

#include "city/economy/actions_events_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/social/social_controller.h"

namespace Ostrel {

using namespace platform;

Ptr<ICondition> Condition::Never() {
  return FuncCondition([] { return false; });
}

// With an empty list the two modes part: any fails, while all holds.
bool AwardCanBeGotCondition::Success() const {
  const auto canUse = [](int id) { return TheProfile().ActionsEventsController->CanUse(id); };
  return any ? std::ranges::any_of(awards, canUse) : std::ranges::all_of(awards, canUse);
}

Ptr<ICondition> AndroidDeviceCondition() {
  return FuncCondition([] { return true; });
}

Ptr<ICondition> FBConnectedCondition(bool connected) {
  return FuncCondition([connected] { return TheSocial().IsLoggedIn(Socials::Facebook) == connected; });
}

Ptr<ICondition> HasAnyItemCondition(std::vector<int> items) {
  return FuncCondition(
      [items] { return std::ranges::any_of(items, [](int id) { return TheInventory().HaveItems(id, 1); }); });
}

Ptr<ICondition> HaveActivePromotionWithTypeCondition(PromotionType type, bool have) {
  return FuncCondition([type, have] { return ThePromotions().HaveActivePromotionWithType(type) == have; });
}

Ptr<ICondition> CanUnlockAnyExpansionCondition() {
  const Ref land(TheExpansions());
  // The total is read once, when the condition is made; only the unlocked count is asked again at
  // each check.
  return FuncCondition(
      [land, total = land->GetExpansionsCount()] { return land->GetUnlockedExpansionsCount() < total; });
}

}  // namespace Ostrel
