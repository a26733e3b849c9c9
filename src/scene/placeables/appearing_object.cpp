/*
 * Makes a placed object come and go by moving, scaling, fading or wiping it, as the types in
 * placeableChildContainer say. StartAppear leads in: below an inactive parent it jumps to the end
 * state, otherwise it runs Appear or Disappear as a task owned by the object. The movements are
 * measured from a rest position and scale, which OnWake or Init_Position must have stored before.
 * Fades, scalings and moves have one tweener each, shared by coming and going.
 */
#include "scene/placeables/appearing_object.h"

#include "lobby/map/effects/despawn_effect.h"
#include "lobby/map/effects/sprite_gradation.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "scene/scene_game.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(AppearingObject) {
  BASE(Component);
  FIELDS(placeableChildContainer, spriteRenderers, initLocalPos, initLocalScale, initPos, initOrder,
         animator);
}

namespace {

using enum PlaceableSetterType;
using GradationType = SpriteGradation::GradationType;

// Something hidden from one side grows from there to the other.
GradationType DirectionOf(PlaceableSetterType cutOff) {
  switch (cutOff) {
    case CutOffFromUp:
      return GradationType::Up;
    case CutOffFromDown:
      return GradationType::Down;
    case CutOffFromLeft:
      return GradationType::Right;
    default:
      return GradationType::Left;
  }
}

// Relies on the order of the enumeration: the four cut-off types must stay together, with
// CutOffFromUp first and CutOffFromRight last.
bool IsCutOff(PlaceableSetterType type) { return type >= CutOffFromUp && type <= CutOffFromRight; }

void PlayLobbySfx(LobbySFX sound) {
  const Ref<GameSoundController> sounds = GameSoundController::Instance;
  if (sounds && sound != LobbySFX::None) sounds->PlaySfx(sound);
}

// The lobby may end meanwhile: then nobody waits for the rest.
Task<> Wait(float seconds) {
  // The tie is kept in a variable so that it lasts through the wait below.
  const auto tied = co_await EndWith(SceneGame::CancellationToken());
  co_await Seconds(seconds);
}

Task<Tween> EndOf(Tween tween) {
  const Ref<Counted> lobby = SceneGame::CancellationToken();
  // The second condition ends the wait when the lobby goes, so the tween handed back may not have
  // reached its end.
  co_await Until([tween, lobby] { return !tween.IsActive() || !lobby; });
  co_return tween;
}

}  // namespace

AppearingObject::AppearingObject() {
  // As grass that comes from above, an object left at these defaults is also squashed when it
  // drops.
  placeableChildContainer.placeableItemType = PlaceableItemType::Grass;
  placeableChildContainer.placeableAppearType = UpToDown;
  placeableChildContainer.placeableDisappearType = DownToUp;
}

void AppearingObject::OnWake() {
  // Each value is filled only while it is unset, so what was stored earlier stays.
  if (spriteRenderers.empty()) spriteRenderers = Object().FindAllBelow<SpriteRenderer>(Inactive::Include);
  if (!initLocalPos) initLocalPos = Object().LocalPosition();
  if (!initLocalScale) initLocalScale = Object().LocalScale();
  // The order of the first sprite stands for the whole object; without sprites it stays unset.
  if (!initOrder && !spriteRenderers.empty()) initOrder = spriteRenderers.front()->SortingOrder();
}

// Overwrites the stored values, unlike OnWake. It has to be called while the object is at rest, or
// a point halfway through a move becomes its new place.
void AppearingObject::Init_Position() {
  initLocalPos = Object().LocalPosition();
  initLocalScale = Object().LocalScale();
  initPos = Object().Position();
}

void AppearingObject::TakeSprites() {
  spriteRenderers = Object().FindAllBelow<SpriteRenderer>();
  if (!spriteRenderers.empty()) initOrder = spriteRenderers.front()->SortingOrder();
}

