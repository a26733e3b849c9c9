#pragma once

#include <vector>

#include "platform/scenes/application.h"

namespace Vestra {

struct MsgFaceBookInitialized {};

// What is set once in a process, around the first scene.
std::vector<platform::Application::StartHook> StartHooks();

}  // namespace Vestra
