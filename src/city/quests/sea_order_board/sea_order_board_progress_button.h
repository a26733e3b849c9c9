#pragma once

#include "city/quests/events/progress_buttons.h"

namespace Ostrel {

// On the ship of the HUD. It starts by itself when that is shown.
class SeaOrderBoardProgressButton final : public AbstractProgressView {
 public:
  static void Describe(platform::Description<SeaOrderBoardProgressButton>);

 private:
  void OnStart() override;
  bool HaveProgress() const override;
  bool IsWindowInQueueOrOpen() const override;
};

}  // namespace Ostrel
