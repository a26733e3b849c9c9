/*
 * Paces a tutorial with steps that wait for a tap, a task, an animation, a loaded location or a
 * quest. Steps that wait on an event subscribe first; the two quest steps then test the present
 * state as well, since it may have been reached before they began. Waits without an event are
 * coroutines owned by the step, and they call Finish when they are through.
 */
#include "city/tutorials/steps/flow_steps.h"

#include "city/map/map.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/exercises/exercise.h"
#include "city/quests/quest.h"
#include "city/quests/quest_manager.h"
#include "city/windows/loading/loader_manager.h"
#include "platform/input/input.h"
#include "platform/motion/animator.h"

namespace Ostrel {

using namespace platform;

namespace {

// Tests for activity first, so that ActiveQuests is indexed only with an id it has.
Ptr<Quest> ActiveQuest(int id) {
  QuestManager& quests = TheQuests();
  return quests.IsQuestActive(id) ? quests.ActiveQuests[id] : nullptr;
}

}  // namespace

void ClickToContinueStep::OnStartStep() {
  LockUI();
  SetBlockInput(true);
  WaitForTap().OwnedBy(this);
}

Task<> ClickToContinueStep::WaitForTap() {
  const DateTime latest = DateTime::Now() + TimeSpan::Seconds(CONTINUE_AFTER_SECONDS);
  bool isPressed = false;
  do {
    co_await NextFrame();
    isPressed |= Input::PointerWentDown();
  } while (!(isPressed && Input::PointerWentUp()) && !(continuesByItself_ && DateTime::Now() >= latest));
  Finish();
}

void CoroutineStep::OnStartStep() {
  LockUI(true);
  SetBlockInput(true);
  start_();
}

Task<> CoroutineStep::Run(Task<> routine) {
  co_await std::move(routine);
  Finish();
}

void TStepDelayed::OnStartStep() {
  callback();
  Finish();
}

void WaitAnimationEndStep::OnStartStep() {
  LockUI();
  SetBlockInput(true);
  Wait(animatorGetter()).OwnedBy(this);
}

Task<> WaitAnimationEndStep::Wait(Ref<Animator> animator) {
  while (animator && animator->NormalizedTime() <= 1) co_await Seconds(0.5f);
  Finish();
}

void WaitLocationLoadStep::OnStartStep() {
  if (const auto loader = TheLoader().CurrentLoader; loader && !CanPass)
    loaderLock = New<TutorialLock>(loader->Object(), TutorialLock::Type::Interactable);
  TheMap().OnLocationLoaded.Add(this, &WaitLocationLoadStep::OnLocationLoaded);
  if (isFriendLocation)
    FriendProfileController::Instance->OnFriendProfileLoaded.Add(this, &TutorialStep::Finish);
}

// For an own location, loading is the end of the wait. For a friend's town, the load event only
// confirms the place and the step finishes with OnFriendProfileLoaded; arriving in an own location
// instead ends the tutorial.
void WaitLocationLoadStep::OnLocationLoaded(const std::string&, bool isFriend) {
  if (!isFriendLocation) return Finish();
  if (!isFriend) EndCurrentTutorial();
}

void WaitLocationLoadStep::OnEndStep() {
  if (loaderLock) loaderLock->UnlockAll();
}

void WaitQuestStateStep::OnStartStep() {
  const Ptr<Quest> quest = ActiveQuest(questId);
  if (!quest) return EndCurrentTutorial();
  quest->OnChanged.Add(this, &WaitQuestStateStep::Check);
  Check(quest->State);
}

void WaitQuestStateStep::Check(QuestState reached) {
  if (reached == state) Finish();
}

void WaitUseAvailableStep::OnStartStep() {
  const Ptr<Quest> quest = ActiveQuest(questId);
  // An index past the exercises of the quest is treated like a quest that is not active.
  if (!quest || exerciseIndex >= std::ssize(quest->Exercises)) return EndCurrentTutorial();
  LockUI(true);
  Exercise& exercise = *quest->Exercises[exerciseIndex];
  exercise.OnCanRemove.Add(this, &WaitUseAvailableStep::Check);
  Check(exercise.CanRemove());
}

void WaitUseAvailableStep::Check(bool canRemove) {
  if (canRemove) Finish();
}

}  // namespace Ostrel
