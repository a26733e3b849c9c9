#include "city/hud/tooltips/animated_tooltip.h"

#include "platform/loop/world.h"
#include "platform/motion/animator.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "tooltips: however early and often one is closed, it says so once") {
  Problems problems;
  const auto prefab = Template::Read(
      R"({"CanvasGroup": {}, "Animator": {"controller": "map_tooltip"}, "AnimatedTooltip": {}})", "Tip",
      problems);
  const Ref<AnimatedTooltip> tooltip = Instantiate(*prefab).Find<AnimatedTooltip>();
  std::string story;
  tooltip->OnOpened.Add(tooltip, [&] { story += "opened "; });
  tooltip->OnStartClose.Add(tooltip, [&] { story += "closing "; });
  tooltip->OnClosed.Add(tooltip, [&] { story += "closed"; });

  std::string expected = "closing closed";
  SUBCASE("while it opens") { tooltip->Close(); }
  SUBCASE("at once, while it opens") { tooltip->Close(true); }
  SUBCASE("when it is open") {
    Run(0.5f);
    tooltip->Close();
    expected = "opened " + expected;
  }
  tooltip->Close();
  Run(1);
  CHECK(story == expected);
  CHECK_FALSE(tooltip);
}
