#pragma once

#include <string>

#include "core/reactive/obscured_property.h"
#include "platform/loop/time.h"
#include "savedata/record.h"

namespace Vestra {

// One pass of the periodical event.
class PeriodicalEventPassLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<PeriodicalEventPassLocal>);

  platform::Property<int> Index;
  ObscuredIntReactiveProperty Exp;
  platform::Property<bool> IsVip;
  platform::ReactiveList<int> GetRewardStep;  // taken
  platform::ReactiveList<int> GetRewardStepVip;
  platform::Property<bool> CheckStart;
  platform::Property<bool> CheckEnd;
  platform::Property<bool> IsRebalancingReserved;
  platform::Property<bool> CheckPassStart;

  // Takes over all of a saved record and from then on writes every change into it, until Dispose.
  void DeepCopyFrom(const platform::Ptr<PeriodicalEventPassLocal>& saved);
  void Dispose();
  void Clear();

 private:
  std::vector<platform::Ptr<platform::Tie>> subscriptions_;
};

// The periodical event that the player takes part in.
class PeriodicalEventLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<PeriodicalEventLocal>);

  platform::Property<std::string> EventKey;
  platform::OrderedMap<int, Record<PeriodicalEventPassLocal>> PassData;  // by index
  platform::Property<bool> CheckStart;
  platform::Property<bool> IsEventStarted;
  int LatestPlayingPassIndex = 0;
  platform::DateTime LatestPayingPassEndTime;
  bool IsEndPopupShown = false;
  bool IsEventCompleteCheck = false;
  int EventCompletedPassIndex = -1;  // where the event's last item was obtained
  int ExpAhead = 0;                  // for the next pass, since the gifts of the last one were not yet taken
  std::string Left;                  // the event before this one, as he left it

  Record<PeriodicalEventPassLocal> GetPass(int index, platform::DateTime endTime);  // it is played now
  Record<PeriodicalEventPassLocal> GetPassInitialize();                             // the one played last
  void Clear();
  // Begins it. If he left it only because his clock was wrong for a while, he goes on where he stood.
  void GoOnTo(const std::string& eventKey);

 private:
  Record<PeriodicalEventPassLocal> FindOrAddPass(int index);
};

}  // namespace Vestra
