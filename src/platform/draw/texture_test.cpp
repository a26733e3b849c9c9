#include "platform/draw/texture.h"

#include <doctest/doctest.h>

#include <tuple>

using namespace platform;

// Where a picture stands that ends at once.
static auto PlaceOfNew(int width, int height) {
  Bitmap pixels(width, height);
  const Place place = StoredImage(std::move(pixels)).At(1);
  return std::tuple(place.texture, place.left, place.top);
}

TEST_CASE("the place of a picture that has ended serves again from the next frame on") {
  Pages::Tidy();
  const auto first = PlaceOfNew(300, 333);
  const auto second = PlaceOfNew(500, 333);
  CHECK(second != first);  // the present frame still shows the first
  StoredImage lasting(Bitmap(200, 333));
  const Place kept = lasting.At(1);
  Pages::Tidy();
  CHECK(PlaceOfNew(700, 333) == first);  // both together
  CHECK(PlaceOfNew(90, 333) != first);
  Pages::Tidy();
  CHECK(PlaceOfNew(803, 333) != first);  // they were not that wide
  CHECK(lasting.At(1).left == kept.left);
}
