#pragma once

#include <vector>

#include "platform/motion/tweens/tween.h"
#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/stream.h"

namespace platform {
class Graphic;
}

namespace Vestra {

namespace TweenUtils {
inline bool MayBeCancelled(const platform::Tween& tween) { return tween.IsActive(); }
inline void Cancel(const platform::Tween& tween, bool complete = false) { tween.Kill(complete); }
}  // namespace TweenUtils

// Knows the tweens that end with its object.
class TweenKiller final : public platform::Component {
 public:
  static void Describe(platform::Description<TweenKiller>);

  void AddTween(const platform::Tween& tween);
  void AbortAllTweens();
  static void AbortTween(const platform::Ref<platform::Component>& component);  // all that move it

  platform::Event<platform::SceneObject&> OnDestroyAction;

 private:
  void OnDestroy() override;

  std::vector<platform::Tween> tweens;
};

namespace TweenExt {
// Without an object it is cancelled at once.
platform::Tween TakeUntilDestroy(const platform::Tween& tween,
                                 const platform::Ref<platform::SceneObject>& gameObject);

void CancelAtSignal(const platform::Tween& tween, const platform::SignalStream& signal);
// Cancelled at the first value of the stream.
template <class T>
platform::Tween TakeUntil(const platform::Tween& tween, const platform::Stream<T>& untilObservable) {
  if (TweenUtils::MayBeCancelled(tween)) CancelAtSignal(tween, untilObservable.First().Signal());
  return tween;
}
}  // namespace TweenExt

// Fades everything that is drawn below its object, but for the members of other groups.
class TweenGroup final : public platform::Component {
 public:
  static void Describe(platform::Description<TweenGroup>);

  void ForceReset();  // collects its members as they are now
  std::vector<platform::Tween> DOFade(float endValue, float duration);
  void Fade(float endValue);
  void SetActive(bool active);
  bool Contains(const platform::Component& component) const;

 private:
  void OnStart() override;
  std::vector<platform::Ref<platform::Graphic>> Eligible() const;

  std::vector<platform::Ref<platform::Graphic>> graphics;
  std::vector<platform::Ref<platform::SceneObject>> transforms;
  std::vector<platform::Ref<TweenGroup>> excepts;
  bool setAutomatically = false;
};

namespace TweenTool {
platform::Tween ScaleOnOff(platform::SceneObject& trans, bool on, float duration = 0.3f, float onScale = 1);
}

}  // namespace Vestra
