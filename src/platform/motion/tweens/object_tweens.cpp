/*
 * Builds the tweens of an object's place, scale and angle from a few common forms. To leads to a
 * value, By adds a way on top of other moves, and Swing visits a list of offsets around the start,
 * which shaking and punching fill in their own manner. A Trait tells these forms which vector to
 * read and write. All of them go through OfObject, which ties the tween to its object. The
 * functions inside keep a bare pointer to the object, so they count on the tween ending with it.
 */
#include "platform/motion/tweens/object_tweens.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "platform/object/random.h"

namespace platform {

namespace {

using Get = Vector3 (*)(const SceneObject&);
using Set = void (*)(SceneObject&, const Vector3&);

// A vector of an object.
struct Trait {
  // Plain functions without state, so a Trait can be constant and is cheap to copy into a tween.
  Get get;
  Set set;
};

constexpr Trait kPlace{[](const SceneObject& o) { return o.Position(); },
                       [](SceneObject& o, const Vector3& v) { o.SetPosition(v); }};
constexpr Trait kLocalPlace{[](const SceneObject& o) { return o.LocalPosition(); },
                            [](SceneObject& o, const Vector3& v) { o.SetLocalPosition(v); }};
constexpr Trait kScale{[](const SceneObject& o) { return o.LocalScale(); },
                       [](SceneObject& o, const Vector3& v) { o.SetLocalScale(v); }};

// The start may be a value or a function that reads it.
template <class From, class Value, class Write>
Tween OfObject(SceneObject& object, From from, Value to, float seconds, Write write) {
  return Animate(object, std::move(from), to, seconds, std::move(write)).For(object);
}

Tween To(SceneObject& object, Trait trait, const Vector3& to, float seconds) {
  return OfObject(
      object, [o = &object, trait] { return trait.get(*o); }, to, seconds,
      [o = &object, trait](const Vector3& value) { trait.set(*o, value); });
}

// Only this axis: what happens on the others meanwhile stays.
Tween To(SceneObject& object, Trait trait, float Vector3::* axis, float to, float seconds) {
  return OfObject(
      object, [o = &object, trait, axis] { return trait.get(*o).*axis; }, to, seconds,
      [o = &object, trait, axis](float value) {
        // Read anew at every step, so that an x tween and a y tween can run on one object
        // together.
        Vector3 all = trait.get(*o);
        all.*axis = value;
        trait.set(*o, all);
      });
}

Tween By(SceneObject& object, Trait trait, const Vector3& way, float seconds) {
  return OfObject(object, Vector3(), way, seconds,
                  [o = &object, trait, gone = Vector3()](const Vector3& now) mutable {
                    // Adds only what is new since the last step: if 2 were gone and now it is 5,
                    // the object moves by 3. On a way back the difference is negative and takes
                    // the move away again.
                    trait.set(*o, trait.get(*o) + now - gone);
                    gone = now;
                  });
}

// From the start to each offset in turn, in equal times. The last one is zero.
Tween Swing(SceneObject& object, Trait trait, std::vector<Vector3> offsets, float seconds) {
  const auto show = [o = &object, trait, offsets = std::move(offsets),
                     start = std::optional<Vector3>()](float share) mutable {
    // Read in the first step and not when the tween is made, as a delay may lie between. Later
    // steps set start plus offset, which overrides other moves of the same trait.
    if (!start) start = trait.get(*o);
    const float passed = share * static_cast<float>(offsets.size());
    // With five offsets, a share of 0.5 gives 2.5: leg 2, half of its time gone. At a share of 1
    // the limit keeps to the last leg, which is then complete.
    const std::size_t leg = std::min(static_cast<std::size_t>(passed), offsets.size() - 1);
    const Vector3 from = leg == 0 ? Vector3() : offsets[leg - 1];
    const float way = Eased(Ease::OutQuad, passed - static_cast<float>(leg));
    trait.set(*o, *start + LerpFree(from, offsets[leg], way));
  };
  // Linear over the whole, as each leg has its own easing; another one here would make the legs
  // unequal in time.
  return OfObject(object, 0.0f, 1.0f, seconds, show).Eased(Ease::Linear);
}

std::size_t SwingCount(int vibrato, float seconds) {
  // At least two, since Rest divides by the count less one. Ten swings a second for half a second
  // make five.
  return static_cast<std::size_t>(std::max(2.0f, std::round(static_cast<float>(vibrato) * seconds)));
}

// How much of the strength is left at a swing: all at the first, nothing at the last.
float Rest(std::size_t swing, std::size_t count) {
  // For five swings: 1, 0.75, 0.5, 0.25 and 0. The zero is what brings the object back to its
  // start.
  return 1 - static_cast<float>(swing) / static_cast<float>(count - 1);
}

Tween ShakeTrait(SceneObject& object, Trait trait, const Vector3& strength, float seconds, Shaking shaking) {
  std::vector<Vector3> offsets(SwingCount(shaking.vibrato, seconds));
  float angle = RandomFloat(-shaking.randomness, shaking.randomness) / 2;
  for (std::size_t i = 0; i < offsets.size(); ++i) {
    const float x = std::cos(angle * kPi / 180), y = std::sin(angle * kPi / 180);
    // The strength works on each axis alone, so an axis with 0 stays still. Depth follows the same
    // cosine as x.
    offsets[i] = strength * Vector3(x, y, x) * Rest(i, offsets.size());
    // Half a turn leads to the other side, and the random part keeps the swings from lying on one
    // line.
    angle += 180 + RandomFloat(-shaking.randomness, shaking.randomness) / 2;
  }
  return Swing(object, trait, std::move(offsets), seconds);
}

// A curve through all places that leaves each in the direction from the one before to the one after.
Vector3 OnCurve(const std::vector<Vector3>& places, float share) {
  const std::size_t last = places.size() - 1;
  std::vector<float> ends(places.size(), 0.0f);
  for (std::size_t i = 1; i <= last; ++i) ends[i] = ends[i - 1] + Distance(places[i - 1], places[i]);
  const float passed = share * ends[last];
  std::size_t i = 1;
  while (i < last && ends[i] <= passed) ++i;
  const float length = ends[i] - ends[i - 1];
  // Two equal places in a row make a leg without length; it counts as done instead of dividing by
  // zero.
  const float t = length > 0 ? (passed - ends[i - 1]) / length : 1;
  // The leg runs from b to c, while a and d only bend it. At the ends, where a neighbour is
  // lacking, the end place stands in for it.
  const Vector3 &a = places[i > 1 ? i - 2 : 0], &b = places[i - 1], &c = places[i],
                &d = places[std::min(i + 1, last)];
  return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) +
          (b * 3 - a - c * 3 + d) * (t * t * t)) *
         0.5f;
}

}  // namespace

