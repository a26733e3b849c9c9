/*
 * Forwards an edit mode change to the delegates that are not null, looping over a copy of the
 * list.
 */
#include "city/entities/rendering/edit_mode_applicable.h"

#include "platform/object/described.h"

namespace Ostrel {

DESCRIBE(EditModeApplicable) { BASE(Component); }

void EditModeApplicable::ApplyEditMode(EditMode mode, bool apply) {
  for (const auto& delegate : std::vector(editModeDelegates)) {
    if (delegate) delegate->ApplyEditMode(mode, apply);
  }
}

}  // namespace Ostrel
