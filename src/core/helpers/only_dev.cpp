/*
 * Destroys its object on waking, in development builds as in others.
 */
#include "core/helpers/only_dev.h"

#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace Vestra {

DESCRIBE(OnlyDev) { BASE(platform::Component); }

void OnlyDev::OnWake() { Object().Destroy(); }

}  // namespace Vestra
