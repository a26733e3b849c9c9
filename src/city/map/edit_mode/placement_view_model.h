#pragma once

#include <vector>

#include "platform/scenes/component.h"

namespace platform {
class Sprite;
class Template;
}  // namespace platform

namespace Ostrel {

class Entity;

// Tells houses, fences and other decorations apart on their footprints.
class StampViewModel final : public platform::Component {
 public:
  static void Describe(platform::Description<StampViewModel>);

  void Init(const Entity& entity);
  static float GetScale(const Entity& entity);

 private:
  const platform::Ptr<platform::Sprite>& GetSpriteProto(const Entity& entity) const;

  platform::Ptr<platform::Sprite> SpriteProtoHouse, SpriteProtoFence, SpriteProtoFlower;
};

// The footprint of an entity. While it is active, the entity's picture is hidden.
class PlacementViewModel final : public platform::Component {
 public:
  static void Describe(platform::Description<PlacementViewModel>);
  static PlacementViewModel& Create(Entity& entity, platform::SceneObject& parent);

 private:
  void OnEnable() override { Enable(true); }
  void OnDisable() override { Enable(false); }
  void Enable(bool enable);
  void Redraw();

  platform::Ptr<platform::Template> border;  // one line of the outline
  platform::Ref<StampViewModel> stamp;

  platform::Ref<Entity> entity;
  std::vector<platform::Ref<platform::SceneObject>> lines_;
};

}  // namespace Ostrel
