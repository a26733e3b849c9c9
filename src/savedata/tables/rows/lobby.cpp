/*
 * Names the members of the lobby rows for the object layer, with one description for each row
 * class. Days stay plain numbers here, and the getters in the header turn them into moments when
 * asked. RowLink members tie a row to another one, while references such as LobbyEvent stay plain
 * strings.
 */
#include "savedata/tables/rows/lobby.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(GDELobbyEventMissiongameEarnData) {
  FIELDS(Key, MergeChance, ProductChance, SelfProductChance, FlowerMysteryPouchProductChance,
         FlowerPouchProductChance, MergeLevelList, SpawnLevel, MergeLevelChanceList,
         SpecificProductChanceList, CategoryProductChanceList, SpawnLevelChanceList, SpecificProductList,
         CategoryProductList, MergeCategoryProductList, SpawnItem, FlowerMysterySpawnItem,
         SpawnLevelStartMergeLevel);
}
// MultipleStartDate and MultipleEndDate may be 0, which their getters replace with 10101, the
// first day of the year 1, before converting; the other days are converted as they stand.
DESCRIBE(GDELobbyEventData) {
  FIELDS(Key, EventType, NoticeName, EndPopupName, NoticeFirstViewCoolTime, NoticeStartDate, PointStartDate,
         PointStartDateMin, PointEndDate, ShopStartDate, ShopEndDate, ShopDuration, MultipleStartDate,
         MultipleEndDate, StartQuest, StartNoticeQuest, StartDialogue, StartableVersion, EarnPointType,
         MultipleValue, AddedMultipleTime, MaxMultipleTime, PresentObtainedPoint, PointExchangeRate,
         MaxPointExchange, FlowerItemKey, FlowerStickerIcon, ItemCategoryName, FlowerItemPoint,
         MissiongameEarnType, MissiongameSpecialEarnType);
}
DESCRIBE(GDELobbyObjectData) {
  FIELDS(Key, NameKey, LobbyEvent, IconKey, RewardIconKey, PreviewKey, MapArea, ChangeableIndex,
         AdditionalLobbyObject);
}
// StartDate and EndDate are both inclusive: 20240131 in each covers that day from its first moment
// to its last second.
DESCRIBE(GDELobbyEventShopData) {
  FIELDS(Key, LobbyEvent, GroupKey, Index, Cost, ItemKey, ItemCount, LobbyObject, PurchasableCount, ResetType,
         NeedCompleteQuest, NeedPurchaseItems, NextGroupMinBuyCount, GroupMinOpenDays, GroupOpenDialogue,
         GroupCompleteDialogue, StartDate, EndDate);
}
DESCRIBE(GDELobbyEventShopRewardData) {
  FIELDS(Key, LobbyEvent, ShopGroupKey, Level, PurchaseCount, ItemKey, ItemCount);
}
// The lists share one index for each look: NeedItemTypes[1], NeedItemCounts[1] and
// ItemDurations[1] belong to the same look, so inserting a look means shifting them together.
DESCRIBE(GDEChangeableObjectData) {
  FIELDS(Key, Index, BaseLobbyObject, NeedItemTypes, NeedLobbyObjects, NeedItemCounts, NeedCompleteQuest,
         ShowAlways, ItemDurations, DefaultImages, DefaultAfterImages, AfterFX, AfterCustomQuest,
         AfterFirstSetDialogue, RewardItems, RewardItemCounts);
}
DESCRIBE(GDECharacterData) {
  FIELDS(Key, NameKey, Illust, ProfileIcon, Prefab, SpawnCharacter, NeedCompleteQuets, MovableAreas,
         MovableAreasClearCondition, NameCheckQuest, NameCheckDialogueGroup, NameCheckDialogueIndex);
}
DESCRIBE(GDEDialogueData) {
  FIELDS(Key, Group, Index, CanSkip, SelectingGroup, CharacterPos, CharacterStartType, CoolTime, Actor,
         Expression, DescriptionKey, VoiceKey, BG, OpenQuest);
}
DESCRIBE(GDEProfileImageData) {
  FIELDS(Index, Order, NameKey, NeedDescKey, ConditionList, NeedLevel, NeedCompleteQuests, NeedItems,
         NeedLobbyObjects, NeedLocalEvents, NeedCompleteArea);
}

}  // namespace Vestra
