#pragma once

#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace platform {
class Camera;
}  // namespace platform

namespace Ostrel {

class Entity;

// How things of the canvas keep to things of the map.

platform::Camera& MapCamera();
float MapZoom();  // units of the map to a pixel of the screen
platform::Event<float>& MapZoomChanges();

void StandOverMapPoint(platform::SceneObject& onCanvas, const platform::Vector3& world);
void HoverOverMapPoint(platform::SceneObject& onCanvas,
                       const platform::Vector3& world);  // raised by what it has above its pivot
// The same, but inside the screen. Whether it stands where it would anyway.
bool HoverOnScreen(platform::SceneObject& onCanvas, const platform::Vector3& world);
platform::Vector3 UpperHalfOf(const Entity& shown);  // halfway from its ground to its top
bool IsNearTheView(const platform::Vector3& world);

}  // namespace Ostrel
