/*
 * Describes the rows of story events, passes and garden seasons to the platform by listing their
 * fields, and turns day numbers into the moments at which a day begins and ends. The lists name
 * all data fields that the classes declare, so a new field needs its entry here too.
 */
#include "savedata/tables/rows/events.h"

#include "platform/object/described.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/rows/shop.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

DateTime FirstMomentOf(int day) { return AppUtils::GetDateParse(day); }
// One day on and one second back: from midnight on 31 January 2024 this gives 23:59:59 of the same
// day.
DateTime LastSecondOf(int day) { return FirstMomentOf(day) + TimeSpan::Days(1) - TimeSpan::Seconds(1); }

DESCRIBE(GDELocalEventData) {
  FIELDS(Key, Index, OpenedLevel, OpenPeriod, Cooltime, EventEndType, NameKey, DescriptionKey,
         RewardDescriptionKey, ShopTabKey, MarkAreaKey, MarkObjIndex, MarkCityEntityId, OpenQuestArrow,
         EnterEventMark);
}
DESCRIBE(GDELocalEventLevelData) { FIELDS(Key, EventKey, Level, Exp, Reward, RewardCount); }
DESCRIBE(GDEEventQuestLemonTreeData) {
  FIELDS(Id, Actor, NeedItem, NeedItemCount, RewardEventCoin, RewardEventXP, CompleteDialogue,
         CompleteOpenQuest);
}
// NeedItem tells the two uses of a row apart: IsQuest is true as soon as it holds a name.
DESCRIBE(GDELocalEventDialogueQuestData) {
  FIELDS(Key, LocalEventKey, Type, Index, SelectableIndex, SelectingIndex, FromSelecting, CharacterPos, Actor,
         ActorNameKey, Expression, TitleKey, DescriptionKey, VoiceKey, SelectingActor, SelectingActorNameKey,
         SelectingExpression, SelectingDescKey, NeedItem, NeedItemCount, RewardItem, RewardItemCount,
         AddRewardItem, AddRewardItemCount);
}
// Rewards are a single name and count per track here, whereas the needs are lists.
DESCRIBE(GDESeasonPassStepData) {
  FIELDS(Step, NeedXP, Reward, RewardCount, RewardVip, RewardVipCount, NeedItem, NeedItemCount);
}
DESCRIBE(GDELobbyEventSeasonPassData) {
  // Brings in the step fields from the base, so a field added there need not be repeated here.
  BASE(GDESeasonPassStepData);
  FIELDS(DataKey);
}
DESCRIBE(GDESeasonPassQuestData) {
  FIELDS(Id, NeedItem, NeedItemCount, Reward, RewardCount, CompleteOpenQuest);
}
DESCRIBE(GDESeasonPassData) {
  FIELDS(Name, StartDate, EndDate, ProgressDay, ConditionQuest, Inapp, LobbyEvent);
}
DESCRIBE(GDEPeriodicalEventData) {
  FIELDS(Key, NameKey, OpenQuest, StartDate, EndDate, PassStartDayOfWeek, PassEndDayOfWeek, PassSkipStartDate,
         PassSkipEndDate, StartDialogue, NoticeFirstViewCoolTime, NoticeName, EndPopupName, CenterObjectArea,
         CenterObjectIndex, PassShopKeyInventory, PassShopKeyNormal, PassShopKeyComplete, CompletePassKey,
         EasyPassKey, ItemCategory, LastItemType, LobbyObjectItem, UIObjectFx, BookDuringEventDescKey,
         BookAfterFindDescKey, BookAfterRewardFindDescKey, BookBeforeFindDescKey);
}

}  // namespace Vestra
