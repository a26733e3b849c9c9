/*
 * Samples the eases, the curve and the smoothing, and checks the form of the movement more than
 * single values: where it ends, that it does not jump, and how far it swings.
 */
#include "platform/motion/tweens/ease.h"

#include <doctest/doctest.h>

#include <algorithm>

#include "platform/motion/smoothing.h"

using namespace platform;

TEST_CASE("every ease leads from 0 to 1 without a jump, and only some swing beyond") {
  for (const Ease ease : ValuesOf<Ease>()) {
    CAPTURE(NameOf(ease));
    float before = 0, most = 0, least = 0;
    for (int i = 0; i <= 1000; ++i) {
      const float way = Eased(ease, static_cast<float>(i) / 1000);
      REQUIRE(way - before < 0.03f);
      REQUIRE(before - way < 0.03f);
      before = way;
      most = std::max(most, way);
      least = std::min(least, way);
    }
    CHECK(before == 1);
    const bool swingsOver = ease == Ease::OutBack || ease == Ease::InOutBack || ease == Ease::OutElastic;
    const bool swingsBack = ease == Ease::InBack || ease == Ease::InOutBack;
    // InOutBack swings only half as far as the other two, hardly more than 0.05, so a higher limit
    // would miss it.
    CHECK((most > 1.05f) == swingsOver);
    CHECK((least < -0.05f) == swingsBack);
  }
  CHECK(Eased(Ease::OutElastic, 0.1f, 2) > Eased(Ease::OutElastic, 0.1f) + 0.3f);
}

TEST_CASE("a curve goes through its keys") {
  // Flat slopes make 0.25 the plain middle of 1 and 3.
  const Curve curve{{{0, 1, 0, 0}, {0.5f, 3, 0, 0}, {1, 2, -2, 0}}};
  const std::pair<float, float> cases[] = {{-1, 1}, {0, 1}, {0.25f, 2}, {0.5f, 3}, {1, 2}, {9, 2}};
  for (const auto& [time, value] : cases) CHECK(curve.At(time) == value);
  CHECK(Curve::Straight().At(0.3f) == doctest::Approx(0.3f));
}

TEST_CASE("smoothing comes near in its time and never goes beyond") {
  // A fine step and a coarse one, as a long frame must not overshoot either.
  for (const float step : {0.01f, 0.3f}) {
    float value = 0, velocity = 0, before = -1;
    for (float time = 0; time < 2; time += step) {
      value = SmoothDamp(value, 10, velocity, 0.5f, step);
      REQUIRE(value <= 10);
      REQUIRE(value >= before);
      before = value;
      if (time > 1) CHECK(value > 9);
    }
  }
  float velocity = 0;
  // At a speed of 5, a tenth of a second allows at most 0.5.
  CHECK(SmoothDamp(0, 100, velocity, 1, 0.1f, 5) < 0.5f);
}
