#pragma once

#include <optional>

#include "core/results/singletons.h"
#include "platform/loop/time.h"

namespace Ostrel {

// What developers can set.
class DebugController final : public Vestra::SingletonBehaviour<DebugController> {
 public:
  static void Describe(platform::Description<DebugController>);

  void Init();  // at every start of the city: what must not reach a player is switched off

  bool LoadDataLocal = false;                      // the tables come from the loose files on this machine
  bool LoadBundlesLocal = false;                   // the bundles come from there too
  bool HiddenShopOnly = false;                     // the shop shows what it hides otherwise, and only that
  std::optional<platform::DateTime> TestDateTime;  // the server plays as if it were then
};

}  // namespace Ostrel
