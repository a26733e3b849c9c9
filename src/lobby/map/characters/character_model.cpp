/*
 * Holds what a character looks like and how it moves: a spawner makes the model from a template,
 * the model fades its sprites and passes on the ends of its animations, and a controller turns
 * gaits and triggers into animator parameters and sounds. The controller has to be bound to a
 * model before its calls have an effect. The cutscene component uses the same controller and puts
 * its key into both bars for as long as the scene lasts.
 */
#include "lobby/map/characters/character_model.h"

#include "app/downloads/addressable_controller.h"
#include "lobby/map/camera/camera_moves.h"
#include "lobby/map/characters/character_manager.h"
#include "platform/draw/world/renderer.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "scene/effects/play_sound_by_animation.h"
#include "scene/scene_game.h"
#include "scene/stage/layer_controller.h"
#include "scene/stage/scene_messages.h"
#include "ui/popups/base_popup.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/top_hud_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(AICharModelFacade) {
  BASE(Component);
  FIELDS(is3DModel, animator, playSoundByAnimation, spriteRenderers);
  OPERATIONS(OnDressUpEnd, OnDressUpEquipEnd);
}
DESCRIBE(AICharModelSpawner) { BASE(Component); }
DESCRIBE(CustomBrown) {
  BASE(Component);
  FIELDS(_aiCharModelFacade, _cameraFollowObj);
  OPERATIONS(TriggerStart, OnPointEnd, OnArrived);
}

// --- The model

void AICharModelFacade::SetSortingOrder(int order) const {
  for (const Ref<SpriteRenderer>& sprite : spriteRenderers) sprite->SetSortingOrder(order);
}

void AICharModelFacade::SetFade(float value) const {
  for (const Ref<SpriteRenderer>& sprite : spriteRenderers) sprite->SetAlpha(value);
}

Task<> AICharModelFacade::StartFade(float from, float to, float duration, Callback<> onComplete) {
  colorTweener.Kill();
  // Set at once, so the sprites do not show their old alpha until the tween's first step.
  SetFade(from);
  // The local copy is what this call waits on, since a later fade puts its own tween into
  // colorTweener.
  const Tween fade = colorTweener =
      Animate(this, from, to, duration, [this](float alpha) { SetFade(alpha); });
  co_await fade.OnCompleted(this, [onComplete] { onComplete(); }).Ended();
}

void AICharModelFacade::SetAnimationEvent(AnimationEvent animationEvent, Callback<> action) {
  // Actions add up: several callers can wait for the same event.
  actionDictionary[animationEvent].push_back(std::move(action));
}

void AICharModelFacade::Tell(AnimationEvent animationEvent) {
  // The list is emptied before the first action runs. Each one is therefore called once, and an
  // action that registers for the same event again joins a new list instead of changing the one
  // being walked.
  for (const Callback<>& action : std::exchange(actionDictionary[animationEvent], {})) action();
}

Task<Ref<SceneObject>> AICharModelSpawner::LoadAsyncCharacterModelAsync(std::string item,
                                                                        Ref<SceneObject> parent,
                                                                        Callback<> onFail) {
  // HasObject guards the use of Object() as the parent further down.
  if (item.empty() || !HasObject()) co_return nullptr;
  const Ref<AddressableController> content = AddressableController::Instance;
  const bool isBuiltIn = item == CharacterManager::MainCharacterKey;
  // Other models are used only when nothing of them is left to download; a size above 0 gives null
  // without calling onFail. The main character and the cat skip this test.
  if (!isBuiltIn && item != CharacterManager::CatKey && content->GetDownloadSize({item}) > 0)
    co_return nullptr;
  // The main character comes from the built-in templates, so he does not depend on the content
  // controller.
  const Ptr<Template> original =
      isBuiltIn ? Template::Load("SceneGame/Character/" + item) : content->LoadAsset<Template>(item);
  if (!original) {
    onFail();
    co_return nullptr;
  }
  SceneObject& model = Instantiate(*original, parent ? &*parent : &Object());
  model.SetName(item);
  // Puts the model at its parent's origin without a turn of its own, so that moving or turning the
  // parent alone places it.
  model.SetLocalPosition({});
  model.SetLocalRotation({});
  LayerController::SetModelLayerRecursively(model);
  co_return model;
}

