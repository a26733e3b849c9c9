/*
 * Builds small scenes under one canvas and checks their layout, touches and drawing in exact
 * numbers. The fixture makes a canvas before a test and destroys it after; what EventSystem and
 * DoubleClick remember is not part of that canvas, so the one is cleared and the other waited out.
 * Sizes and local positions are canvas units, while world positions and the places of taps are
 * pixels, one for two units. Time moves only with Run, so taps in a row fall into one double
 * click.
 */
#include <cmath>

#include "platform/data/json.h"
#include "platform/draw/draw_list.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/curtain.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/world.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/effects.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/double_click.h"
#include "platform/ui/layout/layout.h"
#include "platform/ui/ui_view.h"

using namespace platform;

namespace {

// A canvas of 1080 x 1920 units on a screen of half that size.
struct Screen : World {
  Screen() {
    Run(0.6f);  // until no click can belong to one of another test
    Canvas::SetScreen({540, 960});
    root = SceneObject::Make("Canvas");
    root->Add<RectTransform>();
    canvas = root->Add<Canvas>();
  }
  ~Screen() {
    EventSystem::Select({});
    if (root) root->DestroyNow();
  }

  // The position counts from the parent's middle, in units, as long as the anchors are those of a
  // new rectangle: {0, 100} on the canvas is pixel (270, 530). What is made later lies in front of
  // its earlier siblings, and the tap tests rely on that.
  SceneObject& Make(std::string name, SceneObject& parent, Vector2 size = {100, 100}, Vector2 position = {}) {
    SceneObject& object = SceneObject::Make(std::move(name), &parent);
    auto& rect = object.Add<RectTransform>();
    rect.SetSizeDelta(size);
    rect.SetAnchoredPosition(position);
    return object;
  }
  static RectTransform& RectOf(SceneObject& object) { return *RectTransform::In(object); }
  // A place of the canvas, counted from its middle, in pixels.
  static Vector2 At(float x, float y) { return {270 + x / 2, 480 + y / 2}; }
  static void Tap(Vector2 place) {
    EventSystem::Press(0, place);
    EventSystem::Release(0, place);
  }

  Ref<SceneObject> root;
  Ref<Canvas> canvas;
};

}  // namespace

TEST_CASE_FIXTURE(Screen, "a rectangle follows its anchors, and all its measures are views of one state") {
  CHECK(RectOf(*root).Size() == Vector2(1080, 1920));
  SceneObject& panel = Make("Panel", *root, {400, 200}, {0, 100});
  CHECK(panel.Position() == Vector3(270, 530));

  SceneObject& child = Make("Child", panel);
  RectTransform& rect = RectOf(child);
  // The anchors span the panel's full width and its lower half, 400 x 100. The offsets take 10 and
  // 30 off the width and 20 and 40 off the height, which leaves 360 x 40.
  rect.SetAnchors({0, 0}, {1, 0.5f});
  rect.SetOffsets({10, 20}, {-30, -40});
  CHECK(rect.Size() == Vector2(360, 40));
  CHECK(rect.OffsetMin() == Vector2(10, 20));
  CHECK(rect.OffsetMax() == Vector2(-30, -40));
  RectOf(panel).SetSizeDelta({500, 400});
  CHECK(rect.Size() == Vector2(460, 140));
  CHECK(rect.OffsetMin() == Vector2(10, 20));

  const Vector3 place = child.LocalPosition();
  rect.SetPivot({0, 0});  // the place stays, the picture shifts
  CHECK(child.LocalPosition() == place);
  child.SetLocalPosition({0, 0});
  rect.SetAnchors({0, 0}, {0, 0});
  rect.SetSizeDelta({20, 10});
  // Both anchors are in the panel's lower left corner, which is (-250, -200) from its middle, so
  // the anchored position is zero. In pixels that corner is (270 - 125, 530 - 100).
  child.SetLocalPosition({-250, -200});
  CHECK(rect.AnchoredPosition() == Vector2(0, 0));
  const auto corners = rect.WorldCorners();
  CHECK(corners.bottomLeft == Vector3(270 - 125, 530 - 100));
  CHECK(corners.topRight == Vector3(145 + 10, 430 + 5));

  // The pixel place is kept and the anchored position is found anew from the canvas corner: 145
  // and 430 pixels are 290 and 860 units.
  child.SetParent(root.Get(), Keep::World);
  CHECK(Near(child.Position(), {145, 430}));
  CHECK(rect.AnchoredPosition() == Vector2(290, 860));
}

