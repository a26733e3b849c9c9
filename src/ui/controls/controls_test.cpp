/*
 * Tests tabs and self-turning pages on objects built from JSON templates. Make sets the screen,
 * instantiates the template and checks that it raised no problems; each case then drives the
 * components through their public calls. The tab case gathers its callbacks in one string, so
 * their order is tested too. The page case moves time on with Run and reads the selected page from
 * the PageView.
 */
#include "platform/loop/world.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "ui/controls/select_team.h"
#include "ui/controls/simple_scroll_rect.h"

using namespace platform;
using namespace Vestra;

namespace {

// Counts its SetView calls, and lets the template or the test decide whether it takes part in the
// automatic turning.
class TestPage final : public SimpleScrollItem {
 public:
  static void Describe(Description<TestPage>);
  void SetView() override { ++seen; }
  bool IsAvailable() override { return available; }
  bool available = true;
  int seen = 0;
};
DESCRIBE(TestPage) {
  BASE(SimpleScrollItem);
  FIELDS(available);
}

SceneObject& Make(std::string_view json) {
  Canvas::SetScreen({1080, 1920});
  Problems problems;
  SceneObject& object = Instantiate(*Template::Read(json, "Test", problems));
  CHECK(problems == Problems());
  return object;
}

}  // namespace

TEST_CASE_FIXTURE(World, "tabs: the chosen one looks chosen, and locked ones stay closed") {
  // C has no switch group, so only A and B enter the list of groups; B is second there, which
  // matches tab 2.
  SceneObject& root = Make(R"({
    "RectTransform": {}, "Canvas": {},
    "SelectTeam": {"selectorRect": "Mark", "allTabRects": ["A", "B", "C"],
                   "onObjects": ["A/On", "B/On", "C/On"], "offObjects": ["A/Off", "B/Off", "C/Off"]},
    "/Mark": {"RectTransform": {"position": [0, 7]}},
    "/A": {"RectTransform": {"position": [-200, 0]}, "Image": {}, "/On": {}, "/Off": {},
           "UISelect_SwitchGroup": {"images": [{"Image": "A", "NeedImageColor": true,
                                                "ImageColor": {"Select": "#FF0000", "Unselect": "#00FF00"}}]}},
    "/B": {"RectTransform": {}, "Image": {}, "/On": {}, "/Off": {}, "/Lock": {"active": false},
           "UISelect_SwitchGroup": {"lockObject": "B/Lock", "images": []}},
    "/C": {"RectTransform": {"position": [200, 0]}, "/On": {}, "/Off": {}}
  })");
  SelectTeam& tabs = *root.Find<SelectTeam>();
  std::string told;
  tabs.IsLocked = {tabs, [](int tab, bool& locked) { locked = tab == 2; }};
  tabs.OnClickEvent = {tabs, [&](int tab) { told += Format("{} ", tab); }};
  tabs.OnLockedClickEvent = {tabs, [&](int tab) { told += Format("locked{} ", tab); }};

  tabs.OnPressTabButton(1);
  CHECK(root.FindChild("A/On")->IsActive());
  CHECK_FALSE(root.FindChild("C/On")->IsActive());
  CHECK(root.FindChild("B/Lock")->IsActive());
  CHECK(root.FindChild("A")->Find<Image>()->GetColor() == Color::Hex(0xFF0000));
  // Only x follows the tab: the mark takes -200 from A and keeps its own 7.
  CHECK(root.FindChild("Mark")->LocalPosition() == Vector3(-200, 7, 0));

  tabs.OnPressTabButton(2);
  CHECK(tabs.SelectedIndex == 1);
  tabs.BlockClickEvent = true;
  tabs.OnPressTabButton(3);
  CHECK(root.FindChild("A")->Find<Image>()->GetColor() == Color::Hex(0x00FF00));
  // Tab 2 is locked, so tab 1, the first open one, is pressed instead. The silent press of tab 3
  // has used up the block, so this one is told again: "1 ", "locked2 ", "1 ".
  tabs.SwitchToUnlockTab(2);
  CHECK(told == "1 locked2 1 ");
}

TEST_CASE_FIXTURE(World, "pages go on by themselves to the next one that may be shown") {
  SceneObject& root = Make(R"({
    "RectTransform": {}, "Canvas": {},
    "SimpleScrollRect": {"ScrollRect": "View", "_assignElements": true, "_changeTimerSec": 3,
                         "_scrollItems": ["View/Pages/A", "View/Pages/B", "View/Pages/C"]},
    "/View": {"RectTransform": {"size": [400, 200]}, "ScrollView": {"content": "View/Pages"}, "PageView": {},
      "/Pages": {"RectTransform": {},
        "/A": {"RectTransform": {}, "TestPage": {}},
        "/B": {"RectTransform": {}, "TestPage": {"available": false}},
        "/C": {"RectTransform": {}, "TestPage": {}}}}
  })");
  SimpleScrollRect& pages = *root.Find<SimpleScrollRect>();
  const PageView& view = *root.FindChild("View")->Find<PageView>();
  TestPage& last = *root.FindChild("View/Pages/C")->Find<TestPage>();
  Frame();
  pages.SetView(0);
  Run(2.9f);
  CHECK(view.SelectedIndex() == 0);
  // 2.9 + 0.7 = 3.6 seconds: the wait of 3 is over and 0.6 is left for the scroll. B is not
  // available, so 0 goes on to 2.
  Run(0.7f);
  CHECK(view.SelectedIndex() == 2);
  CHECK(last.seen > 0);
  Run(3.5f);
  CHECK(view.SelectedIndex() == 0);  // round to the first

  last.available = false;
  Run(3.5f);  // the wait for it had begun before
  const int present = view.SelectedIndex();
  // Only A is available now, and a new wait needs at least two pages.
  Run(10);
  CHECK(view.SelectedIndex() == present);
  pages.SetView(-1);
  CHECK(view.SelectedIndex() == present);
}
