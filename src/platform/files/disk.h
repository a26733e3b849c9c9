#pragma once

#include <atomic>
#include <string>
#include <string_view>

#include "platform/object/errors.h"

// How a file reaches the disk, and why the disk may refuse it: what files.cpp and waiting_files.cpp share.
namespace platform::disk {

enum class State { Fine, Full, Locked };
inline std::atomic<State> state = State::Fine;
State StateAfter(int reason);

// The disk takes nothing now, and may do so later.
struct Refusal : Error {
  Refusal(std::string text, State state, int reason) : Error(std::move(text)), state(state), reason(reason) {}
  State state;
  int reason;
};

// The new file lies whole beside the old one until it is renamed.
std::string Beside(const std::string& path);
void WriteBeside(const std::string& path, std::string_view content);
int Rename(const std::string& path, const std::string& to);  // 0, or why it failed

}  // namespace platform::disk