TEST_CASE_FIXTURE(Screen, "a screen that fades away is deaf, and still covers what lies behind it") {
  const auto button = [&](SceneObject& parent) -> Button& {
    SceneObject& made = Make("Button", parent);
    made.Add<Image>();
    return made.Add<Button>();
  };
  int taps = 0, tapsBehind = 0;
  button(*root).OnClick.Add(root, [&] { ++tapsBehind; });
  UIView& view = Make("View", *root).Add<UIView>();
  button(view.Object()).OnClick.Add(root, [&] {
    ++taps;
    view.Hide();
  });
  // The view was made after the button behind it, so it takes the taps. The first one starts a
  // hide of a quarter of a second; the second falls into that hide and reaches neither button.
  view.Show(true);
  Tap(At(0, 0));
  Tap(At(0, 0));
  CHECK(taps == 1);
  CHECK(tapsBehind == 0);
  Run(0.6f);
  Tap(At(0, 0));
  CHECK(tapsBehind == 1);
}

TEST_CASE_FIXTURE(Screen, "the second half of a double click is not heard by what has only just come up") {
  int bought = 0, counted = 0;
  SceneObject& offer = Make("Offer", *root);
  offer.Add<Image>();
  offer.Add<Button>().OnClick.Add(root, [&] { ++bought; });
  offer.SetActive(false);
  SceneObject& opener = Make("Opener", *root);
  opener.Add<Image>();
  opener.Add<Button>().OnClick.Add(root, [&] {
    opener.SetActive(false);
    offer.SetActive(true);
  });
  SceneObject& counter = Make("Counter", *root, {100, 100}, {300, 0});
  counter.Add<Image>();
  counter.Add<Button>().OnClick.Add(root, [&] { ++counted; });

  CHECK_FALSE(DoubleClick::IsMeantForAnother(At(0, 0)));
  Tap(At(0, 0));
  // The rounds ask at 0, 0.15, 0.3 and 0.45 seconds after the opener's click. Taps that go unheard
  // do not start the time again, so at 0.6 seconds it is over and the offer hears the next one.
  for (int i = 0; i < 4; ++i) {  // also whoever goes on clicking is heard at last
    CHECK(DoubleClick::IsMeantForAnother(At(0, 0)));
    Tap(At(0, 0));
    Run(0.15f);
  }
  CHECK(bought == 0);
  Tap(At(0, 0));
  Tap(At(0, 0));
  CHECK(bought == 2);
  Tap(At(300, 0));  // elsewhere it is a click of its own
  CHECK(counted == 1);

  // What lies behind all controls, as a map does, asks for itself.
  counter.SetActive(false);
  CHECK(DoubleClick::IsMeantForAnother(At(300, 0)));
  CHECK_FALSE(DoubleClick::IsMeantForAnother(At(-300, 0)));
  Run(0.6f);
  CHECK_FALSE(DoubleClick::IsMeantForAnother(At(300, 0)));
  // No control takes this tap. Asked again, the place is as the tap found it; once the counter is
  // back, there is something the tap had not met, and the answer turns.
  Tap(At(300, 0));
  CHECK_FALSE(DoubleClick::IsMeantForAnother(At(300, 0)));
  counter.SetActive(true);
  CHECK(DoubleClick::IsMeantForAnother(At(300, 0)));
}

