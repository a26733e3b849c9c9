#pragma once

#include "core/results/singletons.h"

namespace Ostrel {

// What developers can set. Every start of the city sets it back.
class DebugController final : public Vestra::SingletonBehaviour<DebugController> {
 public:
  static void Describe(platform::Description<DebugController>);

  bool LoadDataLocal = false;     // the tables come from the loose files on this machine
  bool LoadBundlesLocal = false;  // the bundles come from there too
  bool HiddenShopOnly = false;    // the shop shows what it hides otherwise, and only that
};

}  // namespace Ostrel
