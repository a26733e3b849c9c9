/*
 * Builds a graphic's tint from its colour, added colour and grey switch, and marks its object
 * changed, which is skipped while it has none.
 */
#include "platform/ui/graphic.h"

#include "platform/draw/draw_list.h"
#include "platform/object/described.h"

namespace platform {

DESCRIBE(Graphic) {
  BASE(Component);
  FIELDS(color, touchTarget, grey);
}
DESCRIBE(TouchBlock) { BASE(Graphic); }

void Graphic::ClearEffects() {
  SetGrey(false);
  SetAddedColor({0, 0, 0, 0});
}

Tint Graphic::GetTint() const { return {color, added_, grey ? 1.0f : 0.0f}; }

void Graphic::Changed() const {
  if (HasObject()) Object().MarkChanged();
}

}  // namespace platform
