#pragma once

#include "merge/guide/guide_steps.h"

namespace Vestra {

class ItemChestController;
class ItemStackController;

// The first blue chest is taken from the stack, selected, opened and emptied. The step is done as soon as any
// chest begins to open; its last hint comes after that.
class GuideStepOpenChest final : public GuideStep {
 private:
  void Register() override;
  void WatchStack();
  void WatchBoard();
  void WatchOpening();
  // After a second of quiet the first time, and after three from then on.
  void Remind(const platform::SignalStream& triggers, bool (GuideStepOpenChest::*hint)());

  bool IsGateOpen() const;
  bool Possible(const GuideController::Item& selected) const;
  bool Slot();
  bool RunSelectChest();
  void RunOpenChest();
  void RunOpenedChest();

  platform::Need<ItemChestController> chests_;
  platform::Need<ItemStackController> stack_;
  bool _opened = false;     // a chest has begun to open, and has not been pointed at since
  bool _needClose = false;  // the hand is on it
};

// Shows nothing.
class GuideStepOpenBrownChest final : public GuideStep {
 private:
  void Register() override;

  platform::Need<ItemChestController> chests_;
};

}  // namespace Vestra
