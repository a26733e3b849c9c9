/*
 * Each check comes down to asking the camera about one rectangle, read from the collider or sprite
 * at the moment of the call.
 */
#pragma once

#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"
#include "platform/shapes/collider.h"

// Whether a camera shows something, and be it only its edge.
namespace Vestra::AppCommonUtils {

inline bool CheckVisible(const platform::Camera& camera, const platform::Rect& bounds) {
  return camera.Sees(bounds);
}
inline bool CheckVisible(const platform::Camera& camera, const platform::Collider& collider) {
  return camera.Sees(collider.Bounds());
}
// An empty reference counts as not visible, and it is tested before the bounds are read through
// it.
inline bool CheckVisible(const platform::Camera& camera,
                         const platform::Ref<platform::SpriteRenderer>& spriteRenderer) {
  return spriteRenderer && camera.Sees(spriteRenderer->Bounds());
}

}  // namespace Vestra::AppCommonUtils
