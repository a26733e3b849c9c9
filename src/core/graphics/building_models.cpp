/*
 * Dresses models when their components wake or are enabled. BuildingPrefabHelper sets its
 * material, its click paths and its mesh in turn, each only when the data for it is there. Its
 * material is asked for by name from a common store, while ExtSpriteRenderer makes a new one each
 * time it is enabled.
 */
#include "core/graphics/building_models.h"

#include "city/hud/effects/shaders_controller.h"
#include "core/constants/city_game.h"
#include "core/resources/resources_manager.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(MeshInternal) { FIELDS(name, vertices, uv, triangles); }

DESCRIBE(BuildingPrefabHelper) {
  BASE(Component);
  FIELDS(Mirror, Centered, Shader, MeshFilter, PolygonCollider2D, MeshRenderer, PCArrayExternal,
         PCArrayInternal, MainTexture, AlphaTexture, Mesh);
}

DESCRIBE(CustomMapobjectHelper) {
  BASE(Component);
  FIELDS(Renderers, TintEnable, ClickArea, DisablePositionUpdate);
}

DESCRIBE(ExtSpriteRenderer) {
  BASE(Component);
  FIELDS(shader, AlphaTexture);
}

std::string BuildingPrefabHelper::MaterialName() const {
  // A plain model with the textures "mill" and "mill_a" gives "n_millmill_a". A set Shader takes
  // the place of the prefix, and the object's name stands in for a lacking main texture.
  return Shader.value_or(Mirror ? "m_" : "n_") +
         (MainTexture ? MainTexture->Picture().Name() : Object().Name()) +
         (AlphaTexture ? AlphaTexture->Picture().Name() : "");
}

const IPCArray* BuildingPrefabHelper::PCArray() const {
  // The external outline wins when both are set.
  if (PCArrayExternal) return PCArrayExternal.Get();
  return PCArrayInternal.Get();
}

void BuildingPrefabHelper::OnWake() {
  if (MainTexture) SetMaterial();
  if (PCArray() && PolygonCollider2D) PCArray()->SetPaths(*PolygonCollider2D);
  if (!Mesh || Mesh->triangles.empty()) return;
  // The member Mesh hides the type of that name here, so the type needs its namespace.
  const auto mesh = New<platform::Mesh>();
  mesh->vertices = Mesh->vertices;
  mesh->texturePlaces = Mesh->uv;
  mesh->triangles = Mesh->triangles;
  mesh->RecalculateBounds();
  MeshFilter->SetSharedMesh(mesh);
}

void BuildingPrefabHelper::SetMaterial() {
  const bool canShare = ResourcesManager::Instance && ResourcesManager::Instance->MaterialsHash;
  // Without a manager or its store, a store made for this call alone still yields a material.
  const Ptr<MaterialsHash> materials =
      canShare ? ResourcesManager::Instance->MaterialsHash : New<MaterialsHash>();
  Material& material = materials->GetMaterial(MaterialName(), Mirror, Shader.value_or(""));
  material.SetMainTexture(MainTexture->Picture());
  if (!Mirror && AlphaTexture) material.SetTexture(Consts::ALPHA_TEXTURE, AlphaTexture->Picture());
  MeshRenderer->SetSharedMaterial(material);
}

void ExtSpriteRenderer::OnEnable() {
  SpriteRenderer& renderer = *Object().Find<SpriteRenderer>();
  const auto material = New<Material>(shader);
  if (renderer.GetSprite()) material->SetMainTexture(renderer.GetSprite()->Picture());
  if (AlphaTexture) material->SetTexture(Consts::ALPHA_TEXTURE, AlphaTexture->Picture());
  renderer.SetSharedMaterial(material);
}

}  // namespace Ostrel
