#pragma once

#include <vector>

#include "platform/object/application.h"

namespace Vestra {

struct MsgFaceBookInitialized {};

// What is set once in a process, around the first scene.
std::vector<platform::Application::StartHook> StartHooks();

}  // namespace Vestra
