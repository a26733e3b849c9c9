#pragma once

#include <optional>

#include "core/geometry/click_paths.h"
#include "platform/scenes/component.h"

// What the templates of things on the map carry.
namespace platform {
class MeshFilter;
class Renderer;
class Sprite;
}  // namespace platform

namespace Ostrel {

struct MeshInternal {
  static void Describe(platform::Description<MeshInternal>);

  std::string name;
  std::vector<platform::Vector3> vertices;
  std::vector<platform::Vector2> uv;
  std::vector<int> triangles;
};

// Gives a model its material, its click area and its mesh when it wakes.
class BuildingPrefabHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<BuildingPrefabHelper>);

  bool Mirror = false;    // it has no alpha texture of its own
  bool Centered = false;  // it is drawn around the middle of the footprint, not around the entity's cell
  std::optional<std::string> Shader;
  platform::Ref<platform::MeshFilter> MeshFilter;
  platform::Ref<platform::PolygonCollider> PolygonCollider2D;
  platform::Ref<platform::Renderer> MeshRenderer;
  platform::Ptr<Ostrel::PCArray> PCArrayExternal;
  platform::Ptr<Ostrel::PCArrayInternal> PCArrayInternal;
  platform::Ptr<platform::Sprite> MainTexture, AlphaTexture;
  std::optional<MeshInternal> Mesh;

  std::string MaterialName() const;  // under which models that look alike share it
  const IPCArray* PCArray() const;   // null when it has none

 private:
  void OnWake() override;
  void SetMaterial();
};

// A model of several renderers, the first of which is the main one.
class CustomMapobjectHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<CustomMapobjectHelper>);

  std::vector<platform::Ref<platform::Renderer>> Renderers;
  bool TintEnable = true;
  platform::Ref<platform::PolygonCollider> ClickArea;
  bool DisablePositionUpdate = false;
};

// Gives the sprite beside it a material of its own, with the alpha in a second picture.
class ExtSpriteRenderer final : public platform::Component {
 public:
  static void Describe(platform::Description<ExtSpriteRenderer>);

 private:
  void OnEnable() override;

  std::string shader = "Sprites/Default";
  platform::Ptr<platform::Sprite> AlphaTexture;
};

}  // namespace Ostrel
