/*
 * Scales an object by the ratio of its canvas to a standard size, looking for the canvas among the
 * three nearest ancestors.
 */
#include "ui/behaviours/scale_adaptation.h"

#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Vestra {

using namespace platform;

DESCRIBE(Scale_Adaptation) {
  BASE(Component);
  FIELDS(standard, parentRect);
}

void Scale_Adaptation::FindCanvas() {
  constexpr int generations = 3;
  SceneObject* parent = Object().Parent();
  for (int i = 0; i < generations && parent && !parentRect; ++i, parent = parent->Parent()) {
    if (parent->Find<Canvas>()) parentRect = parent->Find<RectTransform>();
  }
}

void Scale_Adaptation::Adaptive() {
  if (!parentRect) FindCanvas();
  if (!parentRect) return;
  const Vector2 size = parentRect->Size();
  // Starts from originalScale, so repeated calls do not add up. A canvas of 1080 by 2400 gives
  // factors 1 and 1.25.
  Object().SetLocalScale({size.x / standard.x * originalScale.x, size.y / standard.y * originalScale.y, 0});
}

}  // namespace Vestra
