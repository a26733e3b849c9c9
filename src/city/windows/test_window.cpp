/*
 * Describes the test window's two fields and two operations by name.
 */
#include "city/windows/test_window.h"

#include "platform/object/described.h"

namespace Ostrel {

DESCRIBE(TestWindow) {
  BASE(BaseWindow);
  FIELDS(window2add, window2addt2);
  OPERATIONS(OnAddCliced, OnAdd2Cliced);
}

}  // namespace Ostrel
