/*
 * Drives scroll views, recycled lists, pages, views and a window that fits its list, frame by
 * frame, as a player's input would. Input goes into InputQueue and takes effect when a frame runs,
 * so Drag and the back key need Frame after them. Most tests share a fixture whose screen is as
 * large as its canvas, which makes one unit one pixel.
 */
#include "platform/input/input.h"
#include "platform/loop/world.h"
#include "platform/object/described.h"
#include "platform/scenes/copy.h"
#include "platform/scenes/template.h"
#include "platform/stream/broker.h"
#include "platform/ui/canvas.h"
#include "platform/ui/controls/page_view.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/layout/recycling_list.h"
#include "platform/ui/ui_view.h"

using namespace platform;

namespace {

SceneObject& Make(std::string name, SceneObject* parent, Vector2 size = {100, 100}) {
  SceneObject& object = SceneObject::Make(std::move(name), parent);
  object.Add<RectTransform>().SetSizeDelta(size);
  return object;
}

// A scroll view of 300 x 400 with its content, in the middle of a screen of 1080 x 1920.
struct Scrolling : World {
  Scrolling() {
    Canvas::SetScreen({1080, 1920});
    canvas = Make("Canvas", nullptr);
    canvas->Add<Canvas>();
    SceneObject& view = Make("View", canvas.Get(), {300, 400});
    view.Add<TouchBlock>();
    content = Make("Content", &view, {300, 1000});
    scroll = view.Add<ScrollView>();
    scroll->SetContent(*RectTransform::In(*content));
  }
  // Moves evenly from the middle of the screen, which is also the middle of the view, and lets go
  // in a frame of its own. Fewer frames make a faster drag; with 1 the whole way is made in a
  // single move.
  void Drag(Vector2 by, int frames = 6) {
    const Vector2 from{540, 960};
    InputQueue::PressMouse(from);
    Frame();
    for (int i = 1; i <= frames; ++i) {
      InputQueue::MoveMouse(from + by * (float(i) / frames));
      Frame();
    }
    InputQueue::ReleaseMouse(from + by);
    Frame();
  }
  Ref<SceneObject> canvas, content;
  Ref<ScrollView> scroll;
};

class CountingCell : public ListCell {
 public:
  static void Describe(Description<CountingCell>);
  int refreshed = 0;
  void RefreshCellView() override { ++refreshed; }
};
DESCRIBE(CountingCell) { BASE(ListCell); }

// Even rows are 100 high and odd ones 50, so a pair takes 150. The name given to a cell tells
// which row it shows at the moment.
struct Rows final : Counted, IListSource {
  int GetNumberOfCells(RecyclingList&) override { return count; }
  float GetCellViewSize(RecyclingList&, int row) override { return row % 2 ? 50 : 100; }
  ListCell& GetCellView(RecyclingList& list, int row) override {
    CountingCell& cell = list.TakeCell(original);
    cell.Object().SetName("Row" + std::to_string(row));
    return cell;
  }
  int count = 1000;
  Ref<CountingCell> original;
};

}  // namespace

TEST_CASE_FIXTURE(Scrolling, "content follows the finger, glides on and comes back from beyond its end") {
  scroll->SetNormalizedPosition({0, 1});
  const float top = content->LocalPosition().y;
  Drag({0, 120});
  CHECK(content->LocalPosition().y >= top + 100);
  const float released = content->LocalPosition().y;
  Run(0.2f);
  CHECK(content->LocalPosition().y > released);
  // This pulls the content down past its top edge, where the normalized position is 1, so it reads
  // more than 1 until the content has come back.
  Drag({0, -900});
  CHECK(scroll->NormalizedPosition().y > 1);
  Run(3);
  CHECK(scroll->NormalizedPosition().y == doctest::Approx(1));
  CHECK(scroll->Velocity() == Vector2::Zero);
  constexpr int flick = 1;
  Drag({0, 120}, flick);
  CHECK(content->LocalPosition().y >= top + 120);
}

TEST_CASE_FIXTURE(Scrolling, "a long list has cells only for the rows in view, and uses them again") {
  auto& list = scroll->Object().Add<RecyclingList>();
  const Ptr<SceneObject> stored = New<SceneObject>("Row");
  stored->Add<RectTransform>();
  const Ptr<Rows> rows = New<Rows>();
  rows->original = stored->Add<CountingCell>();
  list.ReloadData();  // without a source nothing happens
  list.SetSource(*rows);
  list.ReloadData();
  CHECK(list.ActiveCells().size() == 5);  // 100, 50, 100, 50, 100
  // The 500 pairs are 75000 high, and the 400 in view need no scrolling, which leaves 74600.
  CHECK(list.ScrollSize() == 500 * 150 - 400);
  const int made = content->ChildCount();
  list.JumpTo(501);
  // Rows 0 to 499 are 250 pairs, 37500, and row 500 adds 100. From row 501 on, 50 + 100 + 50 + 100
  // + 50 fill 350, so a sixth cell is needed, one more than at the top.
  CHECK(list.ScrollPosition() == 250 * 150 + 100);
  CHECK(list.ActiveCells().front()->Object().Name() == "Row501");
  CHECK(content->ChildCount() <= made + 1);
  list.JumpTo(0, 0.5f);
  Run(0.6f);
  CHECK(list.ScrollPosition() == 0);
  list.RefreshActiveCellViews();
  CHECK(static_cast<CountingCell&>(*list.CellAt(0)).refreshed == 1);
  rows->count = 0;
  list.ReloadData(1);
  CHECK(list.ActiveCells().empty());
  // No rows give a size of 0, not 0 - 400.
  CHECK(list.ScrollSize() == 0);
}

