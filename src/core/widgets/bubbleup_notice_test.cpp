/*
 * Raises notices through the static Toast, lets time pass with Run and compares the lines still
 * alive, joined into one string with the newest first. Each case starts from a fresh canvas that
 * carries the notices' template.
 */
#include "core/widgets/bubbleup_notice.h"

#include <algorithm>

#include "platform/loop/world.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

using namespace platform;
using namespace Vestra;

namespace {

struct Screen : World {
  SceneObject& canvas = SceneObject::Make();
  Screen() {
    canvas.Add<Canvas>();
    Instantiate(*Template::Load("Common/Notices"), &canvas);
    Frame();
  }
  // From the newest to the oldest place.
  std::string Shown() {
    std::vector<std::pair<float, std::string>> shown;
    for (const auto& line : canvas.FindAllBelow<BubbleupNoticeItemView>()) {
      if (line->IsAlive) {
        // The height is negated so that an ascending sort puts the highest line first.
        shown.emplace_back(-line->Object().LocalPosition().y, line->Object().FindBelow<Text>()->GetText());
      }
    }
    std::ranges::sort(shown);
    std::string texts;
    for (const auto& [place, text] : shown) texts += text;
    return texts;
  }
};

}  // namespace

TEST_CASE_FIXTURE(Screen, "notices make room for each other and go by themselves") {
  BubbleupNoticeView::Toast("a").Dispose();
  Run(1);
  CHECK(Shown() == "a");
  BubbleupNoticeView::Toast("b");
  // The first notice is now 1.9 s old and still shows; at 2.1 s it is gone, while the second is
  // 1.1 s old and stays.
  Run(0.9f);
  CHECK(Shown() == "ba");
  Run(0.2f);
  CHECK(Shown() == "b");
  Run(1);
  CHECK(Shown().empty());
}

TEST_CASE_FIXTURE(Screen, "the oldest notice leaves when too many come") {
  for (const char* text : {"a", "b", "c", "d", "e", "f", "g"}) {
    BubbleupNoticeView::Toast(text);
    Run(0.1f);
  }
  // The first notice is only 1.3 s old here, so a, b and c have left because of the number and not
  // because of their age.
  Run(0.6f);
  CHECK(Shown() == "gfed");
  // Switching the canvas off drops notices whose time was not yet up, and a new one must still
  // work afterwards.
  canvas.SetActive(false);
  canvas.SetActive(true);
  CHECK(Shown().empty());
  BubbleupNoticeView::Toast("h");
  Run(0.1f);
  CHECK(Shown() == "h");
}

TEST_CASE_FIXTURE(Screen, "a notice that is given again only stays for longer") {
  for (int i = 0; i < 3; ++i) {
    BubbleupNoticeView::Toast("full");
    Run(1);
  }
  CHECK(Shown() == "full");
  // This is 2.2 s after the last repeat, which counts as the start.
  Run(1.2f);
  CHECK(Shown().empty());
}

TEST_CASE_FIXTURE(Screen, "a long notice takes more lines, and those before it make room") {
  const std::string sentence = "The bank opens with your first gift from the shop on the board. ";
  BubbleupNoticeView::Toast("a");
  BubbleupNoticeView::Toast(sentence + sentence);
  Run(1);
  const auto lines = canvas.FindAllBelow<BubbleupNoticeItemView>();
  const Rect before = RectTransform::Of(lines[0]->Object().FindBelow<Image>()->Object()).RectIn(canvas),
             longOne = RectTransform::Of(lines[1]->Object().FindBelow<Image>()->Object()).RectIn(canvas);
  CHECK(longOne.width <= 1032);
  CHECK(longOne.height > 130);
  CHECK(before.y + before.height < longOne.y);

  // The long text is 8 s old at the first check and 9 s at the second.
  Run(7);
  CHECK(Shown() == sentence + sentence);  // until it can have been read
  Run(1);
  CHECK(Shown().empty());
}
