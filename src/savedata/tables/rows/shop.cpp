/*
 * Names the members of the shop rows for the object layer. Both kinds of catalogue entry inherit
 * the same columns, so their descriptions first run a shared helper and then add their own price
 * or store columns. The remaining rows are described directly.
 */
#include "savedata/tables/rows/shop.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(GDEShop_GuildData) { FIELDS(DataKey, ItemKey, ItemCount); }

namespace {

// A template because the description is typed by the final row class and not by ShopColumns. The
// parameter has to be called described, since the field macros use it without being handed it.
template <class Row>
void DescribeShopColumns(platform::Description<Row> described) {
  FIELDS(Key, TabID, Index, PurchaseCount, ItemKey, ItemCount, NameKey, DescKey, ItemIcon, PrefabName);
  FIELDS(LobbyEventPoint, OpenedLevel, AfterClearQuest, StartDate, EndDate, LocalEvents, LobbyEventKeyList);
  FIELDS(PeriodicalEventKeyList, LimitedInfo_Cooltime, ShopKeyList, MultipleRewardItemKey,
         MultipleRewardItemCount);
  // These two members are described under names other than their own, so the member and its
  // described name have to be changed separately.
  FIELD(saleTypeNames).Named("SaleTypes");
  FIELD(purchaseTypeName).Named("PurchaseType");
}

}  // namespace

DESCRIBE(GDEShopData) {
  DescribeShopColumns(described);
  FIELDS(Cost, Cost_IncreasedMultiple, Cost_IncreasedValue, Cost_MaxValue, ItemRandomChance, ItemCountRandom,
         RefreshHours, FlashGrouping, LimitedInfo_PurchaseCount, PaymentAmount);
}
DESCRIBE(GDEShop_InAppData) {
  DescribeShopColumns(described);
  FIELDS(InAppKey, InAppUSD, ServerPurchaseType, SalePriceKey, DiscountedRate, OnlyQuestOpened,
         RepeatInfo_LevelCondition, RepeatInfo_Duration, RepeatInfo_Cooltime, RepeatInfo_OpenOnCooltime,
         ChangeToTargetKey, ChangeToTargetEndTime, LobbyEventShopOpened, GuildReward);
}
DESCRIBE(GDEFlashSaleData) {
  FIELDS(Key, TabID, ItemKey, CoinCost, DiamondCost, AppearStartLevel, AppearMaxLevel, GroupIndex);
}
DESCRIBE(GDEShop_AdvancedData) {
  FIELDS(ShopKey, EndDate, AppearedHours, ReappearedHours, MaxAppearCount, LobbyEventEnd, CountConditionList,
         DefaultConditionList, PopupType, PopupShowType, FirstPopupCooltime, ShowPopupCooltime,
         ShowPopupCondition, TitleKey, DescKey, LobbyIconType, LobbyIconDecoType, LobbyIconDecoType2,
         LobbyIconBGScale, BGType, DecoType, TitleType, TitleDecoType);
}
DESCRIBE(GDEShop_AdvancedConditionData) {
  FIELDS(Index, ShopKey, StartDate, EndDate, ConditionAnd, ConditionOr, CanAppliedAgain,
         IgnoredIfAlreadyApplied, EnergyOver, EnergyLess, LevelHigher, LevelLower, ShopVisitDaily,
         ShopVisitWeekly, SpendDollarDaily, SpendJewelDaily, SpendDollarWeekly, SpendJewelWeekly,
         ConnectedDaysOver, ConnectedDaysLess, VIPLevelOver, VIPLevelLess, QuestOpen, QuestComplete,
         QuestCanComplete, BeforeQuestOpen, HeldItemList, UnheldItemList, PurchaseKeyList, PurchaseCountList,
         PurchaseDelayedList, LocalEventKey, LobbyEventKeyList, LobbyEventLevelList, ShowAdvancedKeyList,
         NotShowAdvancedKeyList, ShowAdvancedKeyDelayedList, LobbyObjectList, GroupsMaxPurchasedPriceDaily,
         StepProgressList, StepProgressDelayedList);
}
// EarnPointTypeList[0] goes with EarnPointRatioList[0], so both lists must keep the same order.
DESCRIBE(GDEShop_PiggyBankData) {
  FIELDS(MinPurchasablePoint, MaxPoint, DataKey, TypeKey, EarnPointTypeList, EarnPointRatioList);
}
DESCRIBE(GDEShop_BaseData) { FIELDS(Var_0, Var_1, Var_2, Var_3); }
// The names match those of GDEShop_BaseData but the types differ: Var_1 is a single int here and a
// list of strings there, so a setting can't move between the two unchanged.
DESCRIBE(GDEGame_BaseData) { FIELDS(Var_0, Var_1, Var_2, Var_3); }

}  // namespace Vestra
