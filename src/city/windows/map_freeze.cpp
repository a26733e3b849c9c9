/*
 * Renders the map's camera once into a texture and puts that picture on a mesh that fills the
 * camera's view. The constructor does all of this, so the map is covered as soon as the object
 * exists; afterwards only the blur can be changed, until Remove destroys the picture's object.
 */
#include "city/windows/map_freeze.h"

#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "core/graphics/materials.h"
#include "platform/draw/texture.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"

namespace Ostrel {

using namespace platform;

MapFreeze::MapFreeze() : screenshotMaterial(New<Material>(SCREENSHOT_SHADER)) {
  TheCamera().Stop();
  // Awards fly on, and would stay behind in the picture.
  TheMap().Awards->SetActive(false);
  MakeScreenShot();
  TheMap().Awards->SetActive(true);
}

void MapFreeze::MakeScreenShot() {
  Camera& camera = TheCamera().Camera();
  const Ptr<Texture> picture =
      New<Texture>(static_cast<int>(camera.PixelWidth()), static_cast<int>(camera.PixelHeight()));
  camera.SetTarget(picture);
  camera.RenderNow();
  // The camera draws into the texture for this one rendering only; left in place, the target would
  // keep receiving its later frames.
  camera.SetTarget({});
  screenshotMaterial->SetMainTexture(picture);

  screenshot = SceneObject::Make("screenshot");
  screenshot->SetParent(&camera.Object(), Keep::World);  // its mesh holds places of the world
  screenshot->Add<MeshFilter>().SetSharedMesh(Utils::MakeFullScreenMesh(camera));
  MeshRenderer& renderer = screenshot->Add<MeshRenderer>();
  renderer.SetSharedMaterial(screenshotMaterial);
  renderer.SetSortingLayer(NameOf(SortingLayers::UFO));
}

void MapFreeze::SetBlurRadius(float blurRadius) {
  // The shader is chosen before the radius is set, as only the blurred one is given a radius; 0 or
  // less goes back to the sharp picture.
  screenshotMaterial->SetShader(blurRadius > 0 ? SCREENSHOT_BLUR_SHADER : SCREENSHOT_SHADER);
  if (blurRadius > 0) screenshotMaterial->SetNumber("_Radius", blurRadius);
}

void MapFreeze::Remove() {
  if (screenshot) screenshot->Destroy();
}

}  // namespace Ostrel
