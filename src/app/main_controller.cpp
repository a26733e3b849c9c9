#include "app/main_controller.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(MainController) { BASE(platform::Component); }

}  // namespace Vestra
