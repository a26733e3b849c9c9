#pragma once

#include "city/hud/widgets/exercise_skip_button.h"
#include "city/quests/slots/quest_slots.h"
#include "city/quests/slots/random_quest.h"

namespace platform {
class CanvasGroup;
class Image;
}  // namespace platform

namespace Ostrel {

class BaseTimer;

// The picture of a task, and how far it is.
class BingoExerciseObject final : public platform::Component {
 public:
  static void Describe(platform::Description<BingoExerciseObject>);
  static constexpr std::string_view PATH = "Prefabs/UI/Windows/Bingo/BingoExerciseObject";
  static BingoExerciseObject& Crete(platform::SceneObject& layout, Exercise& shown,
                                    Vestra::Callback<> exerciseCountChange);

  platform::Ref<platform::Image> Icon;

  void Init(Exercise& shown, Vestra::Callback<> countChange);
  void ClearSubscriptions();

 private:
  void OnCountChanged();
  void UpdateCount();

  platform::Ref<platform::Text> CountField;
  platform::Ptr<Exercise> exercise;
  Vestra::Callback<> exerciseCountChange;
};

// One slot on the screen: its quest, or its rest, or a spinner while the next quest is on its way.
class RandomQuestObjectBase : public platform::Component, public IExerciseSkip {
 public:
  static void Describe(platform::Description<RandomQuestObjectBase>);

  platform::Ref<platform::SceneObject> MainProgressContainer, CompleteContainer, ProcessContainer,
      WaitingContainer, WatingInfo, WaitCircle, HintButton, checkMark;
  platform::Ref<BingoExerciseObject> ExerciseElement;
  platform::Ref<platform::Text> DescriptionField, PriceCost;
  platform::Ref<BaseTimer> Timer;
  platform::Ref<platform::Button> ShowButton, RewardButton;
  platform::Ref<ExerciseSkipButton> skipButton;

  const platform::Ptr<Ostrel::Exercise>& Exercise() const { return exercise; }
  int SlotId() const { return slotId; }
  void SetSlotId(int id);  // and it takes that place among its siblings
  platform::CanvasGroup& CanvasGroup() const;

  // For the buttons of its template.
  virtual void OnCompleteClick() = 0;
  virtual void OnSpeedUpClick() = 0;
  void OnGetQuestClick();
  void OnHelpClick();
  virtual void OnClickHint();

 protected:
  void OnWake() override { InitSkipButton(*skipButton); }
  virtual void InitSkipButton(ExerciseSkipButton& button) { button.Init(*this); }
  virtual void CheckIsCompleted() = 0;
  virtual void ClearSubscriptions();

  void Show(const RandomQuestSlotBase& shown, int exerciseIndex);
  void UpdateSkip();
  void OnCountInexerciseChange() { UpdateSkip(); }
  void OnTimer();
  std::string HintText() const;

  platform::Ptr<Vestra::TimerManager::ITimer> timer;
  platform::Ptr<Ostrel::Exercise> exercise;  // the subclass chooses it
  int exerciseInd = 0, slotId = 0;
};

// A subclass's description names RandomQuestObjectBase as its base.
template <class T>
class RandomQuestObject : public RandomQuestObjectBase {
 public:
  const platform::Ptr<T>& Quest() const { return quest; }

 protected:
  void Reuse(RandomQuestSlot<T>& shown, int exerciseIndex) {
    ClearSubscriptions();
    slot = shown;
    quest = shown.Quest;
    Show(shown, exerciseIndex);
  }

  platform::Ptr<T> quest;
  platform::Ptr<RandomQuestSlot<T>> slot;
};

}  // namespace Ostrel
