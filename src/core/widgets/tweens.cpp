/*
 * Ties the life of tweens to objects and signals, and fades groups of graphics together.
 * TakeUntilDestroy leaves a tween with the TweenKiller on an object, which kills it in OnDestroy.
 * A TweenGroup collects its members in ForceReset, and both of its fades pass through Eligible, so
 * they reach the same graphics.
 */
#include "core/widgets/tweens.h"

#include <algorithm>

#include "core/helpers/scene_objects.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/graphic.h"
#include "telemetry/report.h"

namespace Vestra {

using namespace platform;

DESCRIBE(TweenKiller) { BASE(Component); }
DESCRIBE(TweenGroup) {
  BASE(Component);
  FIELDS(graphics, transforms, excepts, setAutomatically);
}

void TweenKiller::AddTween(const Tween& tween) {
  // Finished tweens are dropped at each addition, so the list doesn't grow for as long as the
  // object lives.
  std::erase_if(tweens, [](const Tween& old) { return !old.IsActive(); });
  tweens.push_back(tween);
}

void TweenKiller::AbortAllTweens() {
  // The member is emptied before the first kill, so whatever a kill sets off works on a fresh list
  // and not on the one being walked.
  for (const Tween& tween : std::exchange(tweens, {})) TweenUtils::Cancel(tween);
}

void TweenKiller::AbortTween(const Ref<Component>& component) {
  if (component) StopTweens(component);
}

void TweenKiller::OnDestroy() {
  // The tweens end first, so listeners of the event already find them inactive.
  AbortAllTweens();
  OnDestroyAction.Raise(Object());
}

Tween TweenExt::TakeUntilDestroy(const Tween& tween, const Ref<SceneObject>& gameObject) {
  if (gameObject) {
    gameObject->FindOrAdd<TweenKiller>().AddTween(tween);
  } else {
    TweenUtils::Cancel(tween);
  }
  return tween;
}

// The subscription ends with the movement.
void TweenExt::CancelAtSignal(const Tween& tween, const SignalStream& signal) {
  signal.Subscribe(
      tween.GetMovement(), [tween = &*tween.GetMovement()] { Tween(*tween).Kill(); }, [] {},
      [](const std::exception_ptr& error) { Report::Error(error); });
}

void TweenGroup::OnStart() {
  if (setAutomatically) ForceReset();
}

void TweenGroup::ForceReset() {
  graphics = Object().FindAllBelow<Graphic>(Inactive::Include);
  transforms.clear();
  // A lambda can't name itself, so it gets itself as an argument to recurse. The group's own
  // object is collected too.
  const auto collect = [this](auto& self, SceneObject& object) -> void {
    transforms.push_back(object);
    for (const Ptr<SceneObject>& child : object.Children()) self(self, *child);
  };
  collect(collect, Object());
}

bool TweenGroup::Contains(const Component& component) const {
  const SceneObject& object = component.Object();
  // Any component on a collected object counts as a member, not just a graphic.
  return std::ranges::any_of(transforms, [&](const auto& one) { return one.Get() == &object; }) ||
         std::ranges::any_of(graphics, [&](const auto& one) { return one.Get() == &component; });
}

std::vector<Ref<Graphic>> TweenGroup::Eligible() const {
  std::vector<Ref<Graphic>> eligible;
  for (const Ref<Graphic>& graphic : graphics) {
    // Checked at every fade, so switching a graphic off or on takes effect without another
    // ForceReset.
    if (!graphic || !graphic->Object().IsSwitchedOn() || !graphic->IsEnabled()) continue;
    const auto holds = [&](const Ref<TweenGroup>& group) { return group && group->Contains(*graphic); };
    if (std::ranges::none_of(excepts, holds)) eligible.push_back(graphic);
  }
  return eligible;
}

std::vector<Tween> TweenGroup::DOFade(float endValue, float duration) {
  std::vector<Tween> tweens;
  for (const Ref<Graphic>& graphic : Eligible()) {
    // With the group as owner, the fades end when the group is destroyed.
    tweens.push_back(FadeTo(*graphic, endValue, duration).OwnedBy(*this));
  }
  return tweens;
}

void TweenGroup::Fade(float endValue) {
  for (const Ref<Graphic>& graphic : Eligible()) graphic->SetAlpha(endValue);
}

void TweenGroup::SetActive(bool active) { GameObjectExt::TrySetActive(Object(), active); }

Tween TweenTool::ScaleOnOff(SceneObject& trans, bool on, float duration, float onScale) {
  // An earlier tween would go on working against the new scale.
  StopTweens(trans);
  return ScaleTo(trans, on ? onScale : 0, duration);
}

}  // namespace Vestra
