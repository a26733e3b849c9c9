/*
 * Checks pivot changes and scrolling to items against places that can be worked out by hand. List
 * builds a column 500 high in a view 100 high, so 400 of it is hidden. The last test turns the
 * same items into a row that starts at the right.
 */
#include "core/widgets/widget_extensions.h"

#include "platform/loop/world.h"

using namespace platform;
using namespace Vestra;

namespace {

// A view of 200 by 100 on a column of ten items, each 100 by 50.
struct List : World {
  // The members are initialized in this order, and each of them needs the ones above it.
  SceneObject& object = SceneObject::Make("list");
  RectTransform& view = RectTransform::Of(object);
  ScrollView& scroll = object.Add<ScrollView>();
  RectTransform& content = RectTransform::Of(SceneObject::Make("content", &object));

  List() {
    view.SetSize({200, 100});
    // With pivot and anchors at the top left, the anchored y is simply the distance scrolled, from
    // 0 to 400.
    content.SetPivot({0, 1});
    content.SetAnchors({0, 1}, {0, 1});
    content.SetSize({200, 500});
    content.SetAnchoredPosition({});
    scroll.SetContent(content);
    scroll.SetAxes(false, true);
    for (int i = 0; i < 10; ++i) {
      RectTransform& item = RectTransform::Of(SceneObject::Make("item", &content.Object()));
      item.SetAnchors({0, 1}, {0, 1});
      item.SetSize({100, 50});
      // The place is that of the item's middle: item 3 has its middle at -175 and its top at -150.
      item.SetAnchoredPosition({50, -25.0f - 50 * i});
    }
  }
  RectTransform& Item(int index) { return *RectTransform::In(content.Object().Child(index)); }
};

}  // namespace

TEST_CASE_FIXTURE(World, "a pivot changes the place or the picture") {
  RectTransform& rect = RectTransform::Of(SceneObject::Make());
  rect.SetPivot({});
  rect.SetSize({100, 50});
  const Vector3 corner = rect.WorldCorners().bottomLeft;
  // The place moves by the whole size, so the corner stays where it was.
  RectTransformExtensions::SetPivot(rect, {1, 1}, false);
  CHECK(rect.Object().LocalPosition() == Vector3(100, 50));
  CHECK(rect.WorldCorners().bottomLeft == corner);
  // Here the place is kept instead, although the pivot goes back.
  RectTransformExtensions::SetPivot(rect, {0, 0});
  CHECK(rect.Object().LocalPosition() == Vector3(100, 50));
}

TEST_CASE_FIXTURE(List, "lists jump to their items, from wherever they stand") {
  const auto placeAfter = [this](int index) {
    ScrollRectExt::ImmediateScrollTo(scroll, Item(index));
    return content.AnchoredPosition().y;
  };
  CHECK(placeAfter(3) == 150);
  // The same jump again must not add another 150.
  CHECK(placeAfter(3) == 150);
  // Item 9 begins at 450, but the list ends at 400.
  CHECK(placeAfter(9) == 400);
  CHECK(placeAfter(0) == 0);
  // Now the content is shorter than the view, so the jump leaves it at 0.
  content.SetSize({200, 80});
  CHECK(placeAfter(3) == 0);
  scroll.SetContent({});
  ScrollRectExt::ImmediateScrollTo(scroll, Item(1));
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(List, "an item is shown at its normalized position") {
  // Item 8 begins at 400, which makes it the last one that can reach the top of the view.
  for (const int index : {0, 3, 8}) {
    scroll.SetNormalizedPosition(ScrollRectExt::GetNormalizedPosition(scroll, Item(index), 0, Axis::Vertical),
                                 Axis::Vertical);
    CHECK(content.AnchoredPosition().y == doctest::Approx(50 * index));
  }
  // Content and view are both 200 wide, so nothing is hidden and the start value comes back.
  CHECK(ScrollRectExt::GetNormalizedPosition(scroll, Item(3), 0, Axis::Horizontal) == 1);

  // A row of ten, as it is in Arabic: its origin is at the right.
  content.SetPivot({1, 1});
  content.SetSize({1000, 50});
  for (int i = 0; i < 10; ++i) {
    Item(i).SetAnchors({1, 1}, {1, 1});
    Item(i).SetAnchoredPosition({-50.0f - 100 * i, -25});
  }
  // The content spans -1000 to 0 and 800 of it is hidden. Item 9 begins at -1000, which gives 0;
  // item 5 begins at -600, which gives 400 / 800.
  CHECK(ScrollRectExt::GetNormalizedPosition(scroll, Item(9), 0, Axis::Horizontal) == 0);
  CHECK(ScrollRectExt::GetNormalizedPosition(scroll, Item(5), 0, Axis::Horizontal) == doctest::Approx(0.5));
}
