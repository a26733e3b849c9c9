/*
 * Checks turns, matrices, colour texts, rectangles and steps against known results. Several cases
 * run an operation and then its reverse, such as Euler and EulerAngles or Unspell and Spell, so a
 * sign or an order changed on one side alone shows up. Rounded results are compared with a
 * tolerance, exact ones with ==.
 */
#include "platform/object/math.h"

#include <doctest/doctest.h>

using namespace platform;

TEST_CASE("math: turns") {
  CHECK(Near(Quaternion::Euler({0, 0, 90}) * Vector3::Right, Vector3::Up));
  CHECK(Near(Quaternion::Look(Vector3::Right) * Vector3::Forward, Vector3::Right));
  // Here the view runs along the default up, which sends Look into its fallback.
  CHECK(Near(Quaternion::Look(Vector3::Up) * Vector3::Forward, Vector3::Up));
  CHECK(Near(Quaternion::FromTo(Vector3::Left, Vector3::Right) * Vector3::Left, Vector3::Right));
  // Each x is within 90 degrees of 0 or 360; beyond that EulerAngles would return other angles for
  // the same turn.
  for (const Vector3 angles : {Vector3{10, 20, 30}, {300, 5, 359}, {0, 180, 0}, {45, 270, 90}}) {
    const Vector3 back = Quaternion::Euler(angles).EulerAngles();
    CHECK((back - angles).Length() < 0.01f);
  }
  // The halves of 350 and 30 degrees are 160 apart, so the cosine is negative and Slerp has to
  // flip one side to pass through 0.
  const Quaternion half = Slerp(Quaternion::Euler({0, 0, 350}), Quaternion::Euler({0, 0, 30}), 0.5f);
  CHECK(half.EulerAngles().z == doctest::Approx(10));
  CHECK(DeltaAngle(350, 10) == doctest::Approx(20));
  CHECK(SignedAngle(Vector2::Up, Vector2::Right) == doctest::Approx(-90));
}

TEST_CASE("math: a matrix and its inverse") {
  const Matrix parent = Matrix::Of({5, -3, 2}, Quaternion::Euler({20, 30, 40}), {2, -1, 0.5f});
  const Matrix both = parent * Matrix::Of({1, 2, 3}, Quaternion::Euler({0, 0, 15}), {3, 3, 3});
  const Vector3 point{0.5f, 7, -4};
  CHECK((both.Inverse().Point(both.Point(point)) - point).Length() < 1e-4f);
  // A scale of 0 along x leaves no volume, so the inverse is all zero.
  CHECK(Matrix::Of({}, {}, {0, 1, 1}).Inverse().Point(point) == Vector3::Zero);
}

TEST_CASE("math: colours as texts") {
  const auto spelled = [](Color color) {
    std::string text;
    color.Spell(text);
    return text;
  };
  Color color;
  for (const char* text : {"#1A2B3C", "#1A2B3C4D", "#00000000"}) {
    REQUIRE(color.Unspell(text));
    CHECK(spelled(color) == text);
  }
  CHECK(color.Unspell("#f80"));
  CHECK(spelled(color) == "#FF8800");
  // "nocolor" fails here because no finder of names is set. "#12345G" fails at its last digit, and
  // the check after the loop shows that the earlier digits were not stored.
  for (const char* text : {"", "#", "nocolor", "#12345", "#12345G", "1234567"}) CHECK_FALSE(color.Unspell(text));
  CHECK(spelled(color) == "#FF8800");
  CHECK(spelled(Color::Hsv(1 / 3.0f, 1, 1)) == "#00FF00");
  CHECK(Color::Hex(0x804020) == Color::Bytes(128, 64, 32));
}

TEST_CASE("math: rectangles and steps") {
  const Rect a{0, 0, 4, 4}, b{3, 2, 4, 4};
  CHECK(a.Common(b) == Rect{3, 2, 1, 2});
  CHECK(a.Joined(b) == Rect{0, 0, 7, 6});
  CHECK(a.Common({9, 9, 1, 1}).Size() == Vector2::Zero);
  // x = 4 is the right edge, which no longer belongs to the rectangle.
  CHECK_FALSE(a.Contains({4, 1}));
  CHECK(MoveTowards(Vector2{0, 0}, Vector2{10, 0}, 3) == Vector2{3, 0});
  CHECK(MoveTowards(1.0f, 0.5f, 3) == 0.5f);
  CHECK(Lerp(Vector2{0, 0}, Vector2{2, 4}, 2) == Vector2{2, 4});
  CHECK(Repeat(-1, 360) == 359);
}