// --- Its moves. The sounds play also while it is not seen to move.

Ref<Animator> AICharAnimationController::ActiveAnimator() const {
  const Ref<Animator> animator = model_ ? model_->animator : nullptr;
  // A switched-off animator counts as none, so callers have just one case to check.
  return animator && animator->Object().IsSwitchedOn() ? animator : nullptr;
}

void AICharAnimationController::SetBoolAnim(std::string_view key, bool onOff) const {
  if (const auto animator = ActiveAnimator()) animator->SetFlag(key, onOff);
  if (model_ && model_->playSoundByAnimation) model_->playSoundByAnimation->PlaySound(key, onOff);
}

void AICharAnimationController::TriggerAnim(std::string_view parameter, std::string_view sound) const {
  if (const auto animator = ActiveAnimator()) animator->SetTrigger(parameter);
  if (model_ && model_->playSoundByAnimation) model_->playSoundByAnimation->TriggerSound(sound);
}

// Who runs also walks.
void AICharAnimationController::SetGait(const std::string& gait, bool onOff) const {
  // With the gait "Run" switched on, both flags Walk and Run are set and then TriggerRun fires.
  // Switching it off clears both flags and fires nothing. For "Walk" itself this line is skipped,
  // or its flag and sound would be set twice.
  if (gait != "Walk") SetBoolAnim("Walk", onOff);
  SetBoolAnim(gait, onOff);
  if (onOff) TriggerAnim("Trigger" + gait, "Trigger" + gait);
}

void AICharAnimationController::SetAngle(float angle) const {
  if (const auto animator = ActiveAnimator()) animator->SetNumber("Angle", angle);
}

void AICharAnimationController::Trigger(CharacterTrigger trigger) const {
  // The animator and the sounds share the trigger's name except for Surprise_A, whose sound is
  // spelled without the underscore.
  TriggerAnim(NameOf(trigger), trigger == CharacterTrigger::Surprise_A ? "SurpriseA" : NameOf(trigger));
}

void CatAnimationController::Trigger(CharacterTrigger trigger) const {
  using enum CharacterTrigger;
  static constexpr std::pair<CharacterTrigger, CharacterTrigger> instead[] = {
      {Afraid, Negative}, {Cry, Positive}, {LookAround, Positive}, {Talk_A, Stretch}, {Surprise_A, Stretch}};
  // The replacement goes through the base method, so the sound changes with the move: Talk_A plays
  // Stretch and its sound. Triggers that are not in the table pass unchanged.
  const auto found = std::ranges::find_if(instead, [&](const auto& pair) { return pair.first == trigger; });
  AICharAnimationController::Trigger(found == std::end(instead) ? trigger : found->second);
}

// --- The scene at the fortress

void CustomBrown::OnWake() {
  // Done on waking, so that the controller has its model before OnArrived uses it.
  if (_aiCharModelFacade) _animationController->Bind(*_aiCharModelFacade);
}

void CustomBrown::TriggerStart() const {
  // While this key is in the top bar, CharacterManager::MoveCharactersOnUpdate fetches nobody.
  // OnArrived has to take it out of both bars again.
  TopHudController::Instance->Push(HudKey, TopUIType::Empty);
  LobbyUIController::Instance->Push(HudKey, LobbyBtnType::Default);
}

void CustomBrown::OnArrived() const {
  _animationController->SetRunBack(false);
  if (_cameraFollowObj) _cameraFollowObj->Follow(false);
  // The run and the camera are stopped in any case; the bars, the message and the popup matter
  // only while there is a game scene.
  if (!SceneGame::Exist()) return;
  TopHudController::Instance->Pop(HudKey);
  LobbyUIController::Instance->Pop(HudKey);
  // Sent after both keys are gone, so receivers find the bars as they were before the scene.
  Publish(FortressCutSceneCompleted());
  const auto reward = UIViewController::CheckView<BasePopup>("EventFortressReward");
  if (reward && reward->IsShown()) reward->HideForce();
}

}  // namespace Vestra
