#pragma once

namespace Vestra {

// Onto the boards, for each level that the city has left behind since they were given the last time.
void GiveLevelRewards();

}  // namespace Vestra
