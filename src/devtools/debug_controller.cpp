#include "devtools/debug_controller.h"

#include "platform/object/described.h"

namespace Ostrel {

DESCRIBE(DebugController) {
  BASE(platform::Component);
  FIELDS(LoadDataLocal, LoadBundlesLocal, HiddenShopOnly);
}

}  // namespace Ostrel
