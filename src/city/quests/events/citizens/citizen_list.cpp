#include "city/quests/events/citizens/citizen_list.h"

#include "city/config/languages/localization_component.h"
#include "city/economy/currency_manager.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/events/citizens/citizen_window.h"
#include "city/quests/events/citizens/civilian_tooltips.h"
#include "city/quests/events/promotion_hints.h"
#include "city/quests/events/quest_views.h"
#include "city/quests/events/random_quest_promotion.h"
#include "city/quests/exercises/exercise.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/helpers/scene_objects.h"
#include "merge/quests/quest_controller.h"
#include "platform/files/key_value_file.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

std::string NameForSlot(std::string_view name, int slotId) {
  return slotId == 0 ? std::string(name) : Format("{} ({})", name, slotId);
}

bool LeadToCitizen(const RandomQuestSlotBase& slot, bool canPass) {
  const Ref<CivilianTooltip> tooltip = CivilianTooltip::Of(slot);
  if (tooltip) TheTutorials().StartTutorial(New<ShowCivilianTooltipTutorial>(*tooltip, canPass));
  return static_cast<bool>(tooltip);
}

// --- A citizen's quest

DESCRIBE(CitizenExercisePromotionWindow) {
  BASE(Component);
  FIELDS(progressSlider, progressText, progressItemIcon, exerciseLayout, exerciseOriginal,
         exerciseOriginalShort, avatarIcon, avatarNameTextField, message, exercisesSpinner, hintButton,
         progressPanel, giftView, skipQuestButton, skipButton, completeButton, giftPrefabs, anim);
}

void CitizenExercisePromotionWindow::OnWake() {
  skipButton->Init(*this);
  completeButton->OnClick.Add(this, &CitizenExercisePromotionWindow::OnCompelteClick);
  skipQuestButton->OnClick.Add(this, [this] {
    TheWindows().OpenWindowOnTop(CitizenQuestSkipWindow::Data(*data.Promotion, *data.QuestSlot,
                                                              *data.Promotion->CooldownDataProvider));
  });
  if (!progressPanel) return;
  for (Button* button : {&*hintButton, &*giftView, &progressSlider->Object().FindOrAdd<Button>()})
    button->OnClick.Add(this, &CitizenExercisePromotionWindow::ShowHint);
}

void CitizenExercisePromotionWindow::Init(const Data& shown) {
  OnClose();
  data = shown;
  data.Promotion->StartIfShown();
  if (data.ParentWindow && data.ParentWindow->TabsEnabled() && !std::exchange(isShifted_, true))
    Object().SetLocalPosition(Object().LocalPosition() + Vector3{data.ParentWindow->TabsOffset(), 0, 0});
  if (progressPanel) ShowProgress();

  ShowQuestGiver(*data.QuestSlot, *avatarIcon, *avatarNameTextField);
  if (const auto words = data.QuestSlot->Character ? data.QuestSlot->Character->Message() : std::nullopt)
    message->SetAsLangKey(words->Start);
  data.Promotion->OnStatusChanged.Add(listening_, [this] {
    if (data.Promotion->HasEnded()) OnClose();
  });
  if (data.QuestSlot->Quest) return InitQuest();

  Utils::DestroyAllChildren(*exerciseLayout);
  SetShown(*skipQuestButton, false);
  exercisesSpinner->SetActive(true);
  InitExercises();
  data.Promotion->QuestManager->OnQuestStarted.Add(listening_,
                                                   [this](const Ptr<RandomPromotionQuest>& quest) {
                                                     if (quest->SlotId == data.QuestSlot->Id)
                                                       Init(Data(data));
                                                   });
}

void CitizenExercisePromotionWindow::ShowProgress() {
  const RandomQuestPromotion& promotion = *data.Promotion;
  IconsManager::Instance->SetItemIconToImage(*progressItemIcon, promotion.NeedResource->ItemId);
  Utils::DestroyAllChildren(giftView->Object());
  if (promotion.Stage < std::ssize(giftPrefabs))
    Instantiate(*giftPrefabs[promotion.Stage], &giftView->Object());
  data.Promotion->OnProgress.Add(listening_, [this] { OnProgressChanged(); });
  OnProgressChanged();
}

void CitizenExercisePromotionWindow::OnProgressChanged() {
  progressSlider->SetNormalizedValue(data.Promotion->Progress());
  progressText->SetText(
      Format("{}/{}", data.Promotion->GetHaveResource(), data.Promotion->GetNeedResource()));
}

void CitizenExercisePromotionWindow::ShowHint() {
  if (!promotionHint) promotionHint = RandomQuestPromotionHint::Open(*data.Promotion, *progressPanel);
}

