#include "journeys/kit/windows.h"

#include "city/windows/window_manager.h"

namespace Journeys {

void ClosesAllWindows(Player& player) {
  const Ostrel::WindowManager& windows = Ostrel::TheWindows();
  for (int quiet = 0; quiet < 2; player.Waits(0.5f)) {  // the next one takes its time
    quiet = windows.IsAnyWindowInQueueOrOpen() ? 0 : quiet + 1;
    if (const auto window = windows.CurrentWindow()) window->Close();
  }
}

}  // namespace Journeys