Ref<SpriteRenderer> AppearingObject::GetSpriteRenderer() const {
  return spriteRenderers.empty() ? Ref<SpriteRenderer>() : spriteRenderers.front();
}
Ptr<Sprite> AppearingObject::GetMainSprite() const {
  const Ref<SpriteRenderer> main = GetSpriteRenderer();
  return main ? main->GetSprite() : nullptr;
}

void AppearingObject::SetAppear(bool onOff) {
  // Tells the state the object is heading for, which StartAppear sets ahead of the animation.
  currentOnOff = onOff;
  for (const Ref<SpriteRenderer>& renderer : spriteRenderers) renderer->SetEnabled(onOff);
  Object().SetActive(onOff);
}

void AppearingObject::StartAppear(bool onOff, Callback<> onComplete) {
  const SceneObject* const around = Object().Parent();
  if (around && !around->IsActive()) {  // nobody sees it, and nothing moves there
    // Killed first, or they would go on writing over the values set below.
    for (Tween* const running : {&colorTweener, &scaleTweener, &moveTweener}) running->Kill();
    // ToRest dereferences the stored position, so it is skipped while there is none.
    if (initLocalPos) ToRest();
    // A fade stopped halfway would otherwise leave the sprites half transparent.
    SetAlpha(1);
    SetAppear(onOff);
    // Here the callback runs before StartAppear returns.
    return onComplete();
  }
  currentOnOff = onOff;
  (onOff ? Appear(std::move(onComplete)) : Disappear(std::move(onComplete))).OwnedBy(this);
}

void AppearingObject::SetSortingOrder(int order) {
  for (const Ref<SpriteRenderer>& renderer : spriteRenderers) renderer->SetSortingOrder(order);
  // Also kept as the order to return to, since AppearComplete sets the sprites back to it.
  initOrder = order;
}

void AppearingObject::SetAlpha(float alpha) {
  for (const Ref<SpriteRenderer>& renderer : spriteRenderers) renderer->SetAlpha(alpha);
}

// --- Coming

Task<> AppearingObject::Appear(Callback<> onComplete) {
  // The last departure may have switched off each renderer as well as the object, so making the
  // object active alone would not show it.
  SetAppear(true);
  ShowEffects(true);
  PlayLobbySfx(placeableChildContainer.playSound);
  Object().SetActive(true);
  switch (const PlaceableSetterType type = placeableChildContainer.placeableAppearType) {
    case UpToDown:
    case DownToUp:
      co_await Drop(type == UpToDown ? 1 : -1);
      break;
    case Scale:
    case ScaleUp:
      co_await Grow(type == ScaleUp);
      break;
    case ScaleYoyo:
      co_await Swell();
      break;
    case CutOffFromUp:
    case CutOffFromDown:
    case CutOffFromLeft:
    case CutOffFromRight:
      co_await Wipe(true, Settings().appearCutOffTime);
      break;
    case PlaceableSetterType::Fade:
      ToRest();
      StartFade(0, 1, Settings().appearMoveTime);
      break;
    case Animation:
      if (animator) animator->SetTrigger("Appear");
      co_return;
    default:
      ToRest();
      // It may have faded away the last time it went.
      if (const Ref<SpriteRenderer> main = GetSpriteRenderer(); main && main->GetColor().a == 0) SetAlpha(1);
      co_return;
  }
  AppearComplete(onComplete);
}

// From above, or with the side -1 from below.
Task<> AppearingObject::Drop(float side) {
  // With the rest at y 2 and appearOrderY 3, side 1 starts at 5 and side -1 at -1; both end at 2.
  ToRestPosition(side * Settings().appearOrderY);
  StartFade(0, 1, Settings().appearFadeTime);
  ToRestScale();
  // Needs the rest scale from the line above, because the squash starts from the present scale.
  if (side > 0 && IsPlant()) Squash();
  moveTweener.Kill();
  // Only the move is awaited; the fade and the squash run beside it.
  moveTweener = co_await DOLocalMoveY(initLocalPos->y, Settings().appearMoveTime);
}

