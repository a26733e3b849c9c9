#include "city/feature_windows/paying/remove_obstacles_window.h"

#include "city/hud/lists/simple_list.h"
#include "city/hud/widgets/resource_element.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(RemoveObstaclesWindow) {
  BASE(BaseWindow);
  FIELD(priceLayout);
  OPERATIONS(OnClickRemove);
}

void RemoveObstaclesWindow::Init(const Data& data) {
  answer_.Owe(*this, data);
  SimpleList<ResourceElement>(*priceLayout)
      .SetData(data.Price, [](ResourceElement& element, const Ptr<Resource>& part) {
        element.Init(*part, ResourceElementType::price);
      });
}

void RemoveObstaclesWindow::OnClickRemove() {
  isRemoved = true;
  Close();
}

}  // namespace Ostrel
