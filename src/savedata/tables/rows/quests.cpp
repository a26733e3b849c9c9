/*
 * Names the members of the quest, level, bag and map area rows for the object layer, without
 * computing anything from them.
 */
#include "savedata/tables/rows/quests.h"

#include "platform/object/described.h"
#include "savedata/tables/rows/events.h"

namespace Vestra {

// LocalEvent links to a class that the header only declares, which is why the event rows are
// included here. OpenObjOnOff[i] belongs to OpenObjIndexes[i], and the Complete lists pair up
// likewise, so their order must stay in step.
DESCRIBE(GDEQuestData) {
  FIELDS(Id, Type, IsDoubleQuest, RepeatType, Title, Desc, NeedLevel, NeedEvent, NeedCityCompleteQuest,
         NeedCompleteQuestToOpen, NeedItem, NeedItemCount, Reward, RewardCoin, CompleteOpenQuest,
         CompleteSelectableQuest, LocalEvent, EventEndOpenQuest, EventEndMaxLevelOpenQuest, AreaGroupKey,
         OpenAreaKey, CompleteAreaKey, OpenObjIndexes, CompleteObjIndexes, OpenObjOnOff, CompleteObjOnOff,
         OpenPosIndex, CompletePosIndex, OpenDialogue, CompleteDialogue, CompleteDialogue2);
}
DESCRIBE(GDECustomQuestData) {
  FIELDS(Id, Title, Desc, NeedLevel, NeedItem, NeedItemCount, Reward, OpenDialogue, CompleteDialogue);
}
DESCRIBE(GDEMergeQuestData) { FIELDS(Id, Title, Desc, NeedItem, NeedItemCount); }
DESCRIBE(GDEAdditionalItemRewardData) { FIELDS(Id, ConditionQuestId, RewardItems, RewardCount); }
DESCRIBE(GDELevelData) { FIELDS(Level, Exp, Reward); }
DESCRIBE(GDEInventoryData) { FIELDS(Gold, Amount); }
DESCRIBE(GDEMapAreaData) { FIELDS(MapKey, NameKey, CompleteDescKey, CompleteRewardKey, CompleteRewardCount); }

}  // namespace Vestra
