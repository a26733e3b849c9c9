/*
 * Hands colour effects to the graphics of a tree. The setters of ColorMatrixUtils all end in
 * Apply, which passes over graphics that are kept out, and the components call them when they are
 * enabled or disabled. Each call gives a whole set of effects, so what it does not name returns to
 * its default.
 */
#include "core/graphics/color_matrix.h"

#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(IgnoreParentColorMatrix) {
  BASE(Component);
  FIELDS(Ignore);
}
DESCRIBE(ColorMatrixHelper) {
  BASE(Component);
  FIELDS(Brightness, Contrast, Saturation, HueAngle);
}
DESCRIBE(GreyScale) { BASE(Component); }

bool ColorMatrixUtils::IgnoreParentColorMatrix(const SceneObject& object, const SceneObject& root) {
  const auto shield = object.FindAbove<Ostrel::IgnoreParentColorMatrix>();
  // A mark on the root itself does not count, so a tree that is kept out of its surroundings can
  // still be coloured on its own.
  return shield && &shield->Object() != &root && shield->Ignore;
}

namespace {

void Apply(SceneObject& object, const Graphic::Effects& effects, Inactive inactive) {
  for (const Ref<Graphic>& graphic : object.FindAllBelow<Graphic>(inactive)) {
    if (ColorMatrixUtils::IgnoreParentColorMatrix(graphic->Object(), object)) continue;
    graphic->SetEffects(effects);
  }
}

}  // namespace

void ColorMatrixUtils::SetColor(SceneObject& object, const Graphic::Effects& effects) {
  // Hidden graphics keep the effects they had.
  Apply(object, effects, Inactive::Skip);
}
void ColorMatrixUtils::SetColor(SceneObject& object, const Color& offset) {
  SetColor(object, Graphic::Effects{.added = offset});
}
void ColorMatrixUtils::SetGray(SceneObject& object) { SetColor(object, Graphic::Effects{.saturation = 0}); }
// What was hidden since must not stay grey.
void ColorMatrixUtils::SetDefColor(SceneObject& object) { Apply(object, {}, Inactive::Include); }

void ColorMatrixHelper::SetColor(float brightness, float contrast, float saturation, float hueAngle) {
  // The values are stored so that SetBrightness can change one and keep the rest, and OnEnable can
  // apply them again.
  Brightness = brightness, Contrast = contrast, Saturation = saturation, HueAngle = hueAngle;
  ColorMatrixUtils::SetColor(Object(),
                             {{brightness, brightness, brightness, 0}, contrast, saturation, hueAngle});
}

void GreyScale::SetGrayScale(SceneObject& object, bool greyScale) {
  greyScale ? ColorMatrixUtils::SetGray(object) : ColorMatrixUtils::SetDefColor(object);
}

}  // namespace Ostrel
