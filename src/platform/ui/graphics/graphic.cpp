#include "platform/ui/graphics/graphic.h"

#include "platform/draw/draw_list.h"
#include "platform/object/described.h"

namespace platform {

DESCRIBE(Graphic) {
  BASE(Component);
  FIELDS(color, touchTarget);
}
DESCRIBE(TouchBlock) { BASE(Graphic); }

Tint Graphic::GetTint() const {
  const auto& [added, contrast, saturation, hue] = effects_;
  // What is drawn may be white, with all the colour coming from here.
  Color own = color.HueTurned(hue);
  const float light = own.Brightness();
  own = Lerp(Color{light, light, light, own.a}, own, saturation);
  return {own * contrast, added, 1 - saturation, 0, hue};
}

void Graphic::Changed() const {
  if (HasObject()) Object().MarkChanged();
}

}  // namespace platform
