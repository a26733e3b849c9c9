#pragma once

namespace platform {

enum class LogShare { None, Errors, Warnings, All };

// How much of the log the terminal gets; its warnings and errors, unless this says otherwise.
void PrintLog(LogShare share);

}  // namespace platform
