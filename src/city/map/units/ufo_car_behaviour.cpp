/*
 * Makes a saucer hover, lean and trail a ribbon, and lets it come and go with a glow and a flash.
 * Show adds the hovering and leaning to the place and turn from the base; when switched off, a
 * coroutine hovers and spins it instead. The fades are processes that wait for a tween, while the
 * flash runs as a separate coroutine that can outlast them. One glow progress drives both the
 * colour of the model and the ribbon's alpha.
 */
#include "city/map/units/ufo_car_behaviour.h"

#include <cmath>

#include "city/map/units/ai/car_ai.h"
#include "platform/draw/world/particles.h"
#include "platform/loop/frame.h"
#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/scenes/template.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

DESCRIBE(UfoCarBehaviour) {
  BASE(UnitBehaviourBase3D);
  FIELDS(TrailRenderer, TeleportFX);
}

namespace {

// Longer than the .1 s glow of an arrival, whose flash therefore follows it, but within the .3 s
// glow of a departure.
constexpr float ANIMATION_START_DELAY = .15f;
constexpr float FLY_PERIOD = 6, FLY_AMPLITUDE = 3;
constexpr float ROTATE_K = 5;  // degrees that it leans forward at full speed
constexpr float kIdleTurnSeconds = 4;
constexpr float kFlashSeconds = 1.5f;
constexpr float kFlashDepth = -60;
constexpr Color kBaseGlow = Color::Black, kFinishGlow{.317f, .7f, .67f, 1};

}  // namespace

Ptr<PathMapAI> UfoCarBehaviour::CreateAI() {
  // Shifts the phase, so that saucers need not bob in step.
  flyOffset = float(RandomInt(0, 10));
  return New<PathMapAIUfoCar>();
}

void UfoCarBehaviour::Show() {
  UnitBehaviourBase3D::Show();
  Hover();
  Vector3 angles = RotationTransform->LocalRotation().EulerAngles();
  // Replaces the tilt and leaves the turn made by the base. Half the full speed leans it 2.5
  // degrees; a top speed of 0 gives no lean instead of a division by 0.
  angles.x = AI->maxSpeed > 0 ? AI->curSpeed() / AI->maxSpeed * ROTATE_K : 0;
  RotationTransform->SetLocalRotation(Quaternion::Euler(angles));
}

void UfoCarBehaviour::Hover() {
  Vector3 place = RotationTransform->LocalPosition();
  // The sine plus 1 runs from 0 to 2, so the height stays between 0 and 6 and does not dip below
  // the resting place.
  place.y = FLY_AMPLITUDE * (1 + float(std::sin(GameTime() * FLY_PERIOD + flyOffset)));
  RotationTransform->SetLocalPosition(place);
}

void UfoCarBehaviour::CellChanged(Vector2i position, int moveDirection) {
  UnitBehaviourBase3D::CellChanged(position, moveDirection);
  // Read after the base has dealt with the new cell. The ribbon goes one layer lower, so there
  // must be a layer beneath the saucer's.
  const auto below = static_cast<SortingLayers>(static_cast<int>(SortingLayerName()) - 1);
  TrailRenderer->SetSortingLayer(NameOf(below));
}

// No ribbon from the old place to the new one.
void UfoCarBehaviour::OnSpawn(Vector2i) { TrailRenderer->Clear(); }

void UfoCarBehaviour::SetAlpha(float alpha) {
  // Full alpha gives the ribbon .45 at its start, fading to nothing at its end.
  TrailRenderer->SetColors(TrailRenderer->StartColor().WithAlpha(alpha * .45f),
                           TrailRenderer->EndColor().WithAlpha(0));
  TrailRenderer->SetEnabled(alpha > .1f);
}

void UfoCarBehaviour::SetEnabled(bool value) {
  if (!AI) return;
  UnitBehaviourBase3D::SetEnabled(value);
  if (idleAnimCoroutine) idleAnimCoroutine->Stop();
  if (!value) idleAnimCoroutine = PlayIdleAnim().OwnedBy(this);
}

Task<> UfoCarBehaviour::PlayIdleAnim() {
  while (true) {
    co_await EndOfFrame();
    Hover();
    // A quarter turn each second. Multiplied from the left, it turns about the parent's vertical
    // axis even when the saucer leans.
    const Quaternion spin = Quaternion::About(Vector3::Up, 360 * FrameStep() / kIdleTurnSeconds);
    // Normalized because rounding errors would otherwise add up over many products.
    RotationTransform->SetLocalRotation((spin * RotationTransform->LocalRotation()).Normalized());
    IsRotating = true;  // back to its course, once it goes on
  }
}

// --- Teleporting

UnitProcess UfoCarBehaviour::OnFadeIn() {
  BeginTeleportFX(true);
  // Shows the saucer before each wait, so that it is placed and hovers while it appears; the fade
  // out leaves it where it is.
  for (const Tween glow = Glow(1, 0, .1f); glow.IsActive(); co_yield UnitProcess::Wait()) Show();
  // Sets the exact end, whatever value the tween's last step gave.
  setGlowProgress(0);
}

UnitProcess UfoCarBehaviour::OnFadeOut() {
  BeginTeleportFX(false);
  for (const Tween glow = Glow(0, 1, .3f); glow.IsActive();) co_yield UnitProcess::Wait();
  setGlowProgress(1);
}

Tween UfoCarBehaviour::Glow(float from, float to, float seconds) {
  // Applied at once, so that nothing of the former look remains until the tween's first step.
  setGlowProgress(from);
  return Animate(this, from, to, seconds, [this](float progress) { setGlowProgress(progress); });
}

void UfoCarBehaviour::setGlowProgress(float progress) {
  const Color glow = Lerp(kBaseGlow, kFinishGlow, progress);
  for (const Ref<Renderer>& renderer : Renderers) renderer->OwnMaterial().SetColor("_Glow", glow);
  // Runs against the glow: at progress 1 the glow is full and the ribbon is hidden.
  SetAlpha(1 - progress);
}

// It takes the place of one that has not appeared yet.
void UfoCarBehaviour::BeginTeleportFX(bool internalFX) {
  if (teleportCoroutine) teleportCoroutine->Stop();
  teleportCoroutine = PlayTeleportFX(internalFX).OwnedBy(this);
}

// That of an arrival travels with the saucer; the other stays where it has vanished.
Task<> UfoCarBehaviour::PlayTeleportFX(bool internalFX) {
  co_await Seconds(ANIMATION_START_DELAY);
  // The AI may have gone during the delay, and Show needs it.
  if (!AI) co_return;
  Show();

  SceneObject& flash = Instantiate(*TeleportFX, internalFX ? &Object() : Object().Parent());
  if (internalFX) {
    flash.SetLocalPosition({0, flash.LocalPosition().y, kFlashDepth});
  } else {
    flash.SetPosition(Object().Position().XY());
  }
  Particles& sparks = *flash.Find<Particles>();
  // Sorted like the saucer, so that the sparks appear at its depth among the other units.
  sparks.SetSortingOfAll(NameOf(SortingLayerName()), SortingOrder());
  sparks.Play();
  // A timer of its own, since this coroutine ends here while the flash is still playing.
  InSeconds(kFlashSeconds, flash, [gone = Ref(flash)] { gone->Destroy(); });
}

}  // namespace Ostrel
