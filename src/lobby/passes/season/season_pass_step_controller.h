#pragma once

#include "lobby/events/pass_track.h"
#include "merge/quests/quest_progress.h"
#include "platform/container/need.h"

namespace Vestra {

class SeasonPassLocal;
class UserData;

// The steps of the season. Experience reaches a step, and items from the season's board then unlock it.
class SeasonPassStepController final : public platform::Counted {
 public:
  static inline platform::Ref<SeasonPassStepController> Instance;
  static constexpr std::string_view ViewName = "SeasonStep";
  SeasonPassStepController() { Instance = *this; }

  PassTrack Track() const;
  int UnlockStep() const;
  int RewardStep() const;  // that the experience has reached
  static int MaxStep();
  bool IsUnlocked(int step) const { return step <= UnlockStep(); }
  bool IsUnlockMaxStep() const { return IsUnlocked(MaxStep()); }
  SeasonPassStepState GetStepState(int step) const;
  bool CanUnlockNext() const;
  bool TryUnlockStep(int step);
  void ForceUnlockStep();
  void ForceUnlockAllStep();

  // --- What unlocks a step
  static int HasItemCount(ItemType item);
  static std::vector<QuestItem> GetNeedItemInfos(int step);
  std::optional<SeasonQuestProgressUnlockStep> GetProgresses() const;
  bool IsNeedItem(ItemType type) const;
  platform::SignalStream ObservableCheckQuest() const;  // at the end of this frame, and of each with a change
  platform::Stream<bool> ObservableIsNeedItem(ItemType type) const;

  // --- Gifts
  bool RewardAvailable() const;
  bool IsAlreadyAcceptReward(int step, bool isVip) const { return Track().IsReceived({step, isVip}); }
  bool AcceptReward(int step, bool isVip);
  // The highest such step. The second counts what only a VIP could take, also for others.
  std::optional<int> HaveUnreceivedRewardsWithoutVip() const;
  std::optional<int> HaveUnreceivedRewards() const { return Track().HighestIncomplete(UnlockStep()); }
  bool HaveUnreceivedRewards(int step) const;  // of a step that the experience has reached
  UnreceivedPassRewards GetAllUnreceivedRewards() const;
  void TryStartPastRewards();  // once the season's event is over
  std::vector<RewardData> AcceptAllRewards() { return Track().Settle(0, UnlockStep()); }

 private:
  SeasonPassLocal& Saved() const;

  platform::Need<UserData> _userData;
};

}  // namespace Vestra
