#include "platform/draw/window_place.h"

#include <SDL.h>

#include <algorithm>

#include "platform/files/key_value_file.h"

namespace platform {
namespace {

constexpr float kShape = 4 / 3.0f, kShare = 0.9f;  // of the height that is there
constexpr int kTitleBar = 40, kLeast = 100;

// What panels and the window's own title leave to it on the screen that shows this point, else on the first.
SDL_Rect RoomAround(SDL_Point point) {
  SDL_Rect room{0, 0, 1280, 720};
  SDL_GetDisplayUsableBounds(std::max(SDL_GetPointDisplayIndex(&point), 0), &room);
  return {room.x, room.y, room.w, room.h - kTitleBar};
}

WindowPlace FirstPlace() {
  const SDL_Rect room = RoomAround({0, 0});
  const int height = int(float(room.h) * kShare);
  const int width = std::min(int(float(height) * kShape), room.w);
  return {room.x + (room.w - width) / 2, room.y + (room.h - height) / 2, width, height};
}

}  // namespace

WindowPlace FindWindowPlace(const std::string& file) {
  const KeyValueFile kept(file);
  WindowPlace place = FirstPlace();
  place.isMaximised = kept.GetInt("maximised") != 0, place.isFull = kept.GetInt("full") != 0;
  if (kept.GetInt("width") < kLeast || kept.GetInt("height") < kLeast) return place;
  place.x = kept.GetInt("x"), place.y = kept.GetInt("y");
  place.width = kept.GetInt("width"), place.height = kept.GetInt("height");
  // The screen may be another one today.
  const SDL_Rect room = RoomAround({place.x + place.width / 2, place.y + place.height / 2});
  place.width = std::min(place.width, room.w), place.height = std::min(place.height, room.h);
  place.x = std::clamp(place.x, room.x, room.x + room.w - place.width);
  place.y = std::clamp(place.y, room.y, room.y + room.h - place.height);
  return place;
}

void KeepWindowPlace(const std::string& file, SDL_Window* window) {
  KeyValueFile kept(file);
  const Uint32 flags = SDL_GetWindowFlags(window);
  const bool isFull = flags & SDL_WINDOW_FULLSCREEN, isMaximised = flags & SDL_WINDOW_MAXIMIZED;
  kept.Set("full", int{isFull});
  // From these it returns to what it was before.
  if (!isFull) kept.Set("maximised", int{isMaximised});
  if (!isFull && !isMaximised) {
    WindowPlace place{};
    SDL_GetWindowPosition(window, &place.x, &place.y);
    // It is opened by the corner of its frame.
    int title = 0, side = 0;
    if (SDL_GetWindowBordersSize(window, &title, &side, nullptr, nullptr) == 0) {
      place.x -= side, place.y -= title;
    }
    SDL_GetWindowSize(window, &place.width, &place.height);
    kept.Set("x", place.x), kept.Set("y", place.y);
    kept.Set("width", place.width), kept.Set("height", place.height);
  }
  kept.Flush();
}

}  // namespace platform
