/*
 * Puts a camera's world among the graphics of a canvas and ties the camera's object to the
 * picture: it is switched on and off with it, and the old camera goes off before a new one is
 * taken. Touches reach that world where no graphic is hit or this picture is the foremost hit.
 */
#include "platform/ui/graphics/camera_picture.h"

#include "platform/draw/draw_list.h"
#include "platform/draw/world/camera.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/input/event_system.h"

namespace platform {

DESCRIBE(CameraPicture) { BASE(Graphic); }

void CameraPicture::SetCamera(Ref<Camera> camera) {
  if (camera == camera_) return;
  SwitchCamera(false);
  camera_ = std::move(camera);
  SwitchCamera(IsActive());
}

void CameraPicture::SwitchCamera(bool on) const {
  if (camera_ && !camera_->Object().IsEnding()) camera_->Object().SetActive(on);
}

bool CameraPicture::Shows(SceneObject& object) const {
  return camera_ && &camera_->Object().Root() == &object.Root();
}

bool CameraPicture::Reaches(const Camera& camera, Vector2 pixel) {
  std::vector<Graphic*> hits;
  EventSystem::HitAll(pixel, hits);
  if (hits.empty()) return true;
  const auto* const picture = dynamic_cast<const CameraPicture*>(hits.front());
  return picture && picture->camera_.Get() == &camera;
}

void CameraPicture::Draw(DrawList& list, const Rect&) const {
  if (!camera_ || !camera_->IsActive()) return;
  // The camera may change the view while it draws; what the canvas draws next needs its own back.
  const DrawList::View view = list.view;
  camera_->Draw(list);
  list.view = view;
}

}  // namespace platform
