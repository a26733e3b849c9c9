#pragma once

#include <string_view>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/time.h"
#include "platform/stream/property.h"

namespace Vestra {

class EventDataLocal;
class GDELocalEventData;
class GDEQuestData;
class MergeBoardController;
class RewardController;
class ScreenController;
class UserData;

// So many of an item, or of a currency.
struct LevelReward {
  ItemType item = ItemType::None;
  Currencies currency = Currencies::None;
  int count = 0;
  bool operator==(const LevelReward&) const = default;
};
using LevelRewards = std::vector<LevelReward>;

// The story events: episodes with a board of their own, which an order opens for some days. One runs at a
// time. When it has ended it stays the present one until its reward is taken.
class LocalEventController final : public platform::Implements<platform::IInitialize> {
 public:
  static inline platform::Ref<LocalEventController> Instance;
  static constexpr int CityManRepeatOpenID = 27890, FortressRepeatOpenID = 68040;
  static constexpr int LemonQuests[] = {100000, 100010, 100020, 100030};
  LocalEventController();
  void Initialize() override;

  static MergeBoardIdent GetBoardIdent(std::string_view type);  // the main board for what is no event
  static std::string_view GetEventKey(MergeBoardIdent board);   // empty for a board without an event
  static int RepeatOpenIdOf(const GDEQuestData& row);  // the order that lets a finished story be played again

  // --- The present event
  EventDataLocal& Saved() const;
  const platform::Property<std::string>& Key() const;  // empty without one
  platform::Ref<GDELocalEventData> IsEventProgress() const;
  // Its key or its dates have changed, or its time is up.
  platform::SignalStream observableCheckEvent() const { return changes_; }
  platform::TimeSpan GetLeftTime() const { return _leftTime.Get(); }
  void CheckEvent();

  // --- Its levels
  const platform::Property<int>& Exp() const;
  const platform::Property<int>& Level() const;
  int StartExp() const;
  int NextExp() const;  // on the last level its own
  float LevelUpPercent() const;
  bool IsReachMaxLevel() const;
  void AddEventXp(int xp);
  LevelRewards GetRewardList(int level) const;
  LevelRewards GetRewardList() const;  // of all that were reached

  // --- Its end
  void ShowEventEndPopup() const { ShowEventEndPopup(GetBoardIdent(Key().Get())); }
  void ShowEventEndPopup(MergeBoardIdent boardIdent) const;
  void TryShowCityManEndPopup() const;
  void TryShowFortressEndPopup() const;
  void GetReward();           // and finishes it
  void CheckEventFinished();  // one that is over goes, with its board

  // --- The orders that open events
  static bool IsOpenedEventOpenQuest(const GDEQuestData& questData);  // true for all others
  std::vector<platform::Ref<GDEQuestData>> GetQuestsOpenableEvent() const;

 private:
  void MendStart();
  void RestartEventQuests();
  void RemoveSameEventQuests();
  void FollowExp(int exp);
  void AddRewards(int level, LevelRewards& sum) const;
  platform::SignalStream Changes() const;

  platform::Need<UserData> _userData;
  platform::NeedLater<RewardController> _rewardManager;
  platform::NeedLater<ScreenController> screens_;
  platform::NeedLater<MergeBoardController> boards_;
  platform::Property<platform::TimeSpan> _leftTime;
  const platform::SignalStream changes_;
};

}  // namespace Vestra
