#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/results/callback.h"
#include "platform/object/enum.h"
#include "platform/stream/collections.h"

namespace Vestra {

struct RewardData;

ENUM(SeasonPassStepState, Lock, Unlock, CurrentPossibleUnlock, CurrentLock);
ENUM(SeasonStepGuideViewType, None, AfterEvent, AfterPurchase, AlreadyPurchased);  // why its popup opens

// One of the two gifts of a step.
struct PassSlot {
  int step = 0;
  bool isVip = false;
  bool operator==(const PassSlot&) const = default;
};

struct UnreceivedPassRewards {
  std::vector<PassSlot> slots;
  std::string lobbyObject;  // the decoration among them to which the player is led; may be empty
};

// What all passes are: steps that experience reaches, each with a gift for all and one for those who bought
// the pass, and each gift taken once. A look at a saved record for the moment, not to be kept over a wait.
struct PassTrack {
  static constexpr PassSlot Purchase{0, true};  // stands for the pass itself, and gives nothing more

  std::string dataKey;   // of its steps in the table of event passes; empty: the season's own table
  std::string eventKey;  // as the analytics know it
  int passIndex = 0;
  int reachedStep = 0;
  bool isVip = false;
  platform::ReactiveList<int>& received;
  platform::ReactiveList<int>& receivedVip;

  std::optional<RewardData> Reward(PassSlot slot) const;  // none where the step has no gift
  SeasonPassStepState StateOf(int step) const;            // the season has a rule of its own
  bool IsReceived(PassSlot slot) const;                   // and reached
  bool CanReceive(PassSlot slot) const;

  // What the player may take and has not, rising, the free gift of a step first; also slots without a gift.
  std::vector<PassSlot> Open(int firstStep, int lastStep) const;
  std::vector<PassSlot> WithGift(std::vector<PassSlot> slots) const;
  std::optional<int> HighestIncomplete(int lastStep) const;  // counts the gifts of a pass that is not bought

  // One gift, with its sound and popup. A decoration takes the player to the lobby, and then `afterPlacing`.
  bool Accept(PassSlot slot, Callback<> afterPlacing = {}) const;
  // Without a sound or a popup. Gives what was granted.
  std::vector<RewardData> Settle(int firstStep, int lastStep) const;
  UnreceivedPassRewards Preview(std::vector<PassSlot> slots) const;  // takes nothing

 private:
  platform::ReactiveList<int>& ListOf(PassSlot slot) const { return slot.isVip ? receivedVip : received; }
  void Grant(PassSlot slot, const RewardData& reward) const;
};

}  // namespace Vestra
