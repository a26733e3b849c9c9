#include "city/config/languages/localization.h"
#include "city/economy/pay/pay_data.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/ui_controller.h"
#include "city/hud/widgets/template_widgets.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_card_views.h"
#include "city/quests/bingo/bingo_panels.h"
#include "city/quests/bingo/bingo_window.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/content/terms.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BingoQuestObject) {
  BASE(RandomQuestObjectBase);
  FIELDS(FlyingBall, waitingSpinner, removeQuestButtons, removeQuestTooltipLayout, removeQuestTooltipPrefab,
         leftX, midX, rightX);
}

BingoQuestObject& BingoQuestObject::Create(SceneObject& layout, BingoSlot& shown, BingoWindow& owner) {
  const auto view =
      ResourcesManagerExt::InstantiatePrefab<BingoQuestObject>(*ResourcesManager::Instance, PATH, &layout);
  view->Object().SetName(Format("Slot{}", shown.Id));
  view->Init(shown, owner);
  return *view;
}

void BingoQuestObject::OnWake() {
  RandomQuestObject::OnWake();
  for (const auto& button : removeQuestButtons)
    button->OnClick.Add(this, [this, button] { OnClickRemoveQuest(*button); });
}

void BingoQuestObject::Init(BingoSlot& shown, BingoWindow& owner) {
  Reuse(shown, 0);
  window = owner;
  controller = TheProfile().BingoController;
  if (quest) ShowQuest();
  if (timer) PriceCost->SetText(Localization::LocNumber(BingoController::SpeedUpCost(*timer)));
}

void BingoQuestObject::ShowQuest() {
  exercise = quest->Exercise();
  DescriptionField->SetText(exercise->Description->GetDescriptionText());
  ExerciseElement->Init(*exercise, {this, &BingoQuestObject::OnCountInexerciseChange});
  FlyingBall->SetIcon(quest->Letter);
  CheckSameLetter();
  if (quest->GettingAward) SetWaiting(true);
  subscriptions = {
      quest->OnCompleted.Add(this, &BingoQuestObject::CheckIsCompleted),
      controller->OnQuestDropped.Add(this,
                                     [this](BingoSlot& itsSlot, BingoQuest& dropped, bool manually) {
                                       if (manually) OnQuestEnded(itsSlot, dropped);
                                     }),
      controller->OnQuestFinished.Add(this, [this](BingoSlot& itsSlot, int, BingoTable&,
                                                   BingoQuest& ended) { OnQuestEnded(itsSlot, ended); }),
      controller->OnQuestGetAward.Add(this, [this](BingoQuest& paying) {
        if (paying.Letter == quest->Letter && !quest->GettingAward) CheckSameLetter();
      })};
}

void BingoQuestObject::ClearSubscriptions() {
  RandomQuestObject::ClearSubscriptions();
  for (const Ptr<Tie>& subscription : std::exchange(subscriptions, {})) subscription->Cut();
}

// No more quests of a letter may claim a number than its column has free.
void BingoQuestObject::CheckSameLetter() {
  const auto claims = std::ranges::count_if(controller->SlotsController->Quests(), [&](const auto& other) {
    return other->Letter == quest->Letter && other->GettingAward;
  });
  if (claims < std::ssize(controller->Table->FreeNumbers(quest->Letter))) return;
  RewardButton->SetInteractable(false);
  skipButton->Button().SetInteractable(false);
}

void BingoQuestObject::CheckIsCompleted() {
  const bool isStarted = quest->State == RandomQuestsState::Started;
  const bool isCompleted = quest->State == RandomQuestsState::Completed;
  MainProgressContainer->SetActive(isStarted || isCompleted);
  ProcessContainer->SetActive(isStarted);
  HintButton->SetActive(isStarted);
  CompleteContainer->SetActive(isCompleted);
  checkMark->SetActive(isCompleted);
  if (quest->Exercise().Description->Type != ExerciseType::MakeProduction) return;
  for (const auto& button : removeQuestButtons) button->Object().SetActive(isStarted);
}

void BingoQuestObject::OnQuestEnded(BingoSlot& itsSlot, const BingoQuest& ended) {
  if (&ended != quest.Get()) return;
  Init(itsSlot, *window);
  SetWaiting(false);
}

void BingoQuestObject::SetWaiting(bool isWaiting) {
  CanvasGroup().SetInteractable(!isWaiting);
  waitingSpinner->SetWaiting(isWaiting);
}

void BingoQuestObject::CreatAndPlayBall(int number, SceneObject& tr, Vector3 target,
                                        Vestra::Callback<> onEndCallback, Vector3 middlePos) {
  FlyingBall->Object().SetParent(&tr, Keep::World);
  FlyingBall->Play(number, target, std::move(onEndCallback), middlePos);
}

// --- Its buttons

void BingoQuestObject::OnCompleteClick() {
  if (controller->MainBingoStatus() != MainBingoStatus::Playing) return;
  SetWaiting(true);
  quest->FinishQuest();
  CityAudioController::Instance->PlaySound(AudioClipType::GenericClick);
}

void BingoQuestObject::Skip(std::optional<int> boosterId) {
  if (controller->MainBingoStatus() != MainBingoStatus::Playing || quest->GettingAward) return;
  FollowSkip(*this, quest->ObserveSkipQuest(boosterId, controller->OnMainStatusChangedObservable().Signal())
                        .Also([view = Ref(*this)](PayResult result) {
                          if (result == PayResult::Success) view->SetWaiting(true);
                        }));
}

void BingoQuestObject::OnSpeedUpClick() {
  controller->SpeedUpGetQuest(slotId, {this, [this](PayResult result) {
                                         if (result != PayResult::Success) return;
                                         OnTimer();
                                         CanvasGroup().SetInteractable(false);
                                       }});
}

int BingoQuestObject::Column() const {
  constexpr int last = 2;
  return Terms::IsRightToLeft() ? last - slotId : slotId;
}

void BingoQuestObject::OnClickRemoveQuest(Button& button) {
  if (controller->MainBingoStatus() != MainBingoStatus::Playing) return;
  const auto ask = [view = Ref(*this), button = Ref(button)]() -> Ref<TooltipPanel> {
    if (!view) return {};  // its quest has ended meanwhile
    auto& question = *Instantiate(*view->removeQuestTooltipPrefab, &*view->removeQuestTooltipLayout)
                          .Find<BingoRemoveQuestTooltip>();
    question.Init(*button, *view->quest, view->Column());
    return question;
  };
  window->CreateTooltip(ask, false, Keep::World);
}

void BingoQuestObject::OnClickHint() {
  const int column = Column();
  const float shift = column == 0 ? leftX : column == 1 ? midX : rightX;
  const auto hint = ResourcesManagerExt::InstantiatePrefab<HintPanel>(
      *ResourcesManager::Instance, HintPanel::BINGO_EXERCISE_HINT_PATH, &*HintButton);
  hint->Init(HintText(), HintButton, HintPanel::PointerAlignment::Left, *HintButton, {}, {shift, 0});
  hint->Object().SetParent(&UIController::Instance->UI(), Keep::World);
}

}  // namespace Ostrel
