#pragma once

namespace platform {

// The thread on which the program began. It alone touches what is counted.
bool IsMainThread();

}  // namespace platform
