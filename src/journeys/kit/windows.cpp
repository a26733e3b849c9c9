#include "journeys/kit/windows.h"

#include "city/windows/window_manager.h"

namespace Journeys {

void ClosesAllWindows(Player& player) {
  const Ostrel::WindowManager& windows = Ostrel::TheWindows();
  for (; windows.IsAnyWindowInQueueOrOpen(); player.Waits(0.5f)) {
    if (const auto window = windows.CurrentWindow()) window->Close();
  }
}

}  // namespace Journeys
