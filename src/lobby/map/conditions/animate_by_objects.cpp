/*
 * Starts animations at moments of the story, when garden values fit or a dialogue line passes.
 * TriggerStart is the common step: the base sets the animator's trigger, and subclasses add
 * sounds, hide the words or store progress around it. A story scene's animation reports its end
 * through OnAnimateEnd, which stores the value and moves the dialogue on. Steps put off with Later
 * share one timer, so a new one replaces one still waiting. The duck family stands apart and
 * follows two orders.
 */
#include "lobby/map/conditions/animate_by_objects.h"

#include "lobby/dialogues/full_dialogue_view.h"
#include "merge/presses.h"
#include "merge/quests/quest_controller.h"
#include "platform/input/haptics.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/triggers.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/player/settings_local.h"
#include "scene/stage/scene_messages.h"

namespace Vestra {

using namespace platform;

DESCRIBE(AnimateObj) {
  BASE(Component);
  FIELDS(triggerStr, _animator);
}
DESCRIBE(AnimateByMapAdditionalObj) {
  BASE(AnimateObj);
  FIELDS(_onEnableForceCheck, mapAdditionalDatas);
}
DESCRIBE(AnimateByDialogueObj) {
  BASE(AnimateObj);
  FIELDS(line, playedSFX);
}
DESCRIBE(StoryScene) {
  BASE(AnimateByDialogueObj);
  OPERATIONS(OnAnimateEnd, OnAnimateHaptic);
}
DESCRIBE(AnimateByDialogueMazeGardenObj) { BASE(StoryScene); }
DESCRIBE(AnimateByDialogueMysteryObj) { BASE(StoryScene); }
DESCRIBE(AnimateByDialogueReservoirObj) { BASE(StoryScene); }
DESCRIBE(CustomDuckFamily) {
  BASE(Component);
  FIELDS(anim_dad, anim_mom, anim_baby, state_dad, state_mom, state_baby, enableQuest, disableQuest);
}

static void HideWords() {
  if (const auto view = FullDialogueView::Instance) view->TryOffContent();
}

void AnimateObj::TriggerStart() {
  if (_animator) _animator->SetTrigger(triggerStr);
}

Task<> AnimateByMapAdditionalObj::Follow() {
  co_await UserData::WaitUntilInstance();
  // The first check comes on subscribing. With _onEnableForceCheck, enabling the object counts as
  // a signal too.
  Merge(ActiveByMapAdditionalData::Changes(), _onEnableForceCheck ? WhenEnabled(*this) : Silent())
      .StartWith(Nothing())
      .Subscribe(this, &AnimateByMapAdditionalObj::CheckChange);
}

void AnimateByMapAdditionalObj::CheckChange() {
  // No earlier result is kept, so while the values fit, a change to another garden value sets the
  // trigger again.
  if (AllHold(mapAdditionalDatas)) TriggerStart();
}

// --- At a line

template <class Deed>
void AnimateByDialogueObj::Later(float seconds, Deed deed) {
  if (timer) timer->Cut();
  timer = InSeconds(seconds, this, std::move(deed));
}

void AnimateByDialogueObj::OnStart() {
  // First ends the subscription at the matching line, so a repeat of the line does nothing.
  Receive<DialoguePassed>()
      .First([line = line](const DialoguePassed& passed) { return line.Is(passed); })
      .Subscribe(this, [this] {
        if (line.delaySec == 0) return TriggerStart();
        Later(line.delaySec, [self = Ref(*this)] { self->TriggerStart(); });
      });
}

void AnimateByDialogueObj::TriggerStart() {
  AnimateObj::TriggerStart();
  if (playedSFX != SFX::None) PlaySfx(playedSFX);
}

// --- Scenes

void StoryScene::OnStart() {
  // If the order is already completed, the scene counts as played even if its value was never
  // stored.
  if (const auto save = UserData::Instance; save && save->Quest->Completed.Contains(story_.quest))
    Remember(story_.played);
  AnimateByDialogueObj::OnStart();
}

// The value may be beyond this scene already: the time capsule was dug up, and then opened.
void StoryScene::Remember(int value) const {
  MapAdditionalDataLocal& garden = ActiveByMapAdditionalData::Saved();
  const int* const before = garden.ETCDatas.Find(story_.key);
  // Values only rise. The reservoir scene stores 1 at its start and 2 at its end; if it starts
  // again, 2 < 1 fails and the 2 stays.
  if (!before || *before < value) garden.SetValue(story_.key, value);
}

void StoryScene::OnAnimateEnd() {
  Later(2, [self = Ref(*this)] {
    // Stored before the dialogue moves on, so that whatever the next line sets off finds the new
    // value.
    self->Remember(self->story_.played);
    if (const auto view = FullDialogueView::Instance) view->PassLine();
  });
}

void StoryScene::OnAnimateHaptic() const {
  if (const auto save = UserData::Instance; save && save->Settings->OptionHaptic.Get())
    PlayHaptic(Haptic::Success);
}

void AnimateByDialogueMazeGardenObj::TriggerStart() {
  HideWords();
  StoryScene::TriggerStart();
}

void AnimateByDialogueMysteryObj::TriggerStart() {
  StoryScene::TriggerStart();
  // Has a timer of its own, because the Later call below would cut it.
  InSeconds(0.1f, this, [] { PlaySfx(SFX::xu_shenmi_xunqiu_wanquande); });
  // OnAnimateEnd uses the same timer, so if it comes within these 3 seconds, its step takes the
  // place of this one.
  Later(3, HideWords);
}

void AnimateByDialogueReservoirObj::TriggerStart() {
  HideWords();
  // Marks the scene as begun; 1 is below its played value of 2.
  Remember(1);
  StoryScene::TriggerStart();
  PlaySfx(SFX::xu_pubu);
}

// --- The ducks

Task<> CustomDuckFamily::Follow() {
  // Hidden first, so the ducks do not show while the orders are still loading. SetEnable brings
  // them out.
  Object().SetActive(false);
  co_await Until([] { return bool(QuestController::Instance); });
  TheOrders().ObservableQuestClearOr(enableQuest, disableQuest).Subscribe(this, &CustomDuckFamily::SetEnable);
}

void CustomDuckFamily::SetEnable() {
  const QuestController& quests = TheOrders();
  // The closing order is tested first and wins: once both are cleared, the ducks stay away. If
  // neither line applies, the object keeps its state.
  if (disableQuest >= 1 && quests.IsQuestClear(disableQuest)) return Object().SetActive(false);
  if (enableQuest == 0 || quests.IsQuestClear(enableQuest)) Object().SetActive(true);
}

void CustomDuckFamily::OnEnable() {
  // Indexed by the state enums, so the order must match both. Happy ducklings have index 2 and get
  // "babyduck_swim"; parents use only the first two.
  static constexpr std::string_view moods[] = {"idle", "sad", "swim"};
  const auto play = [](const Ref<Animator>& animator, std::string_view duck, auto mood) {
    if (animator) animator->SetTrigger(Format("{}duck_{}", duck, moods[static_cast<int>(mood)]));
  };
  play(anim_dad, "dad", state_dad);
  play(anim_mom, "mom", state_mom);
  for (const Ref<Animator>& duckling : anim_baby) play(duckling, "baby", state_baby);
}

}  // namespace Vestra
