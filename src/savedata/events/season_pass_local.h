#pragma once

#include <string>

#include "core/reactive/obscured_property.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"
#include "platform/stream/collections.h"

namespace Vestra {

class MergeBoardLocal;

// The season pass; one season at a time.
class SeasonPassLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<SeasonPassLocal>);

  std::string Name;  // the key of the season
  ObscuredIntReactiveProperty Exp;
  platform::Property<platform::DateTime> StartTime;
  platform::Property<platform::DateTime> EndTime;
  std::vector<platform::DateTime> StartTimesAhead;  // by a clock that was wrong then, or is now
  platform::Property<bool> IsVip;
  ObscuredIntReactiveProperty UnlockStep;     // the highest one
  platform::ReactiveList<int> GetRewardStep;  // taken
  platform::ReactiveList<int> GetRewardStepVip;
  platform::ReactiveList<int> QuestOpened;
  platform::ReactiveList<int> QuestCompleted;
  platform::DateTime LastTicketEnd;  // of another season that he has a golden ticket for; from older saves
  bool HadTicket = false;            // already when he came back to this season
  std::string Left;                  // the season before, as he left it,
  platform::Ptr<MergeBoardLocal> Board;  // with its board

  void Clear();
};

}  // namespace Vestra
