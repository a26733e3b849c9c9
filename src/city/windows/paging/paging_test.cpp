/*
 * Builds a view, a strip and its buttons in a small world and checks the spacing, the number of
 * pages and the places reached. Fill calls CalcLayouts itself, so the places exist without waiting
 * for a late update.
 */
#include "city/windows/paging/group_menu.h"
#include "city/windows/paging/page_turner.h"
#include "platform/loop/world.h"
#include "platform/ui/layout/layout.h"
#include "platform/ui/layout/rect_transform.h"

using namespace platform;
using namespace Ostrel;

namespace {

// A row of buttons of 100 in a view of 250.
struct Menu : World {
  // Members are created in this order: the strip needs the view as its parent.
  RectTransform& view = RectTransform::Of(SceneObject::Make("view"));
  SceneObject& strip = SceneObject::Make("strip", &view.Object());
  HorizontalGroup& row = strip.Add<HorizontalGroup>();
  PageTurner& turner = strip.Add<PageTurner>();
  GroupMenuContainer& menu = strip.Add<GroupMenuContainer>();

  void Fill(int buttons) {
    view.SetSize({250, 100});
    for (int i = 0; i < buttons; ++i)
      RectTransform::Of(SceneObject::Make("button", &strip)).SetSize({100, 100});
    menu.CalcLayouts();
  }
  float Place() const { return strip.LocalPosition().x; }
};

}  // namespace

TEST_CASE_FIXTURE(Menu, "a menu spreads what fits, and turns up to its last button") {
  turner.MoveToPage(1, {}, true);  // it waits for the layout
  Fill(4);
  // Two buttons fit into 250, so each gets 125: 100 for itself and 25 as the gap. That leaves 4 -
  // 2 + 1 = 3 pages.
  CHECK(row.Spacing() == 25);
  CHECK(turner.PagesCount() == 3);
  CHECK(Place() == -125);

  CHECK(turner.ToRight());
  CHECK_FALSE(turner.ToRight());
  // A turn settles over several frames, so its place can be checked only after these.
  Run(2);
  CHECK(Place() == -250);

  turner.side = Side2Move::left;
  CHECK_FALSE(turner.ToLeft());
}

// A third of the view has no exact value.
TEST_CASE_FIXTURE(Menu, "a menu ends where its last button meets the edge") {
  Fill(5);
  view.SetSize({340, 100});
  menu.CalcLayouts();
  // Three of five fit, so index 2 is the last page.
  turner.MoveToPage(2, {}, true);
  CHECK(Place() == doctest::Approx(-2 * 340 / 3.0));
}

TEST_CASE_FIXTURE(Menu, "a menu that begins at the right turns to its left") {
  RectTransform& rect = RectTransform::Of(strip);
  rect.SetAnchors({1, 0}, {1, 1});
  rect.SetPivot({1, 0.5f});
  Fill(4);
  const float start = Place();
  turner.MoveToPage(1, {}, true);
  // The pivot at the right edge reverses the sign of a step.
  CHECK(Place() == start + 125);
}

TEST_CASE_FIXTURE(Menu, "a menu that fits into its view stays where it is") {
  Fill(1);
  // One button with room for two gives 0 steps, and the start is the only place left.
  turner.MoveToPage(5, {}, true);
  CHECK(turner.CurrentPage() == 0);
  CHECK(Place() == 0);
  CHECK_FALSE(turner.ToLeft());
  CHECK_FALSE(turner.ToRight());
}
