#pragma once

#include "city/hud/tooltips/actions/action_tooltip.h"

namespace Ostrel {

class EntityBehaviour;

// What an action tooltip is about. It makes the tooltip and fills it.
class ITooltipTarget : public platform::Counted {
 public:
  virtual platform::Ref<ActionTooltip> CreateTooltip(ActionTooltipType type, const ActionTooltip& prefab) = 0;
  virtual void OnStartClose() {}
};

class EntityTooltipTarget final : public ITooltipTarget {
 public:
  explicit EntityTooltipTarget(EntityBehaviour& entityBehaviour);

  platform::Ref<ActionTooltip> ActiveTooltip;  // the last one that it made

  platform::Ref<ActionTooltip> CreateTooltip(ActionTooltipType type);
  platform::Ref<ActionTooltip> CreateTooltip(ActionTooltipType type, const ActionTooltip& prefab) override;

 private:
  const platform::Ref<EntityBehaviour> entityBehaviour;
};

// A piece of land that is still closed.
class ExpansionTooltipTarget final : public ITooltipTarget {
 public:
  ExpansionTooltipTarget(int id, platform::Vector3 expansionWorldPosition)
      : id(id), expansionWorldPosition(expansionWorldPosition) {}

  platform::Ref<ActionTooltip> CreateTooltip(ActionTooltipType type, const ActionTooltip& prefab) override;

 private:
  const int id;
  const platform::Vector3 expansionWorldPosition;
};

}  // namespace Ostrel
