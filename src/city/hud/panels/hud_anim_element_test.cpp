/*
 * Checks that an element told to hide, and then to show while its parent is inactive, ends up
 * active and at its first anchored position once the parent is active again.
 */
#include "city/hud/panels/hud_anim_element.h"

#include "platform/loop/world.h"
#include "platform/ui/layout/rect_transform.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "what is shown again in a hidden panel of the HUD is back in its place") {
  SceneObject& panel = SceneObject::Make("Panel");
  SceneObject& button = SceneObject::Make("Button", &panel);
  RectTransform::Of(button).SetAnchoredPosition({30, 40});
  auto& element = button.Add<Ostrel::HUDAnimElement>();
  element.Hide(false);
  Run(0.5f);
  panel.SetActive(false);
  element.Show(false);
  panel.SetActive(true);
  // Both checks look at the end state, so the motion gets time to finish first.
  Run(2);
  CHECK(button.IsActive());
  CHECK(RectTransform::Of(button).AnchoredPosition() == Vector2(30, 40));
  panel.DestroyNow();
}
