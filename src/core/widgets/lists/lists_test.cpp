/*
 * Exercises the packing of rows, the smooth scroller, the bar and the object that follow a list,
 * and the tooltip. Row builds a scroll view with ten items by hand, while the list with a bar
 * reads its tree from a template. The cases start a scroll, let Run carry it part of the way or to
 * its end, and then read positions, names and alphas.
 */
#include "core/widgets/lists/scroll_followers.h"
#include "core/widgets/lists/scroll_rows.h"
#include "core/widgets/lists/smooth_scroller.h"
#include "core/widgets/tooltip_helper.h"
#include "platform/content/content.h"
#include "platform/loop/world.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

using namespace platform;
using namespace Vestra;
using Ostrel::TwoDirectionsSmoothScroller;

namespace {

// A view of 300 by 100 on ten items of 100 side by side.
struct Row : World {
  SceneObject& object = SceneObject::Make("row");
  RectTransform& view = RectTransform::Of(object);
  ScrollView& scroll = object.Add<ScrollView>();
  RectTransform& content = RectTransform::Of(SceneObject::Make("content", &object));
  TwoDirectionsSmoothScroller& scroller = TwoDirectionsSmoothScroller::Create(scroll, 0.1f, Axis::Horizontal);

  Row() {
    view.SetSize({300, 100});
    // With pivot and anchors at the upper left, position 0 puts the start of the content at the
    // start of the view.
    content.SetPivot({0, 1});
    content.SetAnchors({0, 1}, {0, 1});
    content.SetSize({1000, 100});
    content.SetAnchoredPosition({});
    scroll.SetContent(content);
    scroll.SetAxes(true, false);
    for (int i = 0; i < 10; ++i) {
      RectTransform& item = RectTransform::Of(SceneObject::Make(std::to_string(i), &content.Object()));
      item.SetAnchors({0, 1}, {0, 1});
      // The items stand at 50, 150 and so on up to 950, the middles of ten places of 100.
      item.SetAnchoredPosition({50 + 100.0f * i, -50});
    }
  }
  std::string First() const { return scroller.GetScrollState().current->Object().Name(); }
  std::string After(TwoDirectionsSmoothScroller::ScrollDirection direction) {
    scroller.SmoothScrollContent(direction);
    // A second is enough for the step to arrive, so First reads a scroller at rest.
    Run(1);
    return First();
  }
};
using enum TwoDirectionsSmoothScroller::ScrollDirection;

}  // namespace

TEST_CASE("things of different widths are packed into rows") {
  EnhancedScrollerCellDataSet<std::string> rows(3);
  const auto packed = [&] {
    std::string text;
    for (int i = 0; i < rows.Count(); ++i) {
      for (const std::string& entry : rows[i]) text += entry.empty() ? "." : entry;
      text += "|";
    }
    return text;
  };
  rows.SetLastOrAdd("a", 1);
  rows.SetLastOrAdd("b", 2);
  rows.SetLastOrAdd("c", 2);
  rows.SetLastOrAdd("d", 1);
  rows.SetLastOrAdd("e", 3);
  // A row is filled up with empty entries only when the next entry no longer fits: e had the width
  // of a whole row, but stands alone until f comes.
  CHECK(packed() == "ab.|cd.|e|");
  rows.SetLastOrAdd("f");
  CHECK(packed() == "ab.|cd.|e..|f|");
  // Add begins a new row by itself, so f gets no empty entries behind it and g lands in the new
  // row.
  rows.Add();
  rows.SetLastOrAdd("g");
  CHECK(packed() == "ab.|cd.|e..|f|g|");
  // The index counts entries and not widths: d is at 1, although c before it takes two places.
  CHECK(rows[1].FindIndex([](const std::string& entry) { return entry == "d"; }) == 1);
  CHECK(rows[1].Find([](const std::string& entry) { return entry == "x"; }).empty());
}

TEST_CASE_FIXTURE(Row, "a list is scrolled item by item") {
  CHECK(First() == "0");
  CHECK_FALSE(scroller.IsCanSmoothScroll(Backward));
  CHECK(After(Forward) == "1");
  CHECK(After(Forward) == "2");
  CHECK(After(Backward) == "1");
  scroller.ScrollToPosition(5);
  CHECK(First() == "5");
  CHECK(scroller.GetScrollState().next->Object().Name() == "6");
  // This goes to the far end: 1000 of content less 300 of view leaves 700, where item 7 comes
  // first.
  scroller.SmoothScrollToTop();
  Run(1);
  CHECK_FALSE(scroller.IsCanSmoothScroll(Forward));
  CHECK(First() == "7");
  // Content of 200 fits into the view of 300, so there is nothing to scroll and no movement
  // begins.
  content.SetSize({200, 100});
  scroller.SmoothScrollContent(Backward);
  CHECK_FALSE(scroller.IsScrolling());
}

