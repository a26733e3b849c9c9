#pragma once

namespace Vestra {

// Before the program ends: servers elsewhere are still to hear of what was done in the last moment, and the
// cloud of what it has missed. One that doesn't answer holds the player up for two seconds at most.
void SendLastDeeds();

}  // namespace Vestra
