#pragma once

#include <string_view>

#include "platform/scenes/scene_object.h"

// Looks at one template alone, as whoever writes it wants to.
namespace platform {

// Opens it on a canvas of its own, with the texts that it brings. None when there is no such template.
Ref<SceneObject> ShowTemplate(std::string_view path);

// Fills what only the game would fill: lists and values that are still empty.
void ShowExamples(SceneObject& shown);

// Puts the town behind what stands on a canvas, as a window leaves it: still, out of focus and veiled.
void ShowTownBehind(const SceneObject& shown);

// Outlines every rectangle and names what lies under the pointer.
void SetOutlines(bool shown);
void FollowOutlineKey();  // O switches them

}  // namespace platform
