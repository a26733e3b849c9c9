#include "core/widgets/animation_streams.h"

#include "platform/motion/tweens/object_tweens.h"
#include "platform/stream/timing.h"

namespace Vestra {

using namespace platform;

Stream<float> AnimatorExt::CurrentAnimationObservable(Animator& animator, bool instantTransition) {
  const auto isChanging = [animator = &animator](const Nothing&) { return animator->IsInTransition(); };
  SignalStream frames =
      EveryFrame()
          .While([animator = Ref(animator)](const Nothing&) { return !!animator; })
          .Filter([animator = &animator](const Nothing&) { return animator->Object().IsActive(); });
  if (!instantTransition) {
    frames =
        frames.SkipWhile([isChanging](const Nothing& now) { return !isChanging(now); }).SkipWhile(isChanging);
  }
  return frames.Map([animator = &animator](const Nothing&) { return animator->NormalizedTime(); })
      .While([](float time) { return time <= 1; });
}

namespace {

// Stops a movement when nobody waits for it any more.
class Movement final : public Tie {
 public:
  Movement(const Tween& tween, Counted& owner) : tween_(tween) { TieTo(owner); }

 private:
  void OnCut() override { tween_.Kill(); }
  Tween tween_;
};

// Equally fast on all parts of the way.
Tween MoveAlong(SceneObject& object, std::vector<Vector3> path, float duration) {
  path.insert(path.begin(), object.Position());
  float length = 0;
  for (std::size_t i = 1; i < path.size(); ++i) length += Distance(path[i - 1], path[i]);
  return Animate(object, 0.0f, length, duration, [object = &object, path = std::move(path)](float way) {
    std::size_t next = 1;
    while (next + 1 < path.size() && way > Distance(path[next - 1], path[next])) {
      way -= Distance(path[next - 1], path[next]);
      ++next;
    }
    const float part = Distance(path[next - 1], path[next]);
    object->SetPosition(part > 0 ? Lerp(path[next - 1], path[next], way / part) : path[next]);
  });
}

}  // namespace

SignalStream TransformExt::ObservePath(SceneObject& target, std::vector<Vector3> path, float duration,
                                       PathType pathType) {
  return SignalStream::Make(
      [target = Ref(target), path = std::move(path), duration, pathType](Receiver<Nothing>& to) {
        if (!target || path.empty()) return to.Complete();
        const Tween tween = pathType == PathType::Linear ? MoveAlong(*target, path, duration)
                                                         : MoveThrough(*target, path, duration);
        New<Movement>(tween, to);
        tween.OnCompleted(to, [to = &to] {
          to->Next({});
          to->Complete();
        });
      });
}

}  // namespace Vestra
