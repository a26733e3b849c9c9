#pragma once

#include <string>

namespace platform {

// Once a full disk takes files again, those that have waited are written together: the program may be killed
// at any moment, and the next one finds all of them or none. It calls this at its start, before it reads any.
void FinishWaitingFiles();

void StopWaiting(const std::string& path);  // for this file, and for all in this folder

}  // namespace platform
