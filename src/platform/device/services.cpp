/*
 * Keeps track of the Services in use, which is the one made last, and gives short ways to its
 * parts.
 */
#include "platform/device/services.h"

namespace platform {

namespace {
Services* current = nullptr;
}

Services::Services(std::string memoryFile) : memory(New<ServiceMemory>(std::move(memoryFile))) {
  current = this;
}

Services::~Services() {
  // An older Services that goes away must not clear a newer one.
  if (current == this) current = nullptr;
}

Ref<Services> Services::Instance() { return current; }

// Needs a living Services, as does TheStore.
Device& TheDevice() { return *Services::Instance()->device; }

Store& TheStore() { return *Services::Instance()->store; }

}  // namespace platform