TEST_CASE_FIXTURE(Screen, "what counts once is done once by a double click") {
  int steps = 0, paid = 0;
  SceneObject& stepper = Make("Stepper", *root);
  stepper.Add<Image>();
  stepper.Add<Button>().OnClick.Add(root, [&] { ++steps; });
  SceneObject& shop = Make("Shop", *root, {100, 100}, {300, 0});
  shop.Add<Image>();
  shop.Add<Button>().OnClick.Add(root, [&] {
    ++paid;
    // Further taps here are dropped until a click elsewhere has come between or the time of a
    // double click has passed; the checks below try both ways.
    DoubleClick::CountsOnce();
  });
  for (int i = 0; i < 3; ++i) Tap(At(0, 0));
  CHECK(steps == 3);
  for (int i = 0; i < 3; ++i) Tap(At(300, 0));
  CHECK(paid == 1);
  Tap(At(0, 0));
  CHECK(steps == 4);
  Tap(At(300, 0));
  CHECK(paid == 2);
  Run(0.6f);
  Tap(At(300, 0));
  CHECK(paid == 3);
}

TEST_CASE_FIXTURE(Screen, "groups place what changes, and only that") {
  SceneObject& column = Make("Column", *root, {300, 500});
  auto& group = column.Add<VerticalGroup>();
  group.SetSpacing(10);
  group.SetPadding({5, 5, 20, 0});
  group.SetStretchWidth(true);
  SceneObject& first = Make("First", column, {50, 100});
  SceneObject& second = Make("Second", column, {50, 60});
  RebuildLayout();
  CHECK(RectOf(first).Size() == Vector2(290, 100));
  // The column's top is at 250. Padding 20, the first child's 100, spacing 10 and half of this
  // child's 60 come off, which gives 90.
  CHECK(second.LocalPosition() == Vector3(0, 250 - 20 - 100 - 10 - 30));

  first.SetActive(false);
  RebuildLayout();
  CHECK(second.LocalPosition().y == 250 - 20 - 30);
  second.Add<LayoutElement>().SetPreferred({-1, 90});
  first.SetActive(true);
  second.MoveFirst();
  RebuildLayout();
  CHECK(RectOf(second).Height() == 90);
  CHECK(first.LocalPosition().y == 250 - 20 - 90 - 10 - 50);

  group.SetEnabled(false);
  first.SetLocalPosition({1, 2});
  RectOf(second).SetSizeDelta({10, 10});
  RebuildLayout();
  CHECK(first.LocalPosition() == Vector3(1, 2));
}

TEST_CASE_FIXTURE(Screen, "a column grows with the text in it") {
  SceneObject& column = Make("Column", *root, {300, 10});
  column.Add<VerticalGroup>().SetStretchWidth(true);
  column.Add<SizeFitter>().SetFit(Fit::Off, Fit::Preferred);
  Text& text = Make("Text", column).Add<Text>();
  text.SetText("One line");
  RebuildLayout();
  const float line = RectOf(column).Height();
  CHECK(line > 30);
  text.SetText("So many words that they need more than one line of this narrow column");
  RebuildLayout();
  CHECK(RectOf(column).Height() > 2 * line);
  CHECK(RectOf(text.Object()).Width() == 300);
}

TEST_CASE_FIXTURE(Screen, "grids and aspects") {
  SceneObject& grid = Make("Grid", *root, {330, 300});
  auto& group = grid.Add<GridGroup>();
  group.SetSpacing({10, 10});
  for (int i = 0; i < 4; ++i) Make("Cell", grid);
  RebuildLayout();
  // Three cells of 100 and two gaps of 10 fit into 330, so the fourth begins the second row at x =
  // -115. With two columns it is the second of that row, at x = -5.
  CHECK(grid.Child(3).LocalPosition() == Vector3(-165 + 50, 150 - 160));
  group.SetConstraint(GridConstraint::Columns);
  group.SetConstraintCount(2);
  RebuildLayout();
  CHECK(grid.Child(3).LocalPosition() == Vector3(-165 + 160, 150 - 160));

  SceneObject& icon = Make("Icon", grid.Child(0));
  icon.Add<AspectFitter>().SetRatio(2);
  CHECK(RectOf(icon).Size() == Vector2(100, 50));
}

