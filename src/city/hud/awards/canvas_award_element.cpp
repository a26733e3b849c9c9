/*
 * Moves the parts of an award through a window to their destination. StartRelease runs Release as
 * a task of the element: it waits, jumps and flies, and reports through two callbacks, one to let
 * the next part go and one on landing. The two kinds share the movement and differ in when the
 * next part may go: before the jump for CanvasAwardElement, late in the flight for
 * CanvasAwardElementType2.
 */
#include "city/hud/awards/canvas_award_element.h"

#include "city/hud/icons/icons_manager.h"
#include "city/hud/messages/messages.h"
#include "core/resources/resources_manager.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(FlyingAwardElement) { BASE(Component); }

void FlyingAwardElement::Init(AwardPart&, Vector3 position) { Object().SetPosition(position); }

void FlyingAwardElement::Remove() { Object().Destroy(); }

Task<> FlyingAwardElement::Jump() {
  return BaseScaleElement::CreateJumpTween(Object()).OwnedBy(this).Ended();
}

Task<> FlyingAwardElement::Fly(Vector3 destination, float seconds) {
  // Each position is worked out from the starting point kept here, not from the last one, so steps
  // of uneven length add up no error.
  const auto move = [this, from = Object().Position(), destination](float share) {
    Object().SetPosition(BaseScaleElement::FlightPoint(from, destination, share));
  };
  // InQuad starts slowly and speeds up: at half the time the share is 0.25.
  return Animate(this, 0.0f, 1.0f, seconds, move).Eased(Ease::InQuad).Ended();
}

DESCRIBE(CanvasAwardElement) {
  BASE(FlyingAwardElement);
  FIELD(iconImage);
}

CanvasAwardElement& CanvasAwardElement::LoadPrefab() {
  return ResourcesManager::Instance->LoadPrefabGetComponent<CanvasAwardElement>(PREFAB_PATH);
}

void CanvasAwardElement::Init(AwardPart& awardPart, Vector3 position) {
  FlyingAwardElement::Init(awardPart, position);
  const auto* part = dynamic_cast<const ResourceAwardPart*>(&awardPart);
  // The message and the icon below both need the Resource, which only this kind of part is known
  // to have.
  if (!part) Raise("CanvasAwardElement only support ResourceAwardPart");
  PictureCanvasMessage::CreateResourseMsg(*part->Resource, true, position);
  IconsManager::Instance->SetResourceToIcon(*iconImage, *part->Resource);
}

void CanvasAwardElement::StartRelease(Vector3 destination, Vestra::Callback<> onStartReleaseNextAward,
                                      Vestra::Callback<> onEndFly) {
  // The task belongs to the element and ends with it, so if the element is destroyed in flight
  // onEndFly is not called.
  Release(destination, onStartReleaseNextAward, onEndFly).OwnedBy(this);
}

Task<> CanvasAwardElement::Release(Vector3 destination, Vestra::Callback<> onStartReleaseNextAward,
                                   Vestra::Callback<> onEndFly) {
  co_await Seconds(BaseScaleElement::WAIT_DURATION);
  // Called before the jump, so parts released from this callback follow each other WAIT_DURATION
  // apart and overlap in the air.
  onStartReleaseNextAward();
  co_await Jump();
  co_await Fly(destination, BaseScaleElement::GetRandomFlyDuration(false));
  onEndFly();
}

DESCRIBE(CanvasAwardElementType2) { BASE(FlyingAwardElement); }

void CanvasAwardElementType2::StartRelease(Vector3 destination, Vestra::Callback<> onStartReleaseNextAward,
                                           Vestra::Callback<> onEndFly) {
  Release(destination, onStartReleaseNextAward, onEndFly).OwnedBy(this);
}

Task<> CanvasAwardElementType2::Release(Vector3 destination, Vestra::Callback<> onStartReleaseNextAward,
                                        Vestra::Callback<> onEndFly) {
  constexpr float shareBeforeNext = 0.75f;
  co_await Seconds(BaseScaleElement::WAIT_DURATION);
  co_await Jump();
  const float seconds = BaseScaleElement::GetRandomFlyDuration(true);
  // Kept and not awaited yet, so that the wait below runs beside the flight. If it takes 2
  // seconds, the next part may go at 1.5, and the last await covers the remaining 0.5.
  Task<> flight = Fly(destination, seconds);
  co_await Seconds(seconds * shareBeforeNext);
  onStartReleaseNextAward();
  co_await flight;
  onEndFly();
}

}  // namespace Ostrel
