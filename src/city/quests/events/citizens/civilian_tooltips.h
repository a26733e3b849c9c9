#pragma once

#include "city/hud/tooltips/animated_tooltip.h"
#include "city/quests/slots/random_quest_manager.h"

namespace platform {
class Button;
class Image;
}  // namespace platform

namespace Ostrel {

class RandomQuestPromotion;
class UnitBehaviourBase;

enum class InputMode;

// One look of the tooltip. That of a quest shows its open tasks in turn.
class RandomQuestCivilianTooltipState final : public platform::Component {
 public:
  static void Describe(platform::Description<RandomQuestCivilianTooltipState>);
  INNER_ENUM(Type, Unknown, Loader, Quest);

  Type type = Type::Unknown;
  void UpdateState(std::vector<platform::Ptr<Exercise>> open);
  void UpdateNextExercise();  // for its animation

 private:
  void ShowExercise();

  platform::Ref<platform::Animator> animator;
  platform::Ref<platform::SceneObject> back, completed;
  std::vector<platform::Ref<platform::Image>> iconImages;
  std::vector<platform::Ref<platform::SceneObject>> checkmarks;
  std::size_t imageIndex = 0, exerciseIndex = 0;
  std::vector<platform::Ptr<Exercise>> exercises;
};

// Floats over a citizen who has a quest of an event, and opens it.
class CivilianTooltip final : public AnimatedTooltip {
 public:
  static void Describe(platform::Description<CivilianTooltip>);
  static constexpr std::string_view PREFAB_PATH =
      "Prefabs/Tooltips/CivilianTooltips/RandomQuestCivilianTooltip";
  static platform::Ref<CivilianTooltip> Of(const RandomQuestSlotBase& slot);  // may be empty

  void Init(UnitBehaviourBase& unit, RandomQuestPromotion& event, PromotionQuestSlot& slot);
  platform::Ref<UnitBehaviourBase> Civilian;
  platform::Ref<platform::Button> button;

 private:
  void OnLateUpdate() override;
  void FollowQuest();
  void UpdateState();
  void OnClick();

  std::vector<platform::Ref<RandomQuestCivilianTooltipState>> states;
  platform::Ptr<RandomQuestPromotion> promotion;
  platform::Ptr<PromotionQuestSlot> questSlot;
  float tooltipPivot = 0;
};

class CivilianTooltipController final : public platform::Counted {
 public:
  void CreateTooltip(UnitBehaviourBase& civilian, RandomQuestPromotion& promotion, PromotionQuestSlot& slot);
  platform::Ref<CivilianTooltip> GetTooltip(const UnitBehaviourBase& civilian) const;  // none that is closing
  void OnInputModeChanged(InputMode inputMode);

 private:
  std::vector<platform::Ref<CivilianTooltip>> tooltips_;
};

}  // namespace Ostrel