TEST_CASE_FIXTURE(Scrolling, "pages come to rest one by one") {
  for (int i = 0; i < 3; ++i) Make("Page", content.Get());
  auto& pages = scroll->Object().Add<PageView>();
  std::vector<int> selected;
  pages.OnSelectionChanged.Add(content, [&](int page) { selected.push_back(page); });
  pages.CollectPages();
  Drag({-120, 0});  // a swipe, shorter than half a page
  Run(1);
  CHECK(selected == std::vector{1});
  // The three pages share a range of 1, so the second one is at -1/3. The jump to 9 below ends at
  // the last page there is.
  CHECK(pages.Normalized() == doctest::Approx(-1 / 3.0));
  pages.JumpTo(9);
  CHECK(pages.SelectedPage() == &content->Child(2));
}

TEST_CASE_FIXTURE(World, "views tell of their start inside the call and of their end later") {
  std::string told;
  const Ptr<Counted> ear = New<SceneObject>("ear");
  SceneObject& first = SceneObject::Make("View - Shop(Clone)");
  UIView& shop = first.Add<UIView>();
  CHECK(shop.ViewName() == "Shop");
  CHECK_FALSE(first.IsActive());
  shop.OnShowStart.Add(ear, [&] { told += "S"; });
  shop.OnShowEnd.Add(ear, [&] { told += "s"; });
  shop.OnHideStart.Add(ear, [&] { told += "H"; });
  shop.OnHideEnd.Add(ear, [&] { told += "h"; });

  shop.Show();
  shop.Show();
  CHECK(told == "S");
  CHECK(shop.IsShowing());
  CHECK(UIView::FindVisible("Shop") == &shop);
  // Opening takes 0.3 seconds and its end event one frame more, so 0.4 covers both.
  Run(0.4f);
  CHECK(told == "Ss");
  CHECK(shop.IsVisible());
  shop.Hide();
  shop.Show();  // from where it stands; the hide never ends
  Run(0.4f);
  CHECK(told == "SsHSs");
  // The state and the start event are settled inside the call even here, while "h" still waits for
  // a later frame.
  shop.Hide(true);
  CHECK(shop.IsHidden());
  CHECK_FALSE(first.IsActive());
  CHECK(told == "SsHSsH");
  Frame();
  Frame();
  CHECK(told == "SsHSsHh");

  UIView& other = SceneObject::Make("Other").Add<UIView>();
  other.SetStartBehaviour(ViewStart::Show);
  Frame();
  Frame();
  CHECK(other.IsShowing());
  std::string button;
  Receive<ViewButtonMessage>().Subscribe(ear,
                                         [&](const ViewButtonMessage& message) { button = message.button; });
  InputQueue::PressBack();
  Frame();
  CHECK(button == "Back");
}

TEST_CASE_FIXTURE(Scrolling,
                  "a window is as high as its list needs, from its least height to its template's") {
  Problems problems;
  const Ptr<Template> made = Template::Read(R"({
    "RectTransform": {"size": [500, 1000]},
    "HeightOfLists": {"lists": ["List"], "least": 300},
    "/List": {
      "RectTransform": {"fill": [0, 100, 0, 0]},
      "ScrollView": {"content": "List/Rows"},
      "/Rows": {"RectTransform": {"hang": "UpperCenter", "size": [500, 0]}}
    }
  })",
                                            "Window", problems);
  REQUIRE(problems.empty());
  SceneObject& window = Instantiate(*made, canvas.Get());
  SceneObject& list = *window.FindChild("List");
  // The list fills the window but for 100 units, so the height sought is rows + 100: 700 gives
  // 800, 50 would give 150 and is raised to 300, 5000 is cut to the template's 1000.
  const auto heightWith = [&](float rows) {
    RectTransform::In(*list.FindChild("Rows"))->SetLength(Axis::Vertical, rows);
    Frame();
    return RectTransform::In(window)->Height();
  };
  CHECK(heightWith(50) == 300);
  CHECK(heightWith(700) == 800);
  CHECK(heightWith(5000) == 1000);
  CHECK(heightWith(400) == 500);
  RectTransform& place = *RectTransform::In(list);
  place.SetAnchoredPosition(place.AnchoredPosition() + Vector2(500, 0));  // on the next page
  // With its list moved a window's width aside, the window has none to follow and takes its full
  // height.
  CHECK(heightWith(400) == 1000);
  place.SetAnchoredPosition(place.AnchoredPosition() - Vector2(500, 0));
  CHECK(heightWith(400) == 500);
  list.Find<ScrollView>()->SetEnabled(false);  // a lesson holds it still
  CHECK(heightWith(400) == 500);
  list.Find<ScrollView>()->SetEnabled(true);

  const auto top = [&] { return window.LocalPosition().y + RectTransform::In(window)->Height() / 2; };
  CHECK(top() == 250);  // it has only just opened
  // Until now a new height kept the window centred, 500 high with its top at 250. After these
  // frames the top is held instead.
  for (int i = 0; i < 60; ++i) Frame();
  CHECK(heightWith(600) == 700);
  CHECK(top() == 250);
  // The template's 1000 units reach from -500 to 500. At 700 the window ends at 250 - 700 = -450
  // and fits; at 1000 it would end at -750, so its top moves up to 500 and stays there when it
  // shrinks.
  CHECK(heightWith(900) == 1000);
  CHECK(top() == 500);  // there was no more room below
  CHECK(heightWith(400) == 500);
  CHECK(top() == 500);
  // Opening it again centres it anew.
  window.SetActive(false);
  window.SetActive(true);
  CHECK(top() == 250);

  list.SetActive(false);
  CHECK(heightWith(400) == 1000);
}