Tween MoveTo(SceneObject& object, const Vector3& place, float seconds) {
  return To(object, kPlace, place, seconds);
}
Tween MoveXTo(SceneObject& object, float x, float seconds) {
  return To(object, kPlace, &Vector3::x, x, seconds);
}
Tween MoveYTo(SceneObject& object, float y, float seconds) {
  return To(object, kPlace, &Vector3::y, y, seconds);
}
Tween MoveLocalTo(SceneObject& object, const Vector3& place, float seconds) {
  return To(object, kLocalPlace, place, seconds);
}
Tween MoveLocalXTo(SceneObject& object, float x, float seconds) {
  return To(object, kLocalPlace, &Vector3::x, x, seconds);
}
Tween MoveLocalYTo(SceneObject& object, float y, float seconds) {
  return To(object, kLocalPlace, &Vector3::y, y, seconds);
}
Tween MoveBy(SceneObject& object, const Vector3& way, float seconds) {
  return By(object, kPlace, way, seconds);
}
Tween MoveLocalBy(SceneObject& object, const Vector3& way, float seconds) {
  return By(object, kLocalPlace, way, seconds);
}

Tween MoveThrough(SceneObject& object, std::vector<Vector3> places, float seconds) {
  const auto show = [o = &object, places = std::move(places), hasStart = false](float share) mutable {
    // Only the first step puts the present place in front. Doing it again would make the path grow
    // while the object moves along it.
    if (!std::exchange(hasStart, true)) places.insert(places.begin(), o->Position());
    // The end is set directly, so that rounding on the curve cannot leave the object beside it.
    o->SetPosition(share == 1 ? places.back() : OnCurve(places, share));
  };
  return OfObject(object, 0.0f, 1.0f, seconds, show);
}

Tween ScaleTo(SceneObject& object, float scale, float seconds) {
  return ScaleTo(object, Vector3(scale, scale, scale), seconds);
}
Tween ScaleTo(SceneObject& object, const Vector3& scale, float seconds) {
  return To(object, kScale, scale, seconds);
}
Tween ScaleXTo(SceneObject& object, float x, float seconds) {
  return To(object, kScale, &Vector3::x, x, seconds);
}
Tween ScaleYTo(SceneObject& object, float y, float seconds) {
  return To(object, kScale, &Vector3::y, y, seconds);
}

// The angle moves as a plain number and does not look for the shorter way round: from 350 to 10 it
// passes 180.
Tween TurnTo(SceneObject& object, float angle, float seconds) {
  return OfObject(
      object, [o = &object] { return o->LocalAngle(); }, angle, seconds,
      [o = &object](float value) { o->SetLocalAngle(value); });
}

// In local space, so a parent can move on meanwhile and carry the shaking object along.
Tween Shake(SceneObject& object, const Vector3& strength, float seconds, Shaking shaking) {
  return ShakeTrait(object, kLocalPlace, strength, seconds, shaking);
}
Tween ShakeScale(SceneObject& object, const Vector3& strength, float seconds, Shaking shaking) {
  return ShakeTrait(object, kScale, strength, seconds, shaking);
}

Tween PunchScale(SceneObject& object, const Vector3& blow, float seconds, int vibrato, float elasticity) {
  std::vector<Vector3> offsets(SwingCount(vibrato, seconds));
  for (std::size_t i = 0; i < offsets.size(); ++i) {
    // Even swings grow, odd ones shrink. A blow of 1 with elasticity 1 and five swings gives 1,
    // -0.75, 0.5, -0.25 and 0.
    offsets[i] = blow * Rest(i, offsets.size()) * (i % 2 == 0 ? 1 : -elasticity);
  }
  return Swing(object, kScale, std::move(offsets), seconds);
}

}  // namespace platform
