#pragma once

namespace platform {

// Without this the terminal gets only the warnings and errors of the log.
void PrintAllLogLines();

}  // namespace platform
