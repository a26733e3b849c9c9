#include "core/widgets/animation_streams.h"

#include "platform/loop/world.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "an animation is followed to its end, at once or after the next change") {
  Animator& animator = SceneObject::Make().Add<Animator>();
  Problems problems;
  animator.SetController(AnimationController::Read(R"({
    "entry": "Closed",
    "states": {"Closed": {"moves": ["scale 0.5"]}, "Open": {"moves": ["scale > 1 in 1 Linear"]}}
  })",
                                                   "window", problems));
  CHECK(problems.empty());
  Frame();

  std::vector<float> now, next;
  int ended = 0;
  const auto follow = [&](std::vector<float>& times, bool instantTransition) {
    AnimatorExt::CurrentAnimationObservable(animator, instantTransition)
        .Subscribe(animator, [&times](float time) { times.push_back(time); }, [&ended] { ++ended; });
  };
  animator.Play("Open");
  Run(0.5f);
  follow(now, true);
  follow(next, false);
  Run(0.7f);
  CHECK(ended == 1);
  REQUIRE_FALSE(now.empty());
  CHECK(now.front() == doctest::Approx(0.5f).epsilon(0.1));
  CHECK(now.back() <= 1);
  CHECK(next.empty());

  animator.SetTrigger("Open");
  Run(0.5f);
  CHECK(next.size() > 20);
  animator.Object().DestroyNow();
  Frame();
  CHECK(TakeErrors().empty());
}

TEST_CASE_FIXTURE(World, "a path is followed until somebody stops listening") {
  SceneObject& target = SceneObject::Make();
  int arrived = 0;
  const std::vector<Vector3> path = {{10, 0}, {10, 10}};
  const SignalStream way = TransformExt::ObservePath(target, path, 1);
  CHECK(target.Position() == Vector3::Zero);
  way.Subscribe(target, [&] { ++arrived; });
  Run(1.1f);
  CHECK(arrived == 1);
  CHECK(target.Position() == Vector3(10, 10));

  target.SetPosition({});
  const Ptr<Tie> subscription = way.Subscribe(target, [&] { ++arrived; });
  Run(0.2f);
  subscription->Cut();
  const Vector3 place = target.Position();
  CHECK(place.y == 0);
  CHECK(place.x > 0);
  Run(1);
  CHECK(target.Position() == place);
  CHECK(arrived == 1);
}
