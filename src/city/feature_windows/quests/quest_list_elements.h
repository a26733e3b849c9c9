#pragma once

#include "city/feature_windows/quests/quest_exercise_element.h"
#include "city/hud/lists/simple_list.h"
#include "platform/ui/layout/recycling_list.h"

namespace platform {
class Slider;
}

// The overview of the quests window: the story at the top, and below it all other quests.
namespace Ostrel {

class EntityData;
class TimerBehaviour;
struct QuestInfo;

class QuestItemCellView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<QuestItemCellView>);

  void SetData(const QuestInfo& entry);
  void OnPosClick();
  void OnDetailsClick();

 private:
  void OnWake() override { rows_.emplace(*_cellViewContainer); }

  platform::Ref<platform::SceneObject> _cellViewContainer, _posButton, pendingNote;
  platform::Ref<platform::Text> _title, _progressGaugeText;
  platform::Ref<platform::Image> _icon;
  platform::Ref<platform::Slider> _progressGauge;
  platform::Ref<TimerBehaviour> timer;
  std::optional<SimpleList<QuestExerciseElement>> rows_;
  platform::Ptr<QuestDescription> _questDescription;
};

// Something that the main quest pays or unlocks.
class MainQuestItem final : public platform::Component {
 public:
  static void Describe(platform::Description<MainQuestItem>);

  void Set(const Resource& resource);
  void Set(const EntityData& entityData, const std::string& text);

 private:
  platform::Ref<platform::Image> _icon;
  platform::Ref<platform::Text> _text;
};

// The first task of the main quest.
class MainQuestElement final : public ExerciseView {
 public:
  static void Describe(platform::Description<MainQuestElement>);

  void SetData(const QuestInfo& entry);
  void TutorialClickHelp();
  void OnDetailsClick();

 private:
  void OnWake() override { items_.emplace(*_cellViewContainer); }
  void UpdateData() override;
  void UpdateCount() override;
  void ShowTask();
  void ShowItems(const std::vector<platform::Ptr<EntityData>>& unlocked);

  platform::Ref<platform::SceneObject> _cellViewContainer;
  platform::Ref<platform::Slider> _progressBar;
  platform::Ref<platform::Text> _countField, _descText, title;
  platform::Ref<platform::Image> icon;
  std::optional<SimpleList<MainQuestItem>> items_;
  platform::Ptr<QuestDescription> _questDescription;
};

// Stands where the main quest would, while the story waits for the player's next levels.
class NextChapterNote final : public platform::Component {
 public:
  static void Describe(platform::Description<NextChapterNote>);
  bool Show(bool hasRoom);  // whether there is anything to say

 private:
  platform::Ref<platform::Text> text;
};

}  // namespace Ostrel
