#pragma once

#include <string>
#include <vector>

#include "savedata/tables/static_tables.h"

// The catalogue of the shop and its settings. Lists that belong together, like ItemKey and ItemCount, go by
// position; days are numbers like 20240131.
namespace Vestra {

class GDEShop_GuildData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEShop_GuildData>);

  std::string DataKey;
  std::vector<std::string> ItemKey;
  std::vector<int> ItemCount;
};

// --- Columns of the entries, which DataShop hands out as BaseShopData

struct ShopColumns {
  std::string Key, TabID;
  int Index = 0;
  std::vector<std::string> saleTypeNames;
  std::string purchaseTypeName;
  int PurchaseCount = 0;  // below 1: without limit
  std::vector<std::string> ItemKey;
  std::vector<int> ItemCount;
  std::string NameKey, DescKey, ItemIcon, PrefabName;
  int LobbyEventPoint = 0;

  // When the entry is there.
  int OpenedLevel = 0;
  std::vector<int> AfterClearQuest;
  std::vector<int> StartDate, EndDate;
  std::vector<std::string> LocalEvents, LobbyEventKeyList, PeriodicalEventKeyList;
  int LimitedInfo_Cooltime = 0;  // hours

  // Packs.
  std::vector<std::string> ShopKeyList;
  std::vector<std::string> MultipleRewardItemKey;
  std::vector<int> MultipleRewardItemCount;
};

// Of what is paid with coins, diamonds, an ad or nothing.
struct ShopPriceColumns {
  int Cost = 0;
  float Cost_IncreasedMultiple = 0;
  int Cost_IncreasedValue = 0;
  int Cost_MaxValue = 0;
  std::vector<int> ItemRandomChance, ItemCountRandom;
  std::vector<int> RefreshHours;
  int FlashGrouping = 0;
  int LimitedInfo_PurchaseCount = 0;
  int PaymentAmount = 0;
};

// Of what is bought in the store.
struct ShopStoreColumns {
  std::string InAppKey;  // "sh_" and the name under which the server lists the purchase
  float InAppUSD = 0;
  std::string ServerPurchaseType, SalePriceKey;
  int DiscountedRate = 0;
  std::vector<int> OnlyQuestOpened;
  std::vector<int> RepeatInfo_LevelCondition;            // from, to
  int RepeatInfo_Duration = 0, RepeatInfo_Cooltime = 0;  // minutes
  bool RepeatInfo_OpenOnCooltime = false;
  std::string ChangeToTargetKey;
  int ChangeToTargetEndTime = 0;
  std::vector<std::string> LobbyEventShopOpened;  // event, entry of its shop, count
  RowLink<GDEShop_GuildData> GuildReward;
};

class GDEShopData final : public platform::Counted, public ShopColumns, public ShopPriceColumns {
 public:
  static void Describe(platform::Description<GDEShopData>);
};
class GDEShop_InAppData final : public platform::Counted, public ShopColumns, public ShopStoreColumns {
 public:
  static void Describe(platform::Description<GDEShop_InAppData>);
};

// What the places of a flash sale draw from.
class GDEFlashSaleData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEFlashSaleData>);

  std::string Key, TabID;
  std::string ItemKey;
  int CoinCost = 0, DiamondCost = 0;             // below 1: not for these
  int AppearStartLevel = 0, AppearMaxLevel = 0;  // 0: at all levels
  int GroupIndex = 0;
};

// An offer that opens by itself.
class GDEShop_AdvancedData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEShop_AdvancedData>);

  std::string ShopKey;
  int EndDate = 0;
  int AppearedHours = 0, ReappearedHours = 0;
  int MaxAppearCount = 0;  // -1: without limit
  std::string LobbyEventEnd;
  std::vector<int> CountConditionList, DefaultConditionList;
  int PopupType = 0, PopupShowType = 0;
  int FirstPopupCooltime = 0, ShowPopupCooltime = 0;  // hours
  int ShowPopupCondition = 0;
  std::string TitleKey, DescKey;
  int LobbyIconType = 0, LobbyIconDecoType = 0, LobbyIconDecoType2 = 0;
  float LobbyIconBGScale = 0;
  int BGType = 0, DecoType = 0, TitleType = 0, TitleDecoType = 0;
};

// When it does; its key is that of the entry and a number: "StarterPack_0_1".
class GDEShop_AdvancedConditionData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEShop_AdvancedConditionData>);

  int Index = 0;
  std::string ShopKey;
  int StartDate = 0, EndDate = 0;
  std::vector<int> ConditionAnd, ConditionOr;
  int CanAppliedAgain = 0, IgnoredIfAlreadyApplied = 0;
  int EnergyOver = 0, EnergyLess = 0, LevelHigher = 0, LevelLower = 0;
  int ShopVisitDaily = 0, ShopVisitWeekly = 0;
  int SpendDollarDaily = 0, SpendJewelDaily = 0, SpendDollarWeekly = 0, SpendJewelWeekly = 0;
  int ConnectedDaysOver = 0, ConnectedDaysLess = 0;
  int VIPLevelOver = 0, VIPLevelLess = 0;
  std::vector<int> QuestOpen, QuestComplete, QuestCanComplete, BeforeQuestOpen;
  std::vector<std::string> HeldItemList, UnheldItemList;
  std::vector<std::string> PurchaseKeyList;
  std::vector<int> PurchaseCountList, PurchaseDelayedList;
  std::string LocalEventKey;
  std::vector<std::string> LobbyEventKeyList;
  std::vector<int> LobbyEventLevelList;
  std::vector<std::string> ShowAdvancedKeyList, NotShowAdvancedKeyList;
  std::vector<int> ShowAdvancedKeyDelayedList;
  std::vector<std::string> LobbyObjectList;
  std::vector<int> GroupsMaxPurchasedPriceDaily;
  std::vector<int> StepProgressList, StepProgressDelayedList;
};

// A piggy bank; its key is that of the entry that opens it.
class GDEShop_PiggyBankData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEShop_PiggyBankData>);

  int MinPurchasablePoint = 0, MaxPoint = 0;
  std::string DataKey, TypeKey;
  std::vector<int> EarnPointTypeList;
  std::vector<float> EarnPointRatioList;
};

// --- Settings by their names

class GDEShop_BaseData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEShop_BaseData>);

  std::string Var_0;
  std::vector<std::string> Var_1;
  std::vector<int> Var_2;
  int Var_3 = 0;
};

class GDEGame_BaseData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEGame_BaseData>);

  std::string Var_0;
  int Var_1 = 0;
  std::vector<std::string> Var_2;
  std::vector<int> Var_3;
};

}  // namespace Vestra
