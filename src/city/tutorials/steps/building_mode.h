#pragma once

// For steps that need the town as it is played.
namespace Ostrel {

void LeaveBuildingMode();
bool IsPlacing();  // something, which would be put back with the end of that mode

}  // namespace Ostrel
