#pragma once

#include <optional>

#include "platform/object/enum.h"
#include "platform/scenes/component.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

// The details of one quest, inside the quests window.
namespace Ostrel {

class BaseWindow;
class BuildingEntity;
class CooldownSpeedUpHelper;
class FailedQuest;
class LocalizationComponent;
class Quest;
class QuestDescription;
class QuestExerciseElement;
class TimerBehaviour;

ENUM(QuestPanelType, Default, Error, Cooldown, RegularRndTimed, Entity);

class BaseQuestPanel : public platform::Component {
 public:
  static void Describe(platform::Description<BaseQuestPanel>);

  virtual QuestPanelType Type() const = 0;
  virtual void Reuse(int /*questId*/, BaseWindow& window);
  virtual void Reset() {}

 protected:
  platform::Ref<BaseWindow> parentWindow;
};

// Who asks for what, and what he gives for it. After the deadline: the two ways to go on.
class QuestPanel : public BaseQuestPanel {
 public:
  static void Describe(platform::Description<QuestPanel>);

  std::vector<platform::Ref<QuestExerciseElement>> ExerciseElements;

  QuestPanelType Type() const override { return QuestPanelType::Default; }
  void Reuse(int questId, BaseWindow& window) override;
  void Reset() override;

  void Restart();
  void BuyFailed();
  void OpenCheckWindow();

 protected:
  platform::Ptr<QuestDescription> questDescription;

 private:
  void InitQuestAsQuest();
  void ShowFailure(const FailedQuest& failed);
  void ShowAwards();
  void InitExercises();
  void UpdateBuyAllExercise();
  void QuestSkip(bool isConfirmed);
  void OnQuestTurned(int questId);

  platform::Ref<platform::Text> Title, buyAllExercisePrice, discountText;
  platform::Ref<LocalizationComponent> Description, skipQuestCost;
  platform::Ref<platform::Image> Personage;
  platform::Ref<TimerBehaviour> Timer;
  platform::Ref<platform::SceneObject> FailedPanel, RestartButton, skipQuestButton, AwardPanel, awardsLayout,
      buyAllExerciseButton, discountObj;
  platform::Ptr<Quest> quest;  // none unless it is running
};

// A citizen's quest with a deadline, which pays in cash.
class QuestPanelBucks final : public QuestPanel {
 public:
  static void Describe(platform::Description<QuestPanelBucks>);

  QuestPanelType Type() const override { return QuestPanelType::RegularRndTimed; }
  void Reuse(int questId, BaseWindow& window) override;

 private:
  platform::Ref<platform::Text> regularRndTimedAward;
};

// The quest is done, and the workers are busy with its step.
class QuestCooldownPanel final : public BaseQuestPanel {
 public:
  static void Describe(platform::Description<QuestCooldownPanel>);
  enum class State { Preparing, Active, Complete };

  QuestPanelType Type() const override { return QuestPanelType::Cooldown; }
  void Reuse(int questId, BaseWindow& window) override;
  void Reset() override { speedUp = nullptr; }

  void ShowBuilding();
  void SpeedUp();
  void Build();

 private:
  void OnUpdate() override;
  void ShowState(State state);

  platform::Ref<platform::SceneObject> timerPanel, loader, showButton, buildButton, speedUpButton;
  platform::Ref<platform::Text> titleTextField, descrTextField, timerTextField, speedUpCostTextField;
  platform::Ref<platform::Image> iconImage;
  std::optional<State> currentState;
  platform::Ref<BuildingEntity> questEntity;
  platform::Ptr<CooldownSpeedUpHelper> speedUp;
};

// Asks for five of a building. Its id is that of the building.
class EntityPanel final : public BaseQuestPanel {
 public:
  static void Describe(platform::Description<EntityPanel>);

  QuestPanelType Type() const override { return QuestPanelType::Entity; }
  void Reuse(int entityId, BaseWindow& window) override;
  void OnGotoButtonClick();

 private:
  platform::Ref<platform::Text> Title, Description, CountField;
  platform::Ref<platform::Image> Icon;
  int id = 0;
};

class QuestErrorPanel final : public BaseQuestPanel {
 public:
  static void Describe(platform::Description<QuestErrorPanel>);

  QuestPanelType Type() const override { return QuestPanelType::Error; }
};

}  // namespace Ostrel
