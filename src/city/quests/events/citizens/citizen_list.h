#pragma once

#include "city/hud/widgets/exercise_skip_button.h"
#include "city/quests/slots/random_quest_manager.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Slider;
class Template;
}  // namespace platform

namespace Ostrel {

class BaseTimer;
class CitizenQuestPromotionWindow;
class LocalizationComponent;
class RandomQuestPromotion;
class RandomQuestPromotionHint;

struct CitizenExerciseData {
  platform::Ptr<PromotionQuestSlot> QuestSlot;
  platform::Ptr<RandomQuestPromotion> Promotion;
  platform::Ref<CitizenQuestPromotionWindow> ParentWindow = {};
};

// A citizen with his quest: a panel in a row of the event's window, or in a window of its own.
class CitizenExercisePromotionWindow final : public platform::Component, public IExerciseSkip {
 public:
  static void Describe(platform::Description<CitizenExercisePromotionWindow>);
  using Data = CitizenExerciseData;

  void Init(const Data& shown);  // again for each quest of the slot
  void Skip(std::optional<int> boosterId) override;
  void OnCompelteClick();
  void ShowHint();

 private:
  struct Listening final : platform::Counted {};  // to one quest
  using Exercises = std::vector<platform::Ptr<Exercise>>;

  void OnWake() override;
  void OnDisable() override { OnClose(); }
  void OnClose() { listening_->Untie(); }
  void ShowProgress();
  void OnProgressChanged();
  void InitQuest();
  void InitExercises();
  void OnQuestFinished(const QuestEventData& finished);
  Exercises NeedSkipExercises() const;
  Exercises NeedUseExercises() const;
  static int GetSkipCost(const Exercises& exercises);

  platform::Ref<platform::SceneObject> exerciseLayout, exercisesSpinner;
  platform::Ptr<platform::Template> exerciseOriginal, exerciseOriginalShort;
  platform::Ref<platform::Image> avatarIcon;
  platform::Ref<platform::Text> avatarNameTextField;
  platform::Ref<LocalizationComponent> message;
  platform::Ref<platform::Button> skipQuestButton, completeButton;
  platform::Ref<ExerciseSkipButton> skipButton;
  platform::Ref<platform::Animator> anim;
  // The event's progress. All are missing in a row, whose window shows it.
  platform::Ref<platform::Slider> progressSlider;
  platform::Ref<platform::Text> progressText;
  platform::Ref<platform::Image> progressItemIcon;
  platform::Ref<platform::Button> hintButton, giftView;
  platform::Ref<platform::SceneObject> progressPanel;
  std::vector<platform::Ptr<platform::Template>> giftPrefabs;

  Data data;
  platform::Ref<RandomQuestPromotionHint> promotionHint;
  bool isShifted_ = false;
  const platform::Ptr<platform::Counted> listening_ = platform::New<Listening>();
};

// What a tap on a citizen in the street opens.
class CitizenQuestWindow final : public BaseWindow, public IWindowFromData<CitizenExerciseData> {
 public:
  static void Describe(platform::Description<CitizenQuestWindow>);

  using BaseWindow::Init;
  void Init(const CitizenExerciseData& data) override;
};

class ActiveCitizenLayout final : public platform::Component {
 public:
  static void Describe(platform::Description<ActiveCitizenLayout>);
  static constexpr std::string_view PATH_AVATARSAVE = "PROMOTIONA_SLOT_";

  void Reuse(const CitizenExerciseData& data);

 private:
  void ShowAvatar();
  void OnQuestProgress(const RandomPromotionQuest& progressed);
  void OnQuestFinished(const RandomPromotionQuest& finished);
  std::string AvatarKey() const;

  platform::Ref<platform::Image> avatarIcon;  // may be missing
  platform::Ref<platform::Image> outcomeImage;
  platform::Ref<platform::Text> outcomeText;
  platform::Ref<platform::SceneObject> progressMark;
  platform::Ref<CitizenExercisePromotionWindow> eWindow;
  platform::Ptr<RandomPromotionQuest> quest;
};

class CooldownCitizenLayout final : public platform::Component {
 public:
  static void Describe(platform::Description<CooldownCitizenLayout>);

  void Reuse(const CitizenExerciseData& data);

 private:
  platform::Ref<platform::Button> speedUpButton;
  platform::Ref<BaseTimer> cooldownTimer;
  platform::Ref<platform::Text> skipCost;
};

// Asks for the slot's next quest, or leads to the citizen who has it.
class UnknownCitizenLayout final : public platform::Component {
 public:
  static void Describe(platform::Description<UnknownCitizenLayout>);

  void Reuse(const CitizenExerciseData& data);

 private:
  platform::Ref<platform::Image> avatarIcon;  // may be missing
  platform::Ref<CitizenExercisePromotionWindow> eWindow;
};

// The row of one slot.
class CitizenLayoutManager final : public platform::Component {
 public:
  static void Describe(platform::Description<CitizenLayoutManager>);

  void Init(const CitizenExerciseData& shown);
  int SlotId() const { return data.QuestSlot->Id; }
  void Refresh();  // to the state of its slot

 private:
  platform::Ref<ActiveCitizenLayout> activeStateLayout;
  platform::Ref<CooldownCitizenLayout> cooldownLayout;
  platform::Ref<UnknownCitizenLayout> unknownLayout;
  CitizenExerciseData data;
};

struct CitizenListController {
  static void Describe(platform::Description<CitizenListController>);

  void Init(CitizenQuestPromotionWindow& window, RandomQuestPromotion& promotion,
            const platform::Template& listItemPrefab) const;
  void Refresh(int slotId) const;
  void SetActive(bool active) const { listContent->SetActive(active); }
  void Clear() const;

  platform::Ref<platform::SceneObject> listContent;
};

// "Row" for the first slot, "Row (2)" for the third.
std::string NameForSlot(std::string_view name, int slotId);
// Without a tooltip over the slot's citizen it does nothing, and says so.
bool LeadToCitizen(const RandomQuestSlotBase& slot, bool canPass);

}  // namespace Ostrel
