#pragma once

#include <string_view>

#include "platform/object/scene_object.h"

// Looks at one template alone, as whoever writes it wants to.
namespace platform {

// Opens it on a canvas of its own, with the texts that it brings. None when there is no such template.
Ref<SceneObject> ShowTemplate(std::string_view path);

// Outlines every rectangle and names what lies under the pointer.
void SetOutlines(bool shown);
void FollowOutlineKey();  // O switches them

}  // namespace platform