void AppearingObject::Squash() {
  // Two runs of half the time each: from height 1 down to 0.8 and back to 1. The end sets the
  // exact scale again.
  scaleTweener = ScaleYTo(Object(), initLocalScale->y * 0.8f, Settings().appearScaleTime * 0.5f)
                     .Repeated(2, Loop::ThereAndBack)
                     .OnCompleted(this, [this] { Object().SetLocalScale(*initLocalScale); });
}

Task<> AppearingObject::Grow(bool slowly) {
  ToRestPosition();
  StartFade(0, 1, Settings().appearFadeTime * 4);
  scaleTweener.Kill();
  // Grows from nothing. The old tween is killed before, or it could write its own scale over this.
  Object().SetLocalScale({});
  scaleTweener = ScaleTo(Object(), *initLocalScale, Settings().appearScaleTime * (slowly ? 1 : 0.5f))
                     .Eased(slowly ? Ease::InQuart : Ease::Linear);
  moveTweener.Kill();
  // Scale hops whatever the item is, ScaleUp only for plants. With appearMoveTime 1 the hop begins
  // after 0.5 seconds, while those that do not hop wait the full second.
  const bool hops = !slowly || IsPlant();
  co_await Wait(Settings().appearMoveTime * (hops ? 0.5f : 1));
  if (hops) co_await Hop();
}

Task<> AppearingObject::Hop() {
  // Up and down take a fifth each, so with appearMoveTime 1 a hop lasts 0.4 seconds, or less for a
  // rock.
  const float duration = Settings().appearMoveTime / 5;
  moveTweener = co_await DOLocalMoveY(initLocalPos->y + Settings().appearOrderY_Repeat, duration);
  moveTweener = co_await DOLocalMoveY(initLocalPos->y, duration);
}

Task<> AppearingObject::Swell() {
  ToRest();
  StartFade(0, 1, Settings().appearMoveTime);
  scaleTweener.Kill();
  moveTweener.Kill();
  // One quarter waiting, one swelling to 1.1 and one going back: with appearMoveTime 2 that is 1.5
  // seconds, while the fade takes all 2.
  const float quarter = Settings().appearMoveTime * 0.25f;
  co_await Wait(quarter);
  co_await DOScale(*initLocalScale * 1.1f, quarter);
  co_await DOScale(*initLocalScale, quarter);
}

void AppearingObject::AppearComplete(const Callback<>& onComplete) {
  // The order is restored before the callback, so an order set by the callback is not overwritten.
  if (RestoresOrder()) SetSortingOrder(GetInitOrder());
  onComplete();
}

// --- Going

Task<> AppearingObject::Disappear(Callback<> onComplete) {
  ShowEffects(false);
  PlayLobbySfx(LobbySFX::xu_shuye_ganjingde);
  switch (placeableChildContainer.placeableDisappearType) {
    case UpToDown:
      // The task ends here while the tweens go on. The callback travels with them from Shrink
      // through GrowAway to FadeOut, which calls it at the end of the fade.
      co_return Shrink(-1, onComplete);
    case Scale:
    case ScaleUp:
    case ScaleYoyo:
      co_return Shrink(0, onComplete);
    case DownToUp:
      // Rocks skip the shrinking and go straight up.
      if (placeableChildContainer.placeableItemType == PlaceableItemType::Rock) co_return Rise(onComplete);
      co_return Shrink(1, onComplete);
    case Animation:
      if (animator) animator->SetTrigger("Disappear");
      co_return;
    case CutOffFromUp:
    case CutOffFromDown:
    case CutOffFromLeft:
    case CutOffFromRight:
      co_await Wipe(false, Settings().disappearCutOffTime);
      co_return AppearComplete(onComplete);
    case PlaceableSetterType::Fade:
      Object().SetActive(true);
      ToRest();
      // The object is switched off only when the fade has ended, or the fade would not be seen.
      co_return StartFade(1, 0, Settings().appearMoveTime, {this, [this] { Object().SetActive(false); }});
    default:
      ToRest();
      Object().SetActive(false);
  }
}

