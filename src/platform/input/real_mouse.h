#pragma once

#include "platform/loop/task.h"
#include "platform/object/math.h"

// Plays with the mouse and the keys of the window system: what they do is written to the standard output, for
// `xdotool -` to read.
namespace platform::RealMouse {

// Comes from somewhere, and goes on while it lets go. Raises when the window hears nothing of it.
Task<> Drag(Vector2 from, Vector2 to, float seconds);
void Turn(float wheel);
void PressKey(std::string_view name);
void Type(std::string_view text);

}  // namespace platform::RealMouse
