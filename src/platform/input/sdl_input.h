#pragma once

union SDL_Event;

namespace platform {

void PrepareInput();  // before the window opens
// Hands on what a device reports. False when it was something else.
bool TakeInput(const SDL_Event& event);

}  // namespace platform
