#pragma once

namespace Vestra {

// Ends the program once the game is loaded, and prints "loaded, longest frame 31.5 ms, 28.0 ms of work".
// The second figure leaves out the waits for the disk and for other programs.
void TimeTheStart();

}  // namespace Vestra