TEST_CASE_FIXTURE(Screen, "a tap clicks what lies in front, unless groups and masks forbid it") {
  int clicks = 0, behindClicks = 0;
  SceneObject& behind = Make("Behind", *root, {1000, 1000});
  behind.Add<TouchBlock>();
  behind.Add<Button>().OnClick.Add(root, [&] { ++behindClicks; });
  SceneObject& window = Make("Window", *root, {400, 400});
  auto& group = window.Add<CanvasGroup>();
  // The button reaches from 130 to 230 and the window ends at 200, so 220 is on the button but
  // outside the mask.
  SceneObject& face = Make("Button", window, {100, 100}, {180, 0});
  face.Add<TouchBlock>();
  Button& button = face.Add<Button>();
  button.OnClick.Add(root, [&] { ++clicks; });

  Tap(At(180, 0));
  CHECK(clicks == 1);
  CHECK(EventSystem::Selected() == &face);
  window.Add<Mask>();
  Run(0.6f);        // or it would be the second half of a double click
  Tap(At(220, 0));  // beyond the mask
  CHECK(clicks == 1);
  CHECK(behindClicks == 1);
  // The touch now goes through the window to the button behind. That one also took the last click,
  // so no wait is needed for this tap to be heard.
  group.SetBlocksTouches(false);
  Tap(At(180, 0));
  CHECK(behindClicks == 2);
  group.SetBlocksTouches(true);
  group.SetInteractable(false);
  Tap(At(180, 0));
  CHECK(button.State() == ControlState::Disabled);
  CHECK(clicks == 1);
  face.Add<CanvasGroup>().SetIgnoresParents(true);
  Run(0.6f);
  Tap(At(180, 0));
  CHECK(clicks == 2);

  // A click needs its release over the same control. At (0, 300) the pointer has left the button,
  // so the press comes to nothing.
  EventSystem::Press(0, At(180, 0));
  CHECK(button.State() == ControlState::Pressed);
  EventSystem::Release(0, At(0, 300));
  CHECK(clicks == 2);
  button.OnClick.Add(root, [&] { face.DestroyNow(); });
  Tap(At(180, 0));
  CHECK(clicks == 3);
  CHECK_FALSE(EventSystem::Selected());
}

TEST_CASE_FIXTURE(Screen, "of toggles in a group the new one is on before the old one goes off") {
  std::string told;
  SceneObject& tabs = Make("Tabs", *root);
  auto& group = tabs.Add<ToggleGroup>();
  Ref<Toggle> toggles[2];
  for (int i = 0; i < 2; ++i) {
    Toggle& toggle = Make("Tab", tabs).Add<Toggle>();
    toggle.SetGroup(group);
    // A question mark would mean that no toggle of the group was on at that moment. None appears,
    // as toggle 1 is already on when toggle 0 tells of going off.
    toggle.OnValueChanged.Add(root, [&told, &group, i](bool on) {
      told += std::to_string(i) + (on ? "+" : "-") + (group.AnyOn() ? "" : "?") + " ";
    });
    toggles[i] = toggle;
  }
  toggles[0]->SetOn(true);
  toggles[1]->SetOn(true);
  toggles[1]->SetOn(true);
  CHECK(told == "0+ 0- 1+ ");
  CHECK(group.Active() == toggles[1]);
}

TEST_CASE_FIXTURE(Screen, "a screen is drawn anew only after a change") {
  SceneObject& box = Make("Box", *root, {100, 100});
  box.Add<Image>().SetLook("plain");
  // The change is asked for before the drawing, because a canvas just drawn counts as unchanged
  // until something in it is altered.
  const auto draws = [&] {
    const bool changed = root->HasChanged();
    DrawList list;
    Canvas::DrawAll(list);
    CHECK_FALSE(list.IsEmpty());
    return changed;
  };
  CHECK(draws());
  CHECK_FALSE(draws());
  box.SetLocalPosition({5, 5});
  CHECK(draws());
  box.Find<Image>()->SetColor({1, 0, 0});
  CHECK(draws());
  box.Find<Image>()->SetColor({1, 0, 0});
  CHECK_FALSE(draws());
}

