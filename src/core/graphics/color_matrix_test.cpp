/*
 * Follows one parent and one child through colouring, greying and resetting, to show when the
 * child's mark keeps it out and when it does not.
 */
#include "core/graphics/color_matrix.h"

#include "platform/loop/world.h"
#include "platform/ui/graphics/image.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(World, "a tree changes its colours, but not what is kept out") {
  SceneObject& panel = SceneObject::Make("panel");
  SceneObject& child = SceneObject::Make("child", &panel);
  Image &own = panel.Add<Image>(), &kept = child.Add<Image>();
  panel.Add<IgnoreParentColorMatrix>().Ignore = true;  // on the root itself it keeps nothing out
  child.Add<IgnoreParentColorMatrix>().Ignore = true;

  ColorMatrixUtils::SetColor(panel, Color{0.2f, 0.2f, 0.2f, 0});
  CHECK(own.GetEffects().added.r == 0.2f);
  CHECK(kept.GetEffects() == Graphic::Effects());

  child.Find<IgnoreParentColorMatrix>()->Ignore = false;
  GreyScale& grey = panel.Add<GreyScale>();
  CHECK(own.GetEffects().saturation == 0);
  CHECK(kept.GetEffects().saturation == 0);
  // The child is hidden while grey, so the check below proves that the reset reaches inactive
  // objects too.
  child.SetActive(false);
  grey.SetEnabled(false);
  CHECK(own.GetEffects() == Graphic::Effects());
  CHECK(kept.GetEffects() == Graphic::Effects());

  ColorMatrixHelper& helper = panel.Add<ColorMatrixHelper>();
  helper.SetColor(0, 0.5f, 1, 90);
  // Only the brightness changes; the contrast of 0.5 and the angle of 90 come from the call
  // before.
  helper.SetBrightness(0.1f);
  CHECK(own.GetEffects() == Graphic::Effects{{0.1f, 0.1f, 0.1f, 0}, 0.5f, 1, 90});
}
