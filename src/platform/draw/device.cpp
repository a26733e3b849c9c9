#include "platform/draw/device.h"

#include "platform/object/errors.h"

namespace platform {
namespace {

constexpr int kWidth = 1080, kHeight = 1920;  // of the picture in memory

Device* current =
    nullptr;  // never ends by itself: pictures that live as long as the program still ask for it
int number = 0;

void Use(Device* device) {
  current = device;
  ++number;
}

}  // namespace

Device& CurrentDevice() {
  if (!current) Use(internal::NewSoftwareDevice(nullptr, kWidth, kHeight));
  return *current;
}

int DeviceNumber() { return number; }

void UseDevice(void* sdlWindow, int width, int height) {
  delete current;
  Device* card = sdlWindow ? internal::NewGlDevice(sdlWindow) : nullptr;
  Use(card ? card : internal::NewSoftwareDevice(sdlWindow, width, height));
}

}  // namespace platform
