#include "city/hud/widgets/component_window.h"

#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

void InitOwnedWidgets(SceneObject& window, IOwner& owner) {
  for (const Ref<IOwnedWidget>& widget : window.FindAllBelow<IOwnedWidget>()) {
    try {
      widget->Init(owner);
    } catch (...) {
      Vestra::Report::Error(std::current_exception());
      dynamic_cast<Component&>(*widget).Object().Destroy();
    }
  }
}

DESCRIBE(TravelButton) { BASE(Component); }

void TravelButton::OnStart() {
  const std::string home = MapController::Instance->GetHomeLocation(false);
  if (!TheMap().IsExpedition() || home == TheMap().CurrentLocation->Id) return Object().Destroy();
  Object().Find<Button>()->OnClick.Add(this, [home] { TheLoader().LoadLocationAsync(home, false); });
}

}  // namespace Ostrel