void CitizenExercisePromotionWindow::InitQuest() {
  RandomPromotionQuest& quest = *data.QuestSlot->Quest;
  exercisesSpinner->SetActive(false);
  SetShown(*skipQuestButton, quest.CanRemove);
  Utils::DestroyAllChildren(*exerciseLayout);
  const Template& pattern = *(quest.Exercises.size() < 3 ? exerciseOriginal : exerciseOriginalShort);
  for (int index = 0; const Ptr<Exercise>& exercise : quest.Exercises) {
    RandomPromotionQuestObject::Create(*exerciseLayout, *data.QuestSlot, *data.Promotion, pattern, index++,
                                       false)
        .Object()
        .MoveLast();
    exercise->OnCountVusialChanged.Add(listening_, [this] { InitExercises(); });
    exercise->OnChanged.Add(listening_, [this] { InitExercises(); });
  }
  data.Promotion->QuestManager->OnQuestFinished.Add(
      listening_, [this](const QuestEventData& finished) { OnQuestFinished(finished); });
  quest.OnDropped.Add(listening_, [this] { OnClose(); });
  InitExercises();
  data.Promotion->QuestManager->SetQuestProgressViewed(quest);
}

auto CitizenExercisePromotionWindow::NeedSkipExercises() const -> Exercises {
  Exercises open = data.QuestSlot->Quest ? data.QuestSlot->Quest->Exercises : Exercises();
  std::erase_if(
      open, [](const auto& task) { return task->IsFinished() || task->CanRemove() || !task->SkipCost(); });
  return open;
}

auto CitizenExercisePromotionWindow::NeedUseExercises() const -> Exercises {
  Exercises ready = data.QuestSlot->Quest ? data.QuestSlot->Quest->Exercises : Exercises();
  std::erase_if(ready, [](const auto& task) { return task->IsFinished() || !task->CanRemove(); });
  return ready;
}

int CitizenExercisePromotionWindow::GetSkipCost(const Exercises& exercises) {
  int cash = 0;
  for (const Ptr<Exercise>& task : exercises) cash += task->SkipCost().value_or(0);
  return cash;
}

void CitizenExercisePromotionWindow::InitExercises() {
  const int cash = GetSkipCost(NeedSkipExercises());
  SetShown(*skipButton, cash > 0);
  skipButton->UpdatePrice(cash, true);  // a pass skips one task, and this is the price of all
  SetShown(*completeButton, cash == 0 && !NeedUseExercises().empty());
}

// One price for all that is missing. What he has ready goes with it, once he has paid.
void CitizenExercisePromotionWindow::Skip(std::optional<int>) {
  const Exercises skipped = NeedSkipExercises();
  if (skipped.empty()) return;
  std::vector<int> costs;
  std::vector<SignalStream> changes{data.Promotion->Stops()};
  for (const Ptr<Exercise>& task : skipped) {
    costs.push_back(task->SkipCost().value());
    changes.push_back(task->SkipCostChanges());
  }
  const auto skip = [panel = Ref(*this), skipped, costs](PayResult result) {
    if (result != PayResult::Success) return;
    for (std::size_t i = 0; i < skipped.size(); ++i) skipped[i]->Skipped({costs[i], {}});
    if (panel) panel->OnCompelteClick();
  };
  const auto price = New<Resource>(AwardType::cash, GetSkipCost(skipped));
  FollowSkip(*data.Promotion, PayForSkip(price, Merge(changes)).Also(skip));
}

void CitizenExercisePromotionWindow::OnCompelteClick() {
  for (const Ptr<Exercise>& task : NeedUseExercises()) task->Remove();
  PlayCitySound(AudioClipType::GenericClick);
}

void CitizenExercisePromotionWindow::OnQuestFinished(const QuestEventData& finished) {
  if (finished.Slot != data.QuestSlot) return;
  RandomQuestPromotion& promotion = *data.Promotion;
  promotion.Credit(promotion.TakeProgressAward(*finished.Quest));
  if (anim) anim->SetTrigger("Award");
  if (!data.ParentWindow && promotion.Status() != PromotionStatus::canTakeAward)
    TheWindows().OpenWindowOnTop(promotion.WindowPrefabPath(), Ptr<Promotion>(promotion));
}

DESCRIBE(CitizenQuestWindow) { BASE(BaseWindow); }

void CitizenQuestWindow::Init(const CitizenExerciseData& data) {
  const auto closeWithQuest = [this, slot = data.QuestSlot](const QuestEventData& ended) {
    if (ended.Slot == slot) Close();
  };
  data.Promotion->QuestManager->OnQuestFinished.Add(this, closeWithQuest);
  data.Promotion->QuestManager->OnQuestDropped.Add(this, closeWithQuest);
  Object().FindBelow<CitizenExercisePromotionWindow>(Inactive::Include)->Init(data);
  data.Promotion->Stops().Subscribe(this, [this] { Close(); });
}

// --- The three looks of a row

DESCRIBE(ActiveCitizenLayout) {
  BASE(Component);
  FIELDS(avatarIcon, outcomeText, outcomeImage, progressMark, eWindow);
}

