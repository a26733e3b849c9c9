#include "savedata/events/season_pass_local.h"

#include "platform/object/described.h"
#include "savedata/board/merge_board_local.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SeasonPassLocal) {
  FIELDS(Name, Exp, StartTime, EndTime, IsVip, UnlockStep, GetRewardStep, GetRewardStepVip, QuestOpened);
  FIELDS(QuestCompleted, LastTicketEnd, HadTicket, StartTimesAhead, Left, Board);
}

void SeasonPassLocal::Clear() {
  Exp.Set(0);
  Name.clear();
  StartTime.Set(DateTime());
  EndTime.Set(DateTime());
  StartTimesAhead.clear();
  Board = nullptr;
  IsVip.Set(false);
  HadTicket = false;
  UnlockStep.Set(0);
  for (auto* list : {&GetRewardStep, &GetRewardStepVip, &QuestOpened, &QuestCompleted}) list->Clear();
}

}  // namespace Vestra
