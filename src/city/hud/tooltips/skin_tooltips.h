#pragma once

#include "city/hud/tooltips/animated_tooltip.h"

namespace platform {
class Button;
}  // namespace platform

namespace Ostrel {

class Entity;

// Offers a new look for the building below.
class NewSkinTooltip final : public AnimatedTooltip {
 public:
  static void Describe(platform::Description<NewSkinTooltip>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/Tooltips/Reskin";

  void Init(Entity& building);

 private:
  void OnLateUpdate() override;

  platform::Ref<Entity> entity;
  platform::Ref<platform::Button> button;
};

// Keeps at most one such offer over each building.
class SkinsTooltipController final : public platform::Counted {
 public:
  void ShowNewSkin(Entity& entity);  // only over one that works, and is on this map
  void RemoveTooltip(const Entity& entity);
  void Clear(int entityId);  // of all buildings of a kind

 private:
  struct Offer {
    platform::Ref<Entity> entity;
    platform::Ref<NewSkinTooltip> tooltip;
  };

  std::vector<Offer> tooltipsByEntity;
};

}  // namespace Ostrel
