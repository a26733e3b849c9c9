/*
 * Holds test actions by references that may have gone empty or been cut. Keep clears such entries
 * on each addition, and Actions filters again, since an action can be cut after the last addition.
 */
#include "platform/device/debug_console.h"

namespace platform {

Ptr<Tie> DebugConsole::Keep(Ptr<Action> action) {
  std::erase_if(actions_, [](const Ref<Action>& old) { return !old || old->IsCut(); });
  actions_.push_back(action);
  return action;
}

std::vector<Ptr<DebugConsole::Action>> DebugConsole::Actions() const {
  std::vector<Ptr<Action>> living;
  for (const Ref<Action>& action : actions_) {
    if (action && !action->IsCut()) living.push_back(action);
  }
  return living;
}

std::string DebugConsole::Run(std::string_view name) const {
  // When two living actions share a name, the one added first runs.
  for (const Ptr<Action>& action : Actions()) {
    if (action->name == name) return action->Run();
  }
  return Format("There is no action {}", name);
}

}  // namespace platform
