/*
 * Moves an observable amount to its end in timed steps, waits for a flag to take a value, and
 * shortens amounts for display.
 */
#include "scene/helpers/counting.h"

#include <cmath>

#include "platform/object/places.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr float shortestStep = 0.1f;

Task<> CountTo(ObscuredIntReactiveProperty target, int end, float duration) {
  const int way = end - target.Get();
  if (way == 0) co_return;
  // From 0 to 5 in 2 seconds: pause 0.4, step 2, two steps, and the last 1 is made up by the final
  // Set.
  const float pause = std::max(duration / static_cast<float>(way), shortestStep);
  const int step = static_cast<int>(std::ceil(pause * static_cast<float>(way)));
  // Going down by less than 10, the step rounds up to 0; one pause and the final Set then do it,
  // with no division by zero.
  const int steps = step == 0 ? 1 : way / step;
  for (int i = 0; i < steps; ++i) {
    co_await Seconds(pause);
    const int next = target.Get() + step;
    target.Set(way > 0 ? std::min(next, end) : std::max(next, end));
  }
  target.Set(end);
}

// Takes the stream by value, so the waiting task holds no reference to the caller's property.
Task<> NextEqual(Stream<bool> values, bool wanted) {
  co_await NextOf(values.Filter([wanted](bool value) { return value == wanted; }));
}

}  // namespace

void AppCommonUtils::Anim(const ObscuredIntReactiveProperty& target, int end, float duration,
                          Counted& owner) {
  CountTo(target.Share(), end, duration).OwnedBy(owner);
}

Task<> AppCommonUtils::WaitUntil(const Property<bool>& target, bool to) {
  return NextEqual(target.Values(), to);
}

std::string AppCommonUtils::ToCostString(int n) {
  struct Unit {
    float size;
    char letter;
  };
  for (const Unit unit : {Unit{1e9f, 'b'}, Unit{1e6f, 'm'}, Unit{1e3f, 'k'}}) {
    const float amount = static_cast<float>(n) / unit.size;
    if (amount >= 1) return Fill("{0:0.#}{1}", std::floor(amount * 10) / 10, unit.letter);
  }
  return Fill("{0:n0}", n);
}

}  // namespace Vestra
