#pragma once

#include <map>
#include <vector>

#include "platform/scenes/component.h"

namespace platform {
class Text;
}  // namespace platform

namespace Ostrel {

class DecorEntity;
class Entity;
class ExtraBlinking;
class SimpleEntity;

// By how much decorations raise the rent of the house below.
class DecorBonusTooltip final : public platform::Component {
 public:
  static void Describe(platform::Description<DecorBonusTooltip>);
  void Init(int bonus, int subBonus);  // the second is the share of the decoration that is being moved

 private:
  platform::Ref<platform::Text> label;
};

// Shows what a move would bring before it is confirmed: the bonus of the houses concerned, or that the
// building comes too close to its like.
class DecorBonusTooltipController final : public platform::Counted {
 public:
  static constexpr std::string_view DecorBonusTooltipPath = "Prefabs/Tooltips/DecorBonusTooltip";

  DecorBonusTooltipController();
  ~DecorBonusTooltipController() override;
  void AddEntity(Entity& entity);

 private:
  void Follow(Entity& entity);
  void OnPositionChanged();
  void OnMoveFinished();
  void StopFollowing();

  void UpdateBonusTooltip(SimpleEntity& house, int totalBonus, int subBonus);
  void UpdateTooltipsForAffectedEntities(const DecorEntity& decor);
  void WarnOfForbiddenZone(const Entity& entity);
  void SetHeader(std::string text) const;
  void ClearAll();
  void RemoveBlinkingTweens();

  platform::Ref<Entity> currentEntity;
  std::map<const Entity*, platform::Ref<DecorBonusTooltip>> tooltipByEntity;
  std::vector<platform::Ref<SimpleEntity>> oldAffectedEntities;
  std::vector<platform::Ptr<ExtraBlinking>> blinkingTweens;
};

}  // namespace Ostrel