// Then it goes up with the side 1, down with -1.
void AppearingObject::Shrink(float side, Callback<> onComplete) {
  ToRestScale();
  scaleTweener = ScaleTo(Object(), *initLocalScale * Settings().disappearScaleValue_Smaller,
                         Settings().disappearScaleTime_Smaller)
                     .OnCompleted(this, [this, side, onComplete] { GrowAway(side, onComplete); });
}

void AppearingObject::GrowAway(float side, Callback<> onComplete) {
  const float duration = Settings().disappearScaleTime_Larger;
  // The fade, the move and the growing start together, but the fade has a duration of its own, and
  // its end alone hides the object and calls back.
  FadeOut(std::move(onComplete));
  if (side != 0) {
    moveTweener.Kill();
    moveTweener = MoveLocalYTo(Object(), initLocalPos->y + side * Settings().disappearOrderY, duration);
  }
  // Both factors apply to the rest scale and are not multiplied: with 0.9 and 1.2 a scale of 1
  // goes to 0.9 and then to 1.2, not 1.08.
  scaleTweener = ScaleTo(Object(), *initLocalScale * Settings().disappearScaleValue_Larger, duration);
}

void AppearingObject::Rise(Callback<> onComplete) {
  ToRestScale();
  FadeOut(std::move(onComplete));
  moveTweener.Kill();
  moveTweener = MoveLocalYTo(Object(), initLocalPos->y + Settings().disappearOrderY,
                             Settings().disappearScaleTime_Larger)
                    .Eased(Ease::OutQuart);
}

void AppearingObject::FadeOut(Callback<> onComplete) {
  StartFade(1, 0, Settings().disappearFadeTime, {this, [this, onComplete] {
                                                   // Comes before the callback, which therefore finds
                                                   // the object already hidden.
                                                   SetAppear(false);
                                                   onComplete();
                                                 }});
}

// --- Steps of both

Task<> AppearingObject::Wipe(bool shows, float duration) {
  ToRest();
  // An earlier fade may have left the sprites at 0, and then the mask would have nothing to show.
  SetAlpha(1);
  // Needed for hiding too, since the mask is spawned below this object.
  Object().SetActive(true);
  return Sweep(shows,
               DirectionOf(shows ? placeableChildContainer.placeableAppearType
                                 : placeableChildContainer.placeableDisappearType),
               duration);
}

Task<> AppearingObject::Sweep(bool shows, GradationType direction, float duration) {
  const Ref<SceneGame> root = SceneGame::Instance();
  const auto mask =
      root ? root->gamePools->Spawn<SpriteGradation>("SpriteGradation", true, &Object()) : nullptr;
  // Without a lobby or a mask the object jumps to its end state.
  if (!mask) co_return Object().SetActive(shows);
  const Callback<> end(this, [this, shows] { Object().SetActive(shows); });
  // The mask works on the first sprite, so there has to be one.
  co_await (shows ? mask->StartGradation_Show(spriteRenderers.at(0), direction, duration, end)
                  : mask->StartGradation_Hide(spriteRenderers.at(0), direction, duration, end));
}

void AppearingObject::ShowEffects(bool isAppear) {
  const PlaceableChildContent& content = placeableChildContainer;
  // Only the type of the direction now under way counts: an object that is wiped in but shrinks
  // away still shows its effects on leaving.
  if (IsCutOff(isAppear ? content.placeableAppearType : content.placeableDisappearType)) return;
  for (const EffectSpawnType& effect : isAppear ? content.appearEffectList : content.disappearEffectList) {
    if (effect.effectKey.empty() || effect.effectKey == "FX_in_water_001") continue;
    // The effect and its anchor are copied now, so later changes to the list or the rest position
    // do not reach an effect already waiting.
    InSeconds(effect.delay, TiesWhileActive(),
              [this, effect, anchor = EffectAnchor()] { ShowEffect(effect, anchor); });
  }
}

