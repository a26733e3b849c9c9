#pragma once

#include <string>
#include <string_view>

namespace platform {

enum class LogShare { None, Errors, Warnings, All };

// How much of the log the terminal gets; its warnings and errors, unless this says otherwise.
void PrintLog(LogShare share);

// With a question mark for each control sign, but for line feeds and tabs.
std::string ForTerminal(std::string_view text);

}  // namespace platform
