/*
 * Checks when tweens end and which graphics a group fades, in a world whose frames the tests run
 * by hand. The first test counts completions to tell a killed tween from a completed one; the
 * second compares the alphas of a plain, a disabled and a hidden image.
 */
#include "core/widgets/tweens.h"

#include "platform/loop/world.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/ui/graphics/image.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "tweens end with an object or at a signal, without completing") {
  SceneObject& moved = SceneObject::Make();
  SceneObject& holder = SceneObject::Make();
  int completed = 0, destroyed = 0;
  const auto move = [&] { return MoveXTo(moved, 10, 1).OnCompleted(moved, [&] { ++completed; }); };

  const Tween first = TweenExt::TakeUntilDestroy(move(), holder);
  const Tween second = TweenExt::TakeUntilDestroy(move(), holder);
  // Adds one only if the event names the holder and the first tween has ended by then, which fixes
  // the order inside OnDestroy.
  holder.Find<TweenKiller>()->OnDestroyAction.Add(
      moved, [&](SceneObject& object) { destroyed += &object == &holder && !first.IsActive(); });
  Run(0.1f);
  CHECK(first.IsActive());
  holder.Destroy();
  Frame();
  CHECK_FALSE(first.IsActive());
  CHECK_FALSE(second.IsActive());
  CHECK(destroyed == 1);
  CHECK_FALSE(TweenExt::TakeUntilDestroy(move(), Ref<SceneObject>()).IsActive());

  Subject<int> signal;
  const Tween third = TweenExt::TakeUntil(move(), signal.Values());
  Run(0.1f);
  CHECK(third.IsActive());
  signal.Send(1);
  // A second value must do no harm once the first has killed the tween.
  signal.Send(2);
  CHECK_FALSE(third.IsActive());
  CHECK(completed == 0);
  // The counterpart to the kills above: with complete set, the callback does run.
  TweenUtils::Cancel(move(), true);
  CHECK(completed == 1);
}

TEST_CASE_FIXTURE(World, "a group fades what belongs to it") {
  SceneObject& panel = SceneObject::Make("panel");
  TweenGroup& group = panel.Add<TweenGroup>();
  const auto add = [&](SceneObject& parent) -> Image& {
    return SceneObject::Make("i", &parent).Add<Image>();
  };
  Image &plain = add(panel), &disabled = add(panel), &hidden = add(panel);
  // Nothing has been collected yet, as setAutomatically is off by default.
  CHECK(group.DOFade(0, 1).empty());
  disabled.SetEnabled(false);
  hidden.Object().SetActive(false);
  group.ForceReset();
  const std::vector<Tween> fades = group.DOFade(0, 0.2f);
  // All three images are members, but just the plain one is eligible.
  CHECK(fades.size() == 1);
  Run(0.3f);
  CHECK(plain.GetColor().a == 0);
  group.Fade(0.5f);
  CHECK(plain.GetColor().a == 0.5f);
  CHECK(disabled.GetColor().a == 1);
  CHECK(hidden.GetColor().a == 1);

  const Tween last = group.DOFade(1, 1)[0];
  group.DestroyNow();
  Frame();
  CHECK_FALSE(last.IsActive());
}
