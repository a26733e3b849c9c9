#include "platform/draw/graphics.h"

namespace platform {
namespace {

constexpr int kWidth = 1080, kHeight = 1920;  // of the picture in memory

// Never ends by itself: pictures that live as long as the program still ask for it.
Graphics* current = nullptr;
int number = 0;

void Use(Graphics* device) {
  current = device;
  ++number;
}

}  // namespace

Graphics& CurrentGraphics() {
  if (!current) Use(internal::NewSoftwareGraphics(nullptr, kWidth, kHeight));
  return *current;
}

int GraphicsNumber() { return number; }

void UseGraphics(void* sdlWindow, int width, int height) {
  delete current;
  Graphics* card = sdlWindow ? internal::NewGlGraphics(sdlWindow) : nullptr;
  Use(card ? card : internal::NewSoftwareGraphics(sdlWindow, width, height));
}

}  // namespace platform
