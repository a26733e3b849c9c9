#pragma once

#include <optional>

#include "city/hud/lists/simple_list.h"
#include "city/hud/tooltips/states/tooltip_base.h"
#include "platform/ui/input/event_system.h"

namespace platform {
class Button;
class Image;
class Slider;
class Text;
class VerticalGroup;
}  // namespace platform

namespace Ostrel {

class BuildingEntity;
class CooldownState;
class Entity;
class EntityBehaviour;
class ProductionQueueEntity;
class Resource;

// The tooltips of states that show more than a picture.

// A step of the construction waits for the player.
class BuildingTooltip final : public TooltipBase {
 public:
  static void Describe(platform::Description<BuildingTooltip>);
  void Init(const BuildingEntity& entity);

 private:
  platform::Ref<platform::Text> text;
  platform::Ref<platform::Image> defaultImage, completeImage;
};

// The workers are busy with a step.
class CooldownBuildingTooltip final : public TooltipBase {
 public:
  static void Describe(platform::Description<CooldownBuildingTooltip>);
  void Init(const BuildingEntity& entity);
  platform::Tween CreateTween() override { return CreateBounceTween(*tweenedContainer); }

 private:
  void OnUpdate() override;
  void ShowTimeLeft();

  platform::Ref<platform::SceneObject> tweenedContainer;
  platform::Ref<platform::Text> stepsTextFiled, timerTextField;
  platform::Ref<CooldownState> cooldownState;
  int shownSeconds_ = -1;
};

// A step asks for a quest.
class QuestBuildingTooltip final : public TooltipBase {
 public:
  static void Describe(platform::Description<QuestBuildingTooltip>);
  void Init(const BuildingEntity& entity);

 private:
  platform::Ref<platform::Text> text;
  platform::Ref<platform::SceneObject> completedIcon;
};

// A bar that fills while something is under way.
class SliderTooltip final : public TooltipBase {
 public:
  static void Describe(platform::Description<SliderTooltip>);
  void Init(std::string name, int time);  // seconds; 0: as long as preparations usually take

  platform::Event<SliderTooltip&> OnEnd;  // in every frame in which it is full

 private:
  void OnUpdate() override;

  platform::Ref<platform::Slider> slider;
  platform::Ref<platform::Text> text;
  float curPosition = 0, totalTime = 1;
};

// What a factory has made.
class ProductTooltip final : public TooltipBase {
 public:
  static void Describe(platform::Description<ProductTooltip>);
  void Init(const Entity& factory);

 private:
  platform::Ref<platform::Image> picture;
};

// A quest wants a ticket brought to this building.
class TicketTooltip final : public TooltipBase {
 public:
  static void Describe(platform::Description<TicketTooltip>);
  void Init(int itemId, EntityBehaviour& holder);

 private:
  platform::Ref<platform::Image> Icon;
};

// A tap on it counts as one on its entity.
class ClickableEntityTooltip : public TooltipBase, public platform::IPointerClick {
 public:
  static void Describe(platform::Description<ClickableEntityTooltip>);

 protected:
  platform::Ref<Entity> entity;

 private:
  void OnPointerClick(const platform::PointerEvent& event) override;
};

class ProductionQueueCompleteItem final : public platform::Component {
 public:
  static void Describe(platform::Description<ProductionQueueCompleteItem>);
  void SetAward(const Resource& resource);
  void SetSpacing(float value);  // lifts it

 private:
  platform::Ref<platform::Image> awardImage;
  platform::Ref<platform::VerticalGroup> layoutGroup;
};

// What a workshop has finished, in an arch.
class ProductionQueueCompleteTooltip final : public ClickableEntityTooltip {
 public:
  static void Describe(platform::Description<ProductionQueueCompleteTooltip>);
  void Init(ProductionQueueEntity& building);

 private:
  static constexpr float VERT_SPACING = 22;

  void ShowAwards();

  platform::Ref<platform::SceneObject> awardsLayout;
  std::optional<SimpleList<ProductionQueueCompleteItem>> awardsList;
};

// Leads to the quest that opens an event of the merge game, or into the running event.
class EventOpenTooltip final : public TooltipBase {
 public:
  static void Describe(platform::Description<EventOpenTooltip>);
  void Init(bool isOpen, std::string eventKey, int questId);

 private:
  platform::Ref<platform::Button> _button;
  platform::Ref<platform::SceneObject> _openTips;
};

}  // namespace Ostrel
