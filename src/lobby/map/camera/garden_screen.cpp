#include "lobby/map/camera/garden_screen.h"

#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/map_controller.h"
#include "merge/city_link.h"
#include "merge/shop/shop_controller.h"
#include "platform/draw/world/camera.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/camera_picture.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GardenScreen) {
  BASE(Component);
  FIELDS(picture, buttons);
  OPERATIONS(Close);
}
DESCRIBE(GardenButton) {
  BASE(Component);
  FIELDS(mark, season);
  OPERATIONS(Open);
}

void GardenButton::Open() {
  if (const auto eye = CameraController::Instance) eye->IsGardenShown.Set(true);
}

void GardenScreen::Close() { CityLink::LeaveGarden(); }

void GardenButton::ShowSeason() {
  const Needs needs(ShopController::Instance->GetContainer());
  Instantiate(*Template::Load("Events/SeasonMark"), season.Get());
}

void GardenButton::OnUpdate() {
  if (season->ChildCount() == 0 && ShopController::Instance) ShowSeason();
  mark->SetActive(MapController::Instance && MapController::Instance->HasChangesToShow());
}

void GardenScreen::OnUpdate() {
  const Ref<CameraController> eye = CameraController::Instance;
  if (eye) picture->SetCamera(eye->Camera());
  picture->Object().SetActive(eye && eye->IsGardenShown.Get());
  buttons->SetActive(CameraController::IsGardenInFront());
}

}  // namespace Vestra
