#pragma once

namespace platform {
class SceneObject;
}

namespace Ostrel {

// Scrolls the list around it, which runs from top to bottom, so far that it is seen whole.
void JumpTo(platform::SceneObject& item);

}  // namespace Ostrel
