/*
 * Places model units where their AI reports them and turns them gradually to their heading.
 * UpdateDirection sets the target of the turn, and Show takes one step towards it along with
 * placing and sorting the unit. OnWake ties the animation helper's events to the unit's handlers.
 * A turning sprite reads its parent's rotation in the late update and picks the matching picture.
 */
#include "city/map/units/model_units.h"

#include <cmath>

#include "city/map/input/handlers/base_input_handler.h"
#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "city/map/units/ai/vodiraze_ai.h"
#include "city/map/units/unit_renderer.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/frame.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(UnitAnimationHelper) {
  BASE(Component);
  OPERATIONS(AnimationComplete, AnimationMiddle, Interrupt);
}
DESCRIBE(TurningSprite) {
  BASE(Component);
  FIELDS(renderer, headings, yaw);
}
DESCRIBE(UnitBehaviourBase3D) {
  BASE(UnitBehaviourBase);
  FIELDS(ShadowRenderer, ShadowTransform, RotationTransform, AnimationHelper, Animator);
}
DESCRIBE(VodirazeBehaviour) {
  BASE(UnitBehaviourBase3D);
  FIELDS(Butterfly, ButterflyAnimator, Plane);
}

namespace {

constexpr float TURN_SPEED = 5;
constexpr float kTurnIsOverAt = .05f;  // degrees from the end

float YawOf(const Quaternion& rotation) { return rotation.EulerAngles().y; }

class VodirazeInputHandler final : public BaseInputHandler {
 public:
  // Passes a click on as a press.
  void OnClick() override { Down({}); }
};

}  // namespace

void TurningSprite::OnLateUpdate() {
  if (!renderer->IsEnabled() || headings.IsEmpty()) return;
  const float shown = YawOf(Object().Parent()->Rotation()) + yaw;
  const float turn = (shown - float(UnitBehaviourBase3D::RotationAngle(Streets::DIR_YP))) / 360;
  // Centres each picture on its heading. With 16 pictures, 22.5 degrees apart, a turn of 10
  // degrees either way still shows picture 0, and one of 20 shows picture 1; Repeat brings -15
  // round to picture 15.
  const float halfFrame = .5f / float(headings.Count());
  renderer->SetSprite(headings.At(Repeat(turn + halfFrame, 1)));
  Object().SetRotation({});
}

void UnitBehaviourBase3D::OnWake() {
  UnitBehaviourBase::OnWake();
  ReloadTextures();
  // The helper is optional; without it no animation events arrive here.
  if (!AnimationHelper) return;
  AnimationHelper->OnAnimationComplete.Add(this, &UnitBehaviourBase3D::AnimationCompleteHandler);
  AnimationHelper->OnAnimationMiddle.Add(this, &UnitBehaviourBase3D::AnimationMiddleHandler);
  AnimationHelper->OnInterrupt.Add(this, &UnitBehaviourBase3D::InterruptHandler);
}

// So that its fades reach no other unit.
void UnitBehaviourBase3D::ReloadTextures() {
  for (const Ref<Renderer>& renderer : Renderers) renderer->OwnMaterial();
  if (ShadowRenderer) ShadowRenderer->OwnMaterial();
}

void UnitBehaviourBase3D::SetAlpha(float alpha) {
  for (const Ref<Renderer>& renderer : Renderers) renderer->OwnMaterial().SetNumber("_Alpha", alpha);
}

void UnitBehaviourBase3D::SetEnabled(bool value) {
  UnitBehaviourBase::SetEnabled(value);
  // Puts the unit in its place at once, provided that it has an AI to ask.
  if (AI) Show();
}

void UnitBehaviourBase3D::Show() {
  const Vector2 position = AI->GetPrecisePosition().pos;
  unitRenderer->SetSortingOrder(MapSortingData::GetSimpleSortingOrder(position));
  if (ShadowTransform) {
    // Replaces the depth and keeps x and y.
    ShadowTransform->SetPosition({ShadowTransform->Position().XY(), MapSortingData::SHADOW_SORTING_ORDER});
  }
  Object().SetPosition(MapUtils::MakePixelsFromFloatIsometric(position, true));
  if (currentRotation && IsRotating) TurnFurther();
}

void UnitBehaviourBase3D::TurnFurther() {
  // Covers a share of what is left, so the turn slows towards its end: with frames of .02 s the
  // share is a tenth, and 90 degrees become 81, then 72.9. The clamp stops a frame longer than .2
  // s from overshooting.
  RotationTransform->SetLocalRotation(
      Slerp(RotationTransform->LocalRotation(), *currentRotation, Clamp01(FrameStep() * TURN_SPEED)));
  // Since the steps shrink without reaching the target, the turn counts as over once the rest is
  // small enough.
  const float left = DeltaAngle(YawOf(RotationTransform->Rotation()), YawOf(*currentRotation));
  IsRotating = std::abs(left) >= kTurnIsOverAt;
}

int UnitBehaviourBase3D::RotationAngle(int dir) { return Streets::Turned(dir, Streets::TURN_RIGHT) * 90; }

void UnitBehaviourBase3D::UpdateDirection(int direction) {
  const Quaternion target = Quaternion::About(Vector3::Up, float(RotationAngle(direction)));
  // The first direction is taken at once, as there is nothing to turn from; later ones are reached
  // through TurnFurther.
  if (!currentRotation) RotationTransform->SetLocalRotation(target);
  currentRotation = target;
  IsRotating = true;
}

Ptr<PathMapAI> VodirazeBehaviour::CreateAI() { return New<PathMapAIVodiraze>(); }
Ptr<BaseInputHandler> VodirazeBehaviour::CreateInputHandler() { return New<VodirazeInputHandler>(); }

}  // namespace Ostrel
