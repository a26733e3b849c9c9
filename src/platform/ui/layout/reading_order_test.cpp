/*
 * Builds a panel from a template and compares the left edges of its parts in a language read from
 * the right and in one read from the left. It also checks that a copy of the mirrored panel is not
 * mirrored again.
 */
#include "platform/content/content.h"
#include "platform/content/terms.h"
#include "platform/loop/world.h"
#include "platform/scenes/copy.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "in Arabic a panel changes sides, and back again in English") {
  const GivenContent file("templates/Panel.json", R"({
    "RectTransform": {"size": [1000, 400]}, "ReadingOrder": {},
    "/Name": {"RectTransform": {"fill": [100, 0, 300, 0]}, "Text": {"text": "Ada"}},
    "/Row": {"RectTransform": {"fill": [0]}, "HorizontalGroup": {"padding": {"left": 20}},
             "/A": {"RectTransform": {}}, "/B": {"RectTransform": {}, "Image": {"sprite": "arrow_left"}}},
    "/Tick": {"RectTransform": {"hang": "UpperRight"}, "ReadingOrder": {"follows": false},
              "/Stroke": {"RectTransform": {"at": [0, 0, 10, 10]}}}})");
  SceneObject& panel = Instantiate(*Template::Load("Panel"));
  const auto leftEdgesIn = [&](std::string_view language) {
    Terms::SetLanguage(language);
    // The language is compared when the component is enabled, so the panel goes off and on after
    // the change.
    panel.SetActive(false);
    panel.SetActive(true);
    RebuildLayout();
    std::vector<float> edges;
    for (const char* path : {"Name", "Row/A", "Row/B", "Tick", "Tick/Stroke"}) {
      // The panel's origin is its pivot in the middle of 1000, so 500 makes the edges count from
      // its left side.
      edges.push_back(RectTransform::In(*panel.FindChild(path))->RectIn(panel).x + 500);
    }
    return edges;
  };
  // The name's right edge of 300 is now its left one. A stands at 1000 - 20 - 100 = 880, with B
  // before it. The tick moves to 0, but its stroke keeps its place within it.
  CHECK(leftEdgesIn("Arabic") == std::vector<float>{300, 880, 780, 0, 0});
  CHECK(panel.FindBelow<Text>()->Layout().Style().align == Align::Right);
  CHECK(panel.FindBelow<Image>()->GetSprite()->Name() == "arrow_right");
  SceneObject& copy = Instantiate(panel);  // as the cells of a list are made
  RebuildLayout();
  CHECK(RectTransform::In(*copy.FindChild("Row/A"))->RectIn(copy).x == 380);
  // The panel is still mirrored from the Arabic run, so this also shows that turning it twice
  // restores every place.
  CHECK(leftEdgesIn("English") == std::vector<float>{100, 20, 120, 900, 900});
}
