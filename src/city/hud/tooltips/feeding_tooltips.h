#pragma once

#include "city/hud/tooltips/animated_tooltip.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class BusinessEntity;
class Entity;
class EntityBehaviour;
class Production;
class ProductionEntity;
struct IMapObject;

// Floats over an idle building, which one tap on it sets to work.
class BaseFeedingTooltip : public AnimatedTooltip {
 public:
  static void Describe(platform::Description<BaseFeedingTooltip>);

 protected:
  void Init(Entity& building, Production& offered);
  void OnLateUpdate() override;
  void OnClose() override;

  platform::Ref<platform::Image> image;
  platform::Ref<Entity> entity;
  platform::Ref<Production> production;
  bool isClicked = false;

 private:
  void Place();

  platform::Ptr<platform::Tie> moves_;
  bool wasNear_ = true;
};

// Offers what another factory of its kind has just begun.
class FeedingTooltip final : public BaseFeedingTooltip {
 public:
  static void Describe(platform::Description<FeedingTooltip>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/Tooltips/FeedingTooltip";

  void Init(Production& offered, ProductionEntity& productionEntity);
  void OnClick();
};

// Shows what it costs to stock a business.
class ChargeTooltip final : public BaseFeedingTooltip {
 public:
  static void Describe(platform::Description<ChargeTooltip>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/Tooltips/ChargeTooltip";

  void Init(Production& offered, BusinessEntity& businessEntity);
  void OnClick();
  void ScrollToScreen();

 private:
  platform::Ref<platform::Text> Count;
};

// Holds the tooltips of the feeding mode, one list at a time.
class FeedingTooltipController final : public platform::Counted {
 public:
  using Entities = std::vector<platform::Ptr<Entity>>;

  void SetProductionsList(const Entities& entities2Feed, Production& production);
  void SetBusinessList(const Entities& entities2Feed, BusinessEntity& first);

  platform::Ref<AnimatedTooltip> GetTooltip(const Entity& entity) const;
  bool ContainsEntity(const platform::Ref<IMapObject>& pressedMapObject) const;
  bool RemoveTooltip(const Entity& entity);
  void ClearAll();

 private:
  struct Entry {
    platform::Ref<Entity> entity;
    platform::Ref<AnimatedTooltip> tooltip;
  };

  void WatchWindows();

  std::vector<Entry> list;
  platform::Ptr<platform::Tie> windows_;
};

}  // namespace Ostrel
