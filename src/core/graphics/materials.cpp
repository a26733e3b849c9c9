/*
 * Helpers for colours, material textures, unshared materials and a mesh that fills the camera's
 * view.
 */
#include "core/graphics/materials.h"

#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"

namespace Vestra {

using namespace platform;

Color Extensions::HexToColor(std::string strings) {
  // A '#' anywhere stops the prefix from being added, so "FF#6464" is read as it stands and gives
  // clear.
  if (!strings.contains('#')) strings.insert(0, "#");
  Color color;
  return color.Unspell(strings) ? color : Color::Clear;
}

bool MaterialExt::TrySetTexture(Material& material, std::string_view name, Ptr<Texture> value) {
  if (!material.Has(name)) return false;
  material.SetTexture(name, std::move(value));
  return true;
}

bool MaterialExt::TryGetTexture(const Material& material, std::string_view name, Ptr<Texture>& value) {
  // The value is overwritten even when the result is false.
  value = material.GetTexture(name);
  return material.Has(name);
}

}  // namespace Vestra

namespace Ostrel {

using namespace platform;

void Utils::UpdateShader(Renderer& mr) { mr.SetSharedMaterial(mr.SharedMaterial()->Copy()); }

void Utils::UpdateShader(Renderer& mr, const std::vector<std::string>& textures) {
  // This refers to the material still in use, so everything is read from it before the renderer
  // gets the fresh one.
  const Material& old = *mr.SharedMaterial();
  const Ptr<Material> fresh = New<Material>(old.ShaderName());
  fresh->SetMainTexture(old.MainTexture());
  for (const std::string& texture : textures) fresh->SetTexture(texture, old.GetTexture(texture));
  mr.SetSharedMaterial(fresh);
}

Ptr<Mesh> Utils::MakeFullScreenMesh(const Camera& cam) {
  const Ptr<Mesh> mesh = New<Mesh>();
  mesh->texturePlaces = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
  // The texture places double as view corners, from {0, 0} to {1, 1}, so vertices and places match
  // by index.
  for (const Vector2 corner : mesh->texturePlaces) mesh->vertices.push_back(cam.ViewToWorld(corner));
  mesh->triangles = {2, 1, 0, 2, 3, 1};
  mesh->RecalculateBounds();
  return mesh;
}

}  // namespace Ostrel
