/*
 * Lets a template replace the default curve of this component.
 */
#include "ui/controls/ui_event_handle_manage.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(UIEventHandleManage) {
  BASE(Component);
  FIELDS(Curve);
}

}  // namespace Vestra
