#pragma once

#include <string>

struct SDL_Window;

namespace platform {

// Where the window's frame begins, and how large the window is inside it. In the desktop's own units.
struct WindowPlace {
  int x, y, width, height;
  bool isMaximised = false, isFull = false;
};

// As the player left it, or else most of the screen; always so that he can reach all of it.
WindowPlace FindWindowPlace(const std::string& file);
void KeepWindowPlace(const std::string& file, SDL_Window* window);

}  // namespace platform