void ActiveCitizenLayout::Reuse(const CitizenExerciseData& data) {
  if (!quest) {
    data.Promotion->OnQuestProgress.Add(this, &ActiveCitizenLayout::OnQuestProgress);
    data.Promotion->OnQuestFinished.Add(this, &ActiveCitizenLayout::OnQuestFinished);
  }
  quest = data.QuestSlot->Quest;
  if (avatarIcon) ShowAvatar();
  if (const Resources award = RandomQuestPromotion::GetProgressAward(*quest); !award.empty()) {
    outcomeText->SetText(Format("+{}", award.front()->Count()));
    IconsManager::Instance->SetResourceToIcon(*outcomeImage, *award.front());
  }
  eWindow->Init(data);
  progressMark->SetActive(false);
}

std::string ActiveCitizenLayout::AvatarKey() const { return Format("{}{}", PATH_AVATARSAVE, quest->Id); }

// Somebody of the board's story stands by, the same one for as long as the quest lasts.
void ActiveCitizenLayout::ShowAvatar() {
  if (Preferences().GetText(AvatarKey()).empty())
    Preferences().Set(AvatarKey(), Vestra::QuestController::RandomQuestCharactor());
  IconsManager::Instance->SetPersonageIconToImage(*avatarIcon, Preferences().GetText(AvatarKey()), false,
                                                  true);
}

void ActiveCitizenLayout::OnQuestProgress(const RandomPromotionQuest& progressed) {
  if (&progressed == quest.Get()) progressMark->SetActive(true);
}

void ActiveCitizenLayout::OnQuestFinished(const RandomPromotionQuest& finished) {
  if (&finished == quest.Get()) Preferences().Delete(AvatarKey());
}

DESCRIBE(CooldownCitizenLayout) {
  BASE(Component);
  FIELDS(speedUpButton, cooldownTimer, skipCost);
}

void CooldownCitizenLayout::Reuse(const CitizenExerciseData& data) {
  cooldownTimer->SetTimer(*data.QuestSlot->Timer);
  skipCost->SetText(std::to_string(data.Promotion->CooldownDataProvider->GetSkipCost(*data.QuestSlot)));
  speedUpButton->OnClick.Clear();
  speedUpButton->OnClick.Add(this, [data] {
    if (data.QuestSlot->IsResting())
      data.Promotion->QuestManager->SpeedUpGetQuest(*data.QuestSlot, data.Promotion->Stops());
  });
}

DESCRIBE(UnknownCitizenLayout) {
  BASE(Component);
  FIELDS(avatarIcon, eWindow);
}

// A citizen whose quest is on its way already need not be looked for.
void UnknownCitizenLayout::Reuse(const CitizenExerciseData& data) {
  const PromotionQuestSlot& slot = *data.QuestSlot;
  if (avatarIcon && slot.Character && slot.IsActivatingQuest)
    IconsManager::Instance->SetPersonageIconToImage(*avatarIcon, slot.Character->Id());
  if (slot.Character && slot.Character->Unit && !slot.IsActivatingQuest) {
    data.ParentWindow->Close();
    LeadToCitizen(slot, true);
    return;
  }
  data.Promotion->ActivateQuestInFreeSlot(slot.Id);
  eWindow->Init(data);
}

// --- The rows

DESCRIBE(CitizenLayoutManager) {
  BASE(Component);
  FIELDS(activeStateLayout, cooldownLayout, unknownLayout);
}

void CitizenLayoutManager::Init(const CitizenExerciseData& shown) {
  data = shown;
  Refresh();
}

void CitizenLayoutManager::Refresh() {
  const bool isActive = data.QuestSlot->IsActive(), isCooldown = data.QuestSlot->IsCooldown();
  SetShown(*activeStateLayout, isActive);
  SetShown(*cooldownLayout, isCooldown);
  SetShown(*unknownLayout, !isActive && !isCooldown);
  if (isActive) return activeStateLayout->Reuse(data);
  if (isCooldown) return cooldownLayout->Reuse(data);
  unknownLayout->Reuse(data);
}

DESCRIBE(CitizenListController) { FIELDS(listContent); }

void CitizenListController::Init(CitizenQuestPromotionWindow& window, RandomQuestPromotion& promotion,
                                 const Template& listItemPrefab) const {
  for (const auto& slot : promotion.QuestManager->Slots()) {
    SceneObject& row = Instantiate(listItemPrefab, &*listContent);
    row.SetName(NameForSlot(listItemPrefab.Root().Name(), slot->Id));
    row.Find<CitizenLayoutManager>()->Init({slot, promotion, window});
  }
}

void CitizenListController::Refresh(int slotId) const {
  for (const auto& row : listContent->FindAllBelow<CitizenLayoutManager>(Inactive::Include)) {
    if (row->SlotId() == slotId) row->Refresh();
  }
}

void CitizenListController::Clear() const { Utils::DestroyAllChildren(*listContent); }

}  // namespace Ostrel
