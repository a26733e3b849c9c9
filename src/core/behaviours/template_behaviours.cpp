/*
 * Small components that act through the engine's hooks, mostly without knowing each other. Some
 * set themselves up once on waking, others move their object a little each frame, scaled by the
 * frame's length. The ending effects share one base, which checks each frame whether the effect
 * has run through and leaves it to the subclass how the object goes away.
 */
#include "core/behaviours/template_behaviours.h"

#include <algorithm>

#include "platform/device/services.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/particles.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/pool.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SimpleCamera) { BASE(Component); }
DESCRIBE(DummyText) {
  BASE(Component);
  FIELDS(Text, dummyCube);
  OPERATIONS(SetText);
}
DESCRIBE(SimpleRotator) {
  BASE(Component);
  FIELD(_axis).Named("axis");
  FIELD(_rotationSpeed).Named("rotationSpeed");
  OPERATIONS(Start, Stop);
}
DESCRIBE(BlockCanvasRaycast) { BASE(Component); }
DESCRIBE(SwapImageToggle) {
  BASE(Component);
  FIELDS(OnSprite, OffSprite);
}
DESCRIBE(MultiTouchDisabled) { BASE(Component); }
DESCRIBE(SafeAreaUtils) { BASE(Component); }
DESCRIBE(EndingEffect) { BASE(Component); }
DESCRIBE(AutoHideEffect) { BASE(EndingEffect); }
DESCRIBE(LeanPoolDespawnEffect) { BASE(EndingEffect); }

// --- SimpleCamera

void SimpleCamera::OnWake() {
  cam = Object().Find<Camera>();
  if (cam) orthographicSize = cam->Size();
}

void SimpleCamera::OnUpdate() {
  if (!cam) return;
  constexpr float smoothing = 10, loss = 0.98f, sizePerWheel = -50, smallestSize = 0.01f;
  const Vector3 pointed = cam->ScreenToWorld(Input::PointerPosition());
  if (Input::PointerWentDown()) startPoint = pointed;
  // The camera's own movement brings the pointed place back towards startPoint, so delta shrinks
  // to zero as the drag catches up. After release nothing renews delta, and the 2% loss per frame
  // lets the camera glide to a halt.
  if (Input::IsPointerHeld()) delta = (startPoint - pointed) * 2;
  const Vector3 place = Object().Position();
  Object().SetPosition(Lerp(place, place + delta, FrameStep() * smoothing).XY());
  delta *= loss;

  orthographicSize += Input::Wheel().y * sizePerWheel;
  // Each frame covers a share of the way: from size 200 to a target of 150, a step of 0.02 s
  // covers 0.2 of it and gives 190. The floor keeps the size above zero.
  cam->SetSize(std::max(Lerp(cam->Size(), orthographicSize, FrameStep() * smoothing), smallestSize));
}

void DummyText::SetText(const std::string& text) {
  Text->SetText(text);
  dummyCube->SetName(text);
}

// --- SimpleRotator

void SimpleRotator::Start() {
  // A second Start must not store a rotation that is already turned, since Stop returns to the
  // stored one.
  if (std::exchange(_running, true)) return;
  _orignalRotation = Object().LocalRotation();
}

void SimpleRotator::Stop() {
  if (std::exchange(_running, false)) Object().SetLocalRotation(_orignalRotation);
}

void SimpleRotator::OnUpdate() {
  if (!_running) return;
  Object().SetLocalRotation(Object().LocalRotation() *
                            Quaternion::About(_axis, _rotationSpeed * FrameStep()));
}

// --- On the canvas

void SwapImageToggle::OnWake() {
  const Ref<Toggle> toggle = Object().Find<Toggle>();
  if (!toggle) return;
  // The event tells only of later changes, so the present state is shown first.
  Show(toggle->IsOn());
  toggle->OnValueChanged.Add(this, &SwapImageToggle::Show);
}

void SwapImageToggle::Show(bool on) {
  Image* const image = dynamic_cast<Image*>(Object().Find<Toggle>()->TargetGraphic().Get());
  if (image) image->SetSprite(on ? OnSprite : OffSprite);
}

void MultiTouchDisabled::OnEnable() { Input::SetMultiTouch(false); }
void MultiTouchDisabled::OnDisable() { Input::SetMultiTouch(true); }

void SafeAreaUtils::OnWake() {
  const Ref<Services> services = Services::Instance();
  // Without services the anchors span the whole parent.
  const Rect area = services ? services->device->safeArea : Rect{0, 0, 1, 1};
  RectTransform::Of(Object()).SetAnchors(area.Min(), area.Max());
}

// --- Effects

bool EndingEffect::HasEnded() const {
  // Particles decide alone when present. With neither particles nor an animator, the effect counts
  // as ended at the first update.
  if (const auto particles = Object().Find<Particles>())
    return particles->PlayTime() >= particles->Duration();
  const auto animator = Object().Find<Animator>();
  return !animator || (animator->NormalizedTime() >= 1 && !animator->IsInTransition());
}

void EndingEffect::OnUpdate() {
  // Nothing remembers that End was called, so End has to take the object out of play, or it is
  // called again next frame.
  if (HasEnded()) End();
}

void LeanPoolDespawnEffect::End() { GiveBack(Object()); }

}  // namespace Vestra
