#pragma once

namespace Ostrel {

// The buttons of the merge game stand above the town, and would stand above its windows.
void TakeAwayMergeButtons();

// Once no window covers his own town. A friend's has none of them: whatever was open there, they come back
// with his own HUD.
void GiveBackMergeButtons();

}  // namespace Ostrel
