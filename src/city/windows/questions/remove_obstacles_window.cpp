/*
 * Shows the price, and reports the answer when the window closes.
 */
#include "city/windows/questions/remove_obstacles_window.h"

#include "city/windows/window_parts.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(RemoveObstaclesWindow) {
  BASE(BaseWindow);
  FIELDS(priceLayout);
  OPERATIONS(OnClickRemove);
}

void RemoveObstaclesWindow::Init(const Data& given) {
  data = given;
  ShowPrice(*priceLayout, data.Price);
}

void RemoveObstaclesWindow::OnClickRemove() {
  // Set before Close, since OnClose passes this value to the callback.
  isRemoved = true;
  Close();
}

}  // namespace Ostrel
