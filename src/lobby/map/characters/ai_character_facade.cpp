/*
 * Drives one character: it loads his model, walks him along a queue of points and plays his
 * gestures. Commands reach the model through animationController, which is bound again after each
 * load. Walks run in Go, one tween for each point, and a timer fills the time in which he stands
 * with random pastimes. TeleportTo ends a walk and empties the queue, so new points have to be
 * queued after it.
 */
#include "lobby/map/characters/ai_character_facade.h"

#include "core/collections/sequences.h"
#include "lobby/map/characters/character_manager.h"
#include "merge/presses.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "scene/chance.h"
#include "scene/helpers/directions.h"
#include "scene/pools/ui_pools_manager.h"

namespace Vestra {

using namespace platform;

DESCRIBE(AICharacterFacade) {
  BASE(Component);
  FIELDS(charModelSpawner, modelPos, rotatePos);
  OPERATIONS(Test_Metamorphosis, Test_Rollback);
}

namespace {

// An expression that is in none of the lists gives no trigger; Play then leaves the pose alone and
// only restarts the timer.
std::optional<CharacterTrigger> TriggerOf(DialogueExpressionType expression) {
  using enum DialogueExpressionType;
  static const std::pair<CharacterTrigger, std::vector<DialogueExpressionType>> triggers[] = {
      {CharacterTrigger::Talk_A,
       {IDLE, IDLE2, HALLOWEEN_IDLE, HALLOWEEN_IDLE2, DRESSED_IDLE, XMAS_IDLE, XMAS2_IDLE}},
      {CharacterTrigger::Positive,
       {POSITIVE, PHONE, THINKING, HALLOWEEN_POSITIVE, DRESSED_POSITIVE, XMAS_POSITIVE, XMAS2_POSITIVE}},
      {CharacterTrigger::Negative,
       {NEGATIVE, ANGRY, NEGATIVE2, HALLOWEEN_NEGATIVE, HALLOWEEN_SHOCK, DRESSED_NEGATIVE, XMAS_NEGATIVE2}},
      {CharacterTrigger::Surprise_A, {SHOCK, SHOCK2, DRESSED_SHOCK}},
      {CharacterTrigger::Jumping, {POSITIVE2}}};
  for (const auto& [trigger, expressions] : triggers) {
    if (Contains(expressions, expression)) return trigger;
  }
  return {};
}

// All but two are called like their trigger.
CharacterTrigger TriggerOf(AnimationTriggerType gesture) {
  // The fallback is set first and stands when FromName finds no trigger of the gesture's name:
  // Positive for Clap, Negative for another.
  auto trigger =
      gesture == AnimationTriggerType::Clap ? CharacterTrigger::Positive : CharacterTrigger::Negative;
  FromName(NameOf(gesture), trigger);
  return trigger;
}

AnimationTriggerType AnyPastime() {
  using enum AnimationTriggerType;
  static constexpr AnimationTriggerType pastimes[] = {Afraid,  Broom,      Clap,    Cry,        Hammering,
                                                      Jumping, LookAround, Stretch, Surprise_A, Worry};
  return AppUtils::RandomItem(pastimes);
}

}  // namespace

// --- His model

Task<bool> AICharacterFacade::LoadModelAsync(std::string key) {
  // With the same key the model is kept, but the position, the binding and the walk flag below are
  // still set afresh.
  if (!characterModelFacade || key != currentKey) {
    Ref<SceneObject> made;
    bool hasFailed = false;
    try {
      made = co_await charModelSpawner->LoadAsyncCharacterModelAsync(key, rotatePos);
    } catch (const std::exception&) {
      // A handler cannot contain co_await, so the failure is only noted here and the second
      // attempt is made after the block.
      hasFailed = true;  // once; the second failure is the caller's
    }
    if (hasFailed) made = co_await charModelSpawner->LoadAsyncCharacterModelAsync(key, rotatePos);
    if (!made) co_return false;
    // The old model goes only once the new one exists; a load that gives none leaves him as he
    // was, currentKey included.
    if (characterModelFacade) characterModelFacade->Object().Destroy();
    characterModelFacade = made->Find<AICharModelFacade>();
  }
  // Has to come after the switch above, since Is3DModel asks the new model.
  modelPos->SetLocalPosition({0, 0, Is3DModel() ? 100.0f : 0.0f});
  characterModelFacade->SetCharacter(*this);
  if (!animationController && key == CharacterManager::CatKey)
    animationController = New<CatAnimationController>();
  if (!animationController) animationController = New<AICharAnimationController>();
  animationController->Bind(*characterModelFacade);
  animationController->SetWalk(false);
  currentKey = key;
  // Releases those who wait in CharacterManager::GetCharacterAsync for the same character.
  isLoaded = true;
  co_return true;
}

Task<> AICharacterFacade::StartMetamorphosis(std::string key) {
  using Event = AICharModelFacade::AnimationEvent;
  // Registers the end event before it fires the trigger, so that an early end is not missed. It
  // reads characterModelFacade at each call: DressUp is heard from the old model, DressUpEquip
  // from the one that LoadModelAsync has put in its place.
  const auto play = [&](CharacterTrigger trigger, Event end) {
    Completion<> ended;
    characterModelFacade->SetAnimationEvent(end, {this, [ended]() mutable { ended.Set(); }});
    animationController->Trigger(trigger);
    return ended;
  };
  UIPoolsManager::Instance->Spawn("FX_Orlisa1st_Change", true, &*modelPos);
  PlaySfx(SFX::xu_qunzi_zhuanhuan);
  co_await play(CharacterTrigger::DressUp, Event::OnDressUpEnd);
  co_await LoadModelAsync(key);
  co_await play(CharacterTrigger::DressUpEquip, Event::OnDressUpEquipEnd);
}

Task<> AICharacterFacade::StartFade(bool onOff, float duration, Callback<> onComplete) {
  // StartFade(false, 2) takes the alpha from 0 to 1 in two seconds.
  return characterModelFacade->StartFade(onOff ? 1 : 0, onOff ? 0 : 1, duration, std::move(onComplete));
}

void AICharacterFacade::OnDespawn() {
  isLoaded = false;
  // Forgotten so that his next sending counts as a new place and fades him in again.
  finalPos = {};
}

// --- His way

void AICharacterFacade::Stand() {
  characterMoveState = CharacterMoveState::Idle;
  if (animationController) animationController->SetWalk(false);
}

void AICharacterFacade::TeleportTo(const Vector3& pos) {
  // A Go that waits on this tween wakes up, finds it incomplete and returns without calling its
  // callback.
  moveTweener.Kill();
  nextPosQueue.clear();
  Object().SetPosition(pos);
  Stand();
}

void AICharacterFacade::RotateTo(const Vector3& pos) const {
  const Vector3 here = Object().Position();
  const float angle = AppUtils::GetAngle1802D(here, pos);
  // Brings negative angles into the range of the Angle parameter: -90 becomes 270.
  if (animationController) animationController->SetAngle(angle < 0 ? angle + 360 : angle);
  if (Is3DModel()) rotatePos->SetRotation(AppUtils::LookAt3DtoYAxis((pos - here).Normalized(), 60));
}

Task<> AICharacterFacade::MoveTo(Vector3 pos, bool isWalk, Callback<> onComplete) {
  // Go returns early when he is already there and does not start the timer, so it is started here.
  if (Object().Position() == pos) DOIntervalAnimation(true);
  return Go({pos, isWalk}, std::move(onComplete));
}

Task<> AICharacterFacade::MoveToForce(Vector3 pos, bool isWalk, bool isRotate, Callback<> onComplete) {
  return Go({pos, isWalk, isRotate, false}, std::move(onComplete));
}

Task<> AICharacterFacade::Go(Step step, Callback<> onComplete) {
  if (Object().Position() == step.to) {
    onComplete();
    co_return;
  }
  // Otherwise a pastime could start in the middle of the walk.
  if (timer) timer->Cut();
  characterMoveState = CharacterMoveState::Moving;
  // Each queued point gets the defaults of Step, so he walks, turns and moves his legs there even
  // if the first step was a run or a forced one. Points still queued when a new Go begins are kept
  // and follow its first step.
  for (;; step = {nextPosQueue.front()}, nextPosQueue.pop_front()) {
    if (step.movesLegs && animationController) animationController->SetWalk(true);
    if (step.isRotate) RotateTo(step.to);
    // Dividing the way by the speed keeps the pace even: 2.1 units at a speed of 0.7 take 3
    // seconds.
    const float way = Distance(Object().Position().XY(), step.to.XY());
    moveTweener.Kill();
    // Kept in a local as well, because a later Go puts its own tween into moveTweener while this
    // one waits.
    const Tween move = moveTweener =
        platform::MoveTo(Object(), step.to, way / (step.isWalk ? walkSpeed : runSpeed)).Eased(Ease::Linear);
    co_await move.Ended();
    // Whoever killed the tween now owns the state and the timer, so nothing is touched here.
    if (!move.IsComplete()) co_return;
    if (nextPosQueue.empty()) break;
  }
  Stand();
  DOIntervalAnimation(true);
  // Comes last, so a gesture started by the callback replaces the timer set above.
  onComplete();
}

// --- His gestures

void AICharacterFacade::Play(std::optional<CharacterTrigger> trigger) {
  if (!animationController) return;
  if (trigger) animationController->Trigger(*trigger);
  DOIntervalAnimation(false);
}

void AICharacterFacade::DoAnimation(DialogueExpressionType action) { Play(TriggerOf(action)); }
void AICharacterFacade::DoAnimation(AnimationTriggerType action) { Play(TriggerOf(action)); }

void AICharacterFacade::DoAnimation(AnimationTriggerType randomAction,
                                    std::vector<AnimationTriggerType> args) {
  // The first action joins the others, so empty args simply play it.
  args.push_back(randomAction);
  DoAnimation(AppUtils::RandomItem(args));
}

void AICharacterFacade::DOIntervalAnimation(bool fromIdle) {
  if (timer) timer->Cut();
  // The pastimes keep themselves going: DoAnimation ends in Play, which calls this again with
  // false. After a walk the first one comes after 5 seconds and the next ones 7 seconds apart,
  // unless something else restarts the timer.
  timer = InSeconds(fromIdle ? 5 : 7, &TiesWhileActive(),
                    [self = Ref(*this)] { self->DoAnimation(AnyPastime()); });
}

}  // namespace Vestra