TEST_CASE_FIXTURE(Row, "only a scroll that arrives calls back") {
  int arrived = 0;
  const auto scrollTo = [&](int index) { scroller.SmoothScrollTo(index, {object, [&] { ++arrived; }}); };
  scrollTo(5);
  Run(0.05f);
  // The new target replaces the one under way, whose callback is dropped; the single call comes
  // from the scroll to 3.
  scrollTo(3);
  Run(1);
  CHECK(arrived == 1);
  CHECK(First() == "3");
  // The list is already there, so the callback comes at once, without any time passing.
  scrollTo(3);
  CHECK(arrived == 2);
  scrollTo(6);
  Run(0.05f);
  // A drag takes over from the scroll, which then never arrives.
  static_cast<IDrag&>(scroller).OnBeginDrag({});
  Run(1);
  CHECK(arrived == 2);
  object.SetActive(false);
  // On an inactive object the content jumps to its place at once, but nobody is called back.
  scrollTo(0);
  CHECK(content.AnchoredPosition().x == doctest::Approx(0));
  CHECK(arrived == 2);
}

TEST_CASE_FIXTURE(World, "bars and objects follow a list") {
  struct Rows final : Counted, IListSource {
    explicit Rows(const ListCell& cell) : cell(cell) {}
    int GetNumberOfCells(RecyclingList&) override { return 10; }
    float GetCellViewSize(RecyclingList&, int) override { return 100; }
    ListCell& GetCellView(RecyclingList& list, int) override { return list.TakeCell(cell); }
    // Only a reference to the cell in the tree, so the tree has to outlive its use here.
    const ListCell& cell;
  };
  Problems problems;
  const Ptr<Template> file = Template::Read(R"({
    "RectTransform": {"size": [100, 500]},
    "ScrollView": {"content": "Content"}, "RecyclingList": {},
    "/Content": {"RectTransform": {}},
    "/Cell": {"RectTransform": {}, "ListCell": {}},
    "/Bar": {"Slider": {}, "EnhancedScrollbar": {"images": ["Bar/Thumb"], "autoHide": true},
             "/Thumb": {"Image": {"color": "#FFFFFF80"}}},
    "/ToTop": {"EnhancedScrollActiveObject": {"scroller": "", "changeValue": 0.5, "isActive": true}}
  })",
                                            "list", problems);
  CHECK(problems.empty());
  SceneObject& object = Instantiate(*file);
  RecyclingList& list = *object.Find<RecyclingList>();
  EnhancedScrollbar& bar = *object.FindBelow<EnhancedScrollbar>();
  const Ptr<Rows> rows = New<Rows>(*object.FindBelow<ListCell>());
  // Init notes the thumb's alpha and starts to listen before the list has any data.
  bar.Init(list);
  list.SetSource(rows);
  list.ReloadData();
  Frame();
  CHECK_FALSE(object.FindChild("ToTop")->IsActive());

  list.SetNormalizedScrollPosition(0.6f);
  // The bar starts to fade one second after the last movement, so at 0.9 s the thumb still has its
  // full alpha of about 0.5. At 1.9 s the fade of half a second is over.
  Run(0.9f);
  CHECK(object.FindChild("ToTop")->IsActive());
  CHECK(bar.Object().Find<Slider>()->Value() == doctest::Approx(0.6f));
  const Image& thumb = *bar.Object().FindBelow<Image>();
  CHECK(thumb.GetColor().a == doctest::Approx(0.5f).epsilon(0.01));
  Run(1);
  CHECK(thumb.GetColor().a == 0);

  list.SetNormalizedScrollPosition(0.3f);
  Run(1.2f);  // it has begun to fade
  // The fade is cut off in the middle, and the thumb must get its full alpha back.
  bar.Object().SetActive(false);
  Run(1);
  CHECK(thumb.GetColor().a == doctest::Approx(0.5f).epsilon(0.01));
}

TEST_CASE_FIXTURE(World, "a tooltip has its text and hears clicks") {
  const GivenContent file("templates/Tip.json", R"({"/Text": {"Text": {}, "LocalizationComponent": {}}})");
  SceneObject& parent = SceneObject::Make();
  parent.Add<Ostrel::ResourcesManager>();
  int clicks = 0;
  const RectTransform& tooltip =
      Ostrel::TooltipHelper::CreateTooltip("Tip", parent, "no key", parent, [&] { ++clicks; });
  CHECK(tooltip.Object().FindBelow<Text>()->GetText() == "no key");
  // The click goes to the trigger on the tooltip's own object.
  tooltip.Object().Find<ClickTrigger>()->Click(PointerEvent());
  CHECK(clicks == 1);
}
