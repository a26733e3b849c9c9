#pragma once

#include "city/hud/widgets/exercise_skip_button.h"
#include "city/quests/exercises/exercise.h"
#include "platform/scenes/component.h"

namespace platform {
class Button;
class CanvasGroup;
class Image;
class Text;
}  // namespace platform

namespace Vestra {
class ItemIcon;
struct QuestItem;
}  // namespace Vestra

namespace Ostrel {

class QuestDescription;

// One thing that a task wants from the merge board. A tap leads there.
class MergeQuestItem final : public platform::Component {
 public:
  static void Describe(platform::Description<MergeQuestItem>);

  void SetData(const Vestra::QuestItem& item);

 private:
  platform::Ref<Vestra::ItemIcon> _itemIcon;
  platform::Ref<platform::Text> _textCount;
  std::vector<platform::Ref<platform::SceneObject>> _goComplete;
  platform::Ref<platform::Button> _button;
};

// What shows a running task and follows it: a row, or the header of the main quest.
class ExerciseView : public platform::Component {
 public:
  static void Describe(platform::Description<ExerciseView>);

  platform::Ref<platform::Button> HelpButton, UseButton;

  void Remove();
  void Reset();  // lets the task go

 protected:
  void Bind(Exercise& shown);
  void HideButtons();
  void OfferNextStep();  // to hand it in, or the way to where it is done
  void OfferHelp(const std::string& label, Vestra::Callback<> action);
  static int ShownCount(const Exercise& shown);
  static std::string CountText(const Exercise& shown);  // "3/5"

  platform::Ptr<Exercise> exercise;
  platform::Ptr<platform::Counted> binding;  // owns all that ends when the task is let go

 private:
  virtual void UpdateData() = 0;
  virtual void UpdateCount() = 0;
  virtual void OnReset() {}  // it had a task
  void OnDisable() override { Reset(); }

  platform::Ref<platform::Text> HelpButtonText;
};

// A task of a quest, with what the player can do about it.
class QuestExerciseElement final : public ExerciseView, public IExerciseSkip {
 public:
  static void Describe(platform::Description<QuestExerciseElement>);

  // Whichever of the following three fits the quest as it stands.
  void Show(const QuestDescription& quest, int index);
  void ReuseFailed(const Exercise& failedExercise);
  void ReuseQuestHolder(const ExerciseDescription& description, int entityId);

  void Skip(std::optional<int> boosterId) override;

 private:
  void OnWake() override;
  void UpdateData() override;
  void UpdateCount() override { ShowCount(*exercise); }
  void ReuseInternal(const ExerciseDescription& description);
  void ShowMergeItems(int mergeQuest);
  void ShowProgress(const Exercise& shown);
  void ShowCount(const Exercise& shown);
  void OfferEntityHolder(int entityId);

  platform::Ref<platform::SceneObject> IsOkImage, DefaultBg, ExpiredBg, FinishedBg, line, _singleItemGo,
      _itemsGo, _compelteBGGo;
  platform::Ref<platform::Image> Icon;
  platform::Ref<platform::Text> DescText, CountField;
  platform::Ref<platform::Text> loneText;  // of a task that has no count yet
  platform::Ref<platform::CanvasGroup> CanvasGroup;
  platform::Ref<ExerciseSkipButton> skipButton;
  std::vector<platform::Ref<MergeQuestItem>> _mergeQuestItems;
};

}  // namespace Ostrel
