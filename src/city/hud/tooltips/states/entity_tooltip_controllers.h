#pragma once

#include <optional>

#include "city/hud/tooltips/tooltip_type.h"
#include "platform/stream/event.h"

namespace Ostrel {

class BuildingEntity;
class CraftEntity;
class EntityBehaviour;
class RandomQuestManager;

// Chooses the tooltip of a building for which its state alone does not tell.
class IEntityTooltipController : public platform::Counted {
 public:
  platform::Event<EntityBehaviour&> OnSetTooltip;
  virtual std::optional<TooltipType> Tooltip() const = 0;  // none: that of its state
  virtual void Init() = 0;
};

// Watches from the end of the construction until the building's view goes.
class BuildingEntityTooltipController : public IEntityTooltipController {
 public:
  std::optional<TooltipType> Tooltip() const final { return tooltip; }
  void Init() final;

 protected:
  explicit BuildingEntityTooltipController(BuildingEntity& entity);
  virtual void InitBuiltBuilding() = 0;
  void SetTooltip(std::optional<TooltipType> value);

  const platform::Ref<BuildingEntity> entity;

 private:
  void OnBuildStepFinished();

  std::optional<TooltipType> tooltip;
};

// The town hall tells of news in the stickerbook.
class AdministrationTooltipController final : public BuildingEntityTooltipController {
 public:
  explicit AdministrationTooltipController(BuildingEntity& entity)
      : BuildingEntityTooltipController(entity) {}

 private:
  void InitBuiltBuilding() override;
  void FollowStickerbook();
};

class CraftTooltipController final : public BuildingEntityTooltipController {
 public:
  CraftTooltipController(CraftEntity& entity, bool customTooltipEnabled);

 private:
  void InitBuiltBuilding() override;
  void Evaluate();

  const bool customTooltipEnabled;  // idle, it shows a picture of its own
};

// A checkmark while one of its orders can be delivered; else it sleeps.
class OrderboardTooltipController final : public BuildingEntityTooltipController {
 public:
  OrderboardTooltipController(BuildingEntity& entity, RandomQuestManager& orderManager);

 private:
  void InitBuiltBuilding() override;
  void Evaluate();
  void SetUserSawQuestStarted(bool saw) const;

  const platform::Ref<RandomQuestManager> orderManager;
};

}  // namespace Ostrel
