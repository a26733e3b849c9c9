#include "devtools/debug_controller.h"

#include "core/time/time_util.h"
#include "platform/object/described.h"

namespace Ostrel {

DESCRIBE(DebugController) {
  BASE(platform::Component);
  FIELDS(LoadDataLocal, LoadBundlesLocal, HiddenShopOnly, TestDateTime);
}

void DebugController::Init() {
  LoadDataLocal = LoadBundlesLocal = false;
  Vestra::TimeUtils::Init();
}

}  // namespace Ostrel
