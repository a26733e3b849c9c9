#pragma once

#include <string>

#include "platform/loop/task.h"

// The texts of one language of the merge game are read when it is first spoken.
namespace Vestra::I2Loader {

// And, if one likes, shown on the whole screen.
void Load(std::string_view language, bool localizeAfterLoad = true);
platform::Task<> LoadAsync(std::string language, bool localizeAfterLoad = true);  // in the next frame

}  // namespace Vestra::I2Loader