TEST_CASE_FIXTURE(Screen, "what lies behind a curtain is drawn again as soon as that opens") {
  Make("Left", *root, {100, 100}, {-400, 0}).Add<Image>().SetLook("plain");
  SceneObject& world = SceneObject::Make("World");
  world.SetPosition({0, 0, -10});
  world.Add<Camera>();
  SceneObject::Make("Sprite", &world)
      .Add<SpriteRenderer>()
      .SetSprite(New<Sprite>(New<Texture>(Bitmap(4, 4, Pixel::Of(Color::White))), 4.0f));
  SceneObject& board = SceneObject::Make("Board");
  board.Add<Canvas>().SetOrder(1);
  Make("Right", board, {100, 100}, {400, 0}).Add<Image>().SetLook("plain");

  // Gives the bounds of what was drawn. The view is cleared in between, so that none left by the
  // cameras applies to the canvases.
  const auto drawn = [] {
    DrawList list;
    Camera::DrawAll(list);
    list.view = {};
    Canvas::DrawAll(list);
    return list.Drawn();
  };
  CHECK(drawn().x < At(-300, 0).x);
  // Under the curtain's canvas nothing is drawn now, so the bounds begin with the right image at
  // 350 units. Without the curtain they began with the left one at -450.
  board.Add<Curtain>();
  CHECK(drawn().x > At(300, 0).x);
  board.SetActive(false);
  CHECK(drawn().x < At(-300, 0).x);
  CHECK(drawn().Right() > At(0, 0).x);  // the world too
  // These two are roots of their own, so the fixture's destructor does not reach them.
  board.DestroyNow();
  world.DestroyNow();
}

TEST_CASE_FIXTURE(Screen, "light sweeps over an image, rests and comes again") {
  SceneObject& gift = Make("Gift", *root);
  gift.Add<Image>().SetLook("honey");
  ShineEffect& shine = gift.Add<ShineEffect>();
  Run(.35f);
  CHECK(shine.Factor() > .3f);
  CHECK(shine.Factor() < .7f);
  DrawList light;
  shine.Draw(light, {0, 0, 100, 100});
  CHECK(light.Drawn().x >= 0);  // it keeps to the image
  CHECK(light.Drawn().Right() <= 100);
  // At 1.35 seconds the sweep is over and rests at 1; at 3.05 seconds the next one is under way.
  Run(1);
  CHECK(shine.Factor() == 1);
  Run(1.7f);
  CHECK(shine.Factor() < 1);
  shine.Stop();
  shine.SetFactor(0);
  Run(.5f);
  CHECK(shine.Factor() == 0);
}

TEST_CASE_FIXTURE(Screen, "a picture fills as a bar from the left or as a clock from the top") {
  Image& image = Make("Image", *root).Add<Image>();
  image.SetSprite(New<Sprite>(New<Texture>(Bitmap(16, 16, {255, 0, 0, 255}))));
  const auto drawn = [&](const char* fill, float amount) {
    FromJson(Format(R"({{"fill": "{}"}})", fill), image);
    image.SetFillAmount(amount);
    DrawList list;
    image.Draw(list, {0, 0, 100, 100});
    const Rect area = list.Drawn();
    // Rounded, so that small float errors in the edges do not decide the comparison.
    return Rect{std::round(area.x), std::round(area.y), std::round(area.width), std::round(area.height)};
  };
  CHECK(drawn("Bar", .25f) == Rect{0, 0, 25, 100});
  // As y grows upward, a quarter clockwise from the top is the upper right one, and a half is the
  // right side.
  CHECK(drawn("Ring", .25f) == Rect{50, 50, 50, 50});
  CHECK(drawn("Ring", .5f) == Rect{50, 0, 50, 100});
  CHECK(drawn("Ring", 1) == Rect{0, 0, 100, 100});
}
