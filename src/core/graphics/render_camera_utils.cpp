/*
 * Draws a city's sign with a camera of its own and stores the picture as a PNG. RedrawTexture
 * decides whether that is needed; if so, WaitFrameForRender runs as a task owned by this
 * component, fills in both signs, renders one frame into a texture, and then writes the
 * preference, the file and the callback in that order.
 */
#include "core/graphics/render_camera_utils.h"

#include "city/entities/direction.h"
#include "platform/draw/world/camera.h"
#include "platform/files/files.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(RenderText) {
  BASE(Component);
  FIELDS(Population, CityName);
}
DESCRIBE(RenderCameraUtils) {
  BASE(Component);
  FIELDS(Cam2Rener, Field_sw, Field_se);
}

void RenderCameraUtils::OnWake() {
  Field_sw->Object().SetActive(false);
  Field_se->Object().SetActive(false);
}

// The sign is seen from the other side.
void RenderCameraUtils::DirectionSet(Direction dir) {
  // For Direction::se the sw sign shows; for the other directions the se sign does.
  Field_sw->Object().SetActive(dir == Direction::se);
  Field_se->Object().SetActive(dir != Direction::se);
}

void RenderCameraUtils::RedrawTexture(std::string fileName, bool rerender, std::string text,
                                      std::string pText, Direction dir, std::string key,
                                      Vestra::Callback<> callback) {
  // With the file present and rerender false, just the direction changes: no text is set and the
  // callback stays silent.
  if (!rerender && FileExists(fileName)) return DirectionSet(dir);
  WaitFrameForRender(std::move(fileName), std::move(text), std::move(pText), dir, std::move(key),
                     std::move(callback))
      .OwnedBy(this);
}

Task<> RenderCameraUtils::WaitFrameForRender(std::string fileName, std::string text, std::string pText,
                                             Direction dir, std::string key, Vestra::Callback<> callback) {
  Cam2Rener->Object().SetActive(true);
  co_await EndOfFrame();
  DirectionSet(dir);
  // Both signs get the texts, though one is hidden, so that a later DirectionSet alone can swap
  // them.
  for (const Ref<RenderText>& field : {Field_sw, Field_se}) {
    field->CityName->SetText(text);
    field->Population->SetText(pText);
  }
  // The former target is dropped before the size is read, and the new texture takes that size.
  Cam2Rener->SetTarget({});
  const Ptr<Texture> picture =
      New<Texture>(static_cast<int>(Cam2Rener->PixelWidth()), static_cast<int>(Cam2Rener->PixelHeight()));
  Cam2Rener->SetTarget(picture);
  Cam2Rener->RenderNow();
  Cam2Rener->Object().SetActive(false);
  Preferences().Set(key, text);
  WriteFile(fileName, picture->Pixels().Png());
  callback();
}

}  // namespace Ostrel
