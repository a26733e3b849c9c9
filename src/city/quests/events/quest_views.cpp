/*
 * Draws one exercise of a quest slot, flies the quest's item award to a given point, and lets the
 * player drop a quest. Create and Reuse bind a view to a slot; ShowExercise then subscribes it to
 * the exercise and to the quest manager, and CheckIsCompleted redraws the state. When the quest
 * finishes, the view either binds itself again to the same slot or stops listening. An award in
 * flight has already been taken from the promotion and waits in flyingAwards, so landing or
 * destruction has to credit it.
 */
#include "city/quests/events/quest_views.h"

#include "city/config/languages/localization.h"
#include "city/config/quests/exercise_description.h"
#include "city/economy/pay/pay_data.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/messages/messages.h"
#include "city/profile/profile_controller.h"
#include "city/quests/events/random_quest_promotion.h"
#include "city/quests/exercises/exercise.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_parts.h"
#include "core/helpers/scene_objects.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(RandomPromotionQuestObject) {
  BASE(RandomQuestObjectBase);
  FIELDS(itemIcon, itemCount, speedUpGetQuestText);
}

RandomPromotionQuestObject& RandomPromotionQuestObject::Create(SceneObject& layout, PromotionQuestSlot& slot,
                                                               RandomQuestPromotion& promotion,
                                                               const Template& pattern, int exerciseIndex,
                                                               bool reuseOnQuestFinish) {
  // The template must carry a RandomPromotionQuestObject, as the result of Find is dereferenced at
  // once.
  auto& view = *Instantiate(pattern, &layout).Find<RandomPromotionQuestObject>();
  view.Reuse(promotion, slot, exerciseIndex, reuseOnQuestFinish);
  return view;
}

void RandomPromotionQuestObject::Reuse(RandomQuestPromotion& owner, PromotionQuestSlot& shown,
                                       int exerciseIndex, bool reuseOnQuestFinish) {
  RandomQuestObject::Reuse(shown, exerciseIndex);
  // Has to be set before ShowExercise, which subscribes through it.
  promotion = owner;
  reuseOnQuestFinish_ = reuseOnQuestFinish;
  if (quest) ShowExercise();
  if (shown.IsCooldown())
    speedUpGetQuestText->SetText(std::to_string(owner.CooldownDataProvider->GetSkipCost(shown)));
}

// The two subscriptions made here are undone in ClearSubscriptions; another one added here needs
// its counterpart there.
void RandomPromotionQuestObject::ShowExercise() {
  using Self = RandomPromotionQuestObject;
  exercise = quest->Exercises.at(exerciseInd);
  exercise->OnChanged.Add(this, &Self::CheckIsCompleted);
  promotion->QuestManager->OnQuestFinished.Add(this, &Self::OnQuestFinished);
  DescriptionField->SetText(exercise->Description->GetDescriptionText());
  ExerciseElement->Init(*exercise, {this, [this] { UpdateSkip(), CheckIsCompleted(); }});
  HintButton->SetActive(static_cast<bool>(exercise->Description->GetActionHintText()));
  ShowButton->Object().FindBelow<Text>(Inactive::Include)->SetText(exercise->GetHelpButtonText());

  const Resources award = RandomQuestPromotion::GetProgressAward(*quest);
  // Without an item award the icon and the count stay as they were. Otherwise the first item alone
  // is shown.
  if (award.empty()) return;
  IconsManager::Instance->SetResourceToIcon(*itemIcon, *award.front());
  itemCount->SetText(Format("+{}", award.front()->Count()));
}

void RandomPromotionQuestObject::CheckIsCompleted() {
  if (!quest) return;  // the task whose change is being told has ended it
  const Ostrel::Exercise& task = *quest->Exercises.at(exerciseInd);
  // Ready covers a task that can be handed in as well as a finished one. The first shows the
  // complete container with the reward button; once finished, it keeps the container, loses the
  // button and gets the check mark.
  const bool isReady = task.CanRemove() || task.IsFinished(),
             isStarted = task.State == ExerciseState::Started;
  ProcessContainer->SetActive(isStarted && !isReady);
  CompleteContainer->SetActive(isReady);
  SetShown(*RewardButton, task.State != ExerciseState::Finished && task.CanRemove());
  if (checkMark) checkMark->SetActive(task.IsFinished());
  MainProgressContainer->SetActive(isStarted || isReady);
}

void RandomPromotionQuestObject::ClearSubscriptions() {
  RandomQuestObject::ClearSubscriptions();
  if (!exercise) return;
  exercise->OnChanged.Remove(this, &RandomPromotionQuestObject::CheckIsCompleted);
  promotion->QuestManager->OnQuestFinished.Remove(this, &RandomPromotionQuestObject::OnQuestFinished);
}

// The manager tells of other slots' quests too, hence the first test. Reuse reads the slot anew
// and shows what it now holds at the same exercise index.
void RandomPromotionQuestObject::OnQuestFinished(const QuestEventData& finished) {
  if (finished.Quest != quest) return;
  if (reuseOnQuestFinish_) return Reuse(*promotion, *slot, exerciseInd, true);
  ClearSubscriptions();
  CheckIsCompleted();
}

void RandomPromotionQuestObject::Skip(std::optional<int> boosterId) {
  FollowSkip(*promotion, exercise->ObserveSkip(boosterId).Until(promotion->Stops()));
}