void AppearingObject::ShowEffect(const EffectSpawnType& effect, const Vector3& anchor) {
  // Looked up again because the lobby may have gone during the delay.
  const Ref<SceneGame> root = SceneGame::Instance();
  if (!root) return;
  SceneObject* const parent = EffectParent();
  const auto spawned = root->gamePools->Spawn<DespawnEffect>("FX/" + effect.effectKey, true, parent);
  if (!spawned) return;
  SceneObject& object = spawned->Object();
  // Set while the effect still hangs below the parent, in whose space the anchor is measured:
  // anchor (2, 0) and localPos (0, 1) give (2, 1).
  object.SetLocalPosition(anchor + effect.localPos);
  object.SetLocalScale(Vector3::One * effect.scaleValue);
  // Comes after placing and keeps the place in the world. Done earlier, localPos would count from
  // this object, which may be moving.
  object.SetParent(effect.isFollowing ? &Object() : parent, Keep::World);
  // With the order 5 an effect in front gets 6 and one behind gets 4.
  spawned->SetOrder(GetInitOrder() + (effect.isFront ? 1 : -1));
}

// The rest position is in the space of the parent, so this and EffectParent belong together: a
// change to one needs a matching change to the other.
Vector3 AppearingObject::EffectAnchor() const { return *initLocalPos; }
SceneObject* AppearingObject::EffectParent() const { return Object().Parent(); }

void AppearingObject::StartFade(float from, float to, float duration, Callback<> onComplete) {
  colorTweener.Kill();
  // Set at once, so the sprites do not keep their old alpha until the first step of the tween.
  SetAlpha(from);
  colorTweener = Animate(this, from, to, duration, [this](float alpha) {
                   SetAlpha(alpha);
                 }).OnCompleted(this, [onComplete] { onComplete(); });
}

// Stones fall, all else glides.
Task<Tween> AppearingObject::DOLocalMoveY(float endValue, float duration) {
  const PlaceableItemType item = placeableChildContainer.placeableItemType;
  // A rock takes two thirds of the time, 0.4 seconds instead of 0.6, while a stone takes all of
  // it. The 3.0f matters: 2 / 3 in whole numbers would be 0.
  const bool isRock = item == PlaceableItemType::Rock, falls = isRock || item == PlaceableItemType::Stone;
  return EndOf(MoveLocalYTo(Object(), endValue, duration * (isRock ? 2 / 3.0f : 1))
                   .Eased(falls ? Ease::InQuart : Ease::OutQuad));
}
Task<Tween> AppearingObject::DOScale(Vector3 endValue, float duration) {
  return EndOf(ScaleTo(Object(), endValue, duration).Eased(Ease::Linear));
}
Task<Tween> AppearingObject::DOScaleY(float endValue, float duration) {
  return DOScale(Vector3::One * endValue, duration);
}

void AppearingObject::ToRestPosition(float aside) {
  // The argument moves along y and is added to the rest position, so repeated calls do not add up.
  Object().SetLocalPosition(*initLocalPos + Vector3(0, aside));
}
void AppearingObject::ToRestScale() {
  // A tween still running would write over the scale set next.
  scaleTweener.Kill();
  Object().SetLocalScale(*initLocalScale);
}
// Stops no tween; callers that need that kill them on their own.
void AppearingObject::ToRest() {
  ToRestPosition();
  Object().SetLocalScale(*initLocalScale);
}

// Decides who is squashed after a drop and who hops after growing slowly.
bool AppearingObject::IsPlant() const {
  const PlaceableItemType item = placeableChildContainer.placeableItemType;
  return item == PlaceableItemType::Grass || item == PlaceableItemType::Flower;
}

}  // namespace Vestra