void RandomPromotionQuestObject::OnCompleteClick() {
  PlayCitySound(AudioClipType::GenericClick);
  // The temporary Ptr holds the task during Remove(), since finishing the quest can lead to Reuse,
  // which puts another task into `exercise`.
  Ptr(exercise)->Remove();
}

void RandomPromotionQuestObject::OnSpeedUpClick() {
  // Any result but Success leaves the view as it is. After a payment the view takes no more input,
  // so a second click cannot pay again.
  const auto onPaid = [this](PayResult paid) {
    if (paid != PayResult::Success) return;
    OnTimer();
    CanvasGroup().SetInteractable(false);
  };
  promotion->QuestManager->SpeedUpGetQuest(*slot, promotion->Stops(), {this, onPaid});
}

// --- Its award

// In a chain it swings round the quest's button; else it is tossed.
Tween RandomPromotionQuestObject::Fly(SceneObject& icon, Vector3 destination) const {
  // With the icon at (100, 50) and the button at (180, 60), dx is 80 and the path runs through
  // about (190, 23), (220, 60) and (190, 77) before the destination. The duration grows with the
  // slot, 1.2 for slot 2, so icons that start together land one after another.
  const Vector3 from = icon.Position();
  if (dynamic_cast<const RandomQuestChainPromotion*>(promotion.Get())) {
    const Vector3 button = ShowButton->Object().Position();
    const float dx = button.x - from.x;
    return MoveThrough(icon,
                       {{button.x + dx / 8, from.y - dx / 3, from.z},
                        {from.x + 1.5f * dx, button.y, from.z},
                        {button.x + dx / 8, from.y + dx / 3, from.z},
                        destination},
                       1 + 0.1f * SlotId())
        .Eased(Ease::InOutQuad);
  }
  // The horizontal move runs beside the two vertical ones. A destination 600 to the right lifts
  // the icon by 100 in the first half, and it falls to the destination's height in the second.
  return Sequence()
      .Append(MoveYTo(icon, from.y + (destination.x - from.x) / 6, 0.5f).Eased(Ease::OutQuad))
      .Append(MoveYTo(icon, destination.y, 0.5f).Eased(Ease::InQuad))
      .Insert(0, MoveXTo(icon, destination.x, 1).Eased(Ease::InOutQuad));
}

void RandomPromotionQuestObject::MakeIconFly(Vector3 destination, Vestra::Callback<> callback,
                                             const RandomPromotionQuest& finished,
                                             SceneObject& windowParent) {
  const Ref icon(Utils::CopyTo(*itemIcon, windowParent).Object());
  // Must run before the end of the frame in which the quest finished, or the promotion has
  // credited the items itself and this gets an empty list. An empty list is queued too, so that
  // each landing has an entry to pop.
  flyingAwards.push_back(promotion->TakeProgressAward(finished));
  Fly(*icon, destination).OwnedBy(*this).OnCompleted(this, [=, this] {
    icon->Destroy();
    // A copy, because pop_front destroys the entry. It is popped before the credit and the
    // callback, so OnDestroy cannot credit it a second time.
    const Resources arrived = flyingAwards.front();
    flyingAwards.pop_front();
    promotion->Credit(arrived);
    for (const Ptr<Resource>& award : arrived)
      PictureCanvasMessage::CreateResourseMsg(*award, true, destination);
    callback();
  });
}

void RandomPromotionQuestObject::OnDestroy() {
  // The exchange empties the queue before anything is credited, and the loop keeps the old
  // contents alive until it ends.
  for (const Resources& award : std::exchange(flyingAwards, {})) promotion->Credit(award);
}

// --- Dropping a quest

void ShowQuestGiver(const RandomQuestSlotBase& slot, Image& face, Text& name) {
  if (!slot.Character) return;
  IconsManager::Instance->SetPersonageIconToImage(face, slot.Character->Id());
  name.SetText(Localization::Loc(slot.Character->Name().value_or("")));
}

CitizenQuestSkipData::CitizenQuestSkipData(RandomQuestPromotion& promotion, PromotionQuestSlot& slot,
                                           ICooldownDataProvider& cooldowns)
    : DefaultWindowInitializer(CitizenQuestSkipWindow::PREFAB_PATH),
      Promotion(promotion),
      Slot(slot),
      CooldownDataProvider(cooldowns) {}

DESCRIBE(CitizenQuestSkipWindow) {
  BASE(BaseWindow);
  FIELDS(avatarIcon, avatarNameTextField, timer, skipQuest);
}

void CitizenQuestSkipWindow::Init(const Data& data) {
  // The quest is held from the opening on, so the button acts on this one even if the slot gets
  // another meanwhile.
  const Ptr<RandomPromotionQuest> quest = data.Slot->Quest;
  if (!quest) return Close();
  ShowQuestGiver(*data.Slot, *avatarIcon, *avatarNameTextField);
  const auto rest = TheProfile().TimerManager->MakeTimer(
      data.CooldownDataProvider->GetQuestCooldown(*quest, RandomQuestsState::Deleted));
  // Paused because it previews the rest that dropping would bring; that rest has not begun.
  rest->Pause();
  timer->SetTimer(*rest);
  skipQuest->OnClick.Add(this, [this, quest] {
    // The quest can have ended while the window was open; then the click just closes it.
    if (quest->IsOpen()) quest->Drop(true);
    Close();
  });
  data.Promotion->Stops().Subscribe(this, [this] { Close(); });
}

}  // namespace Ostrel
