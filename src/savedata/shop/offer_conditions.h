#pragma once

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace Vestra {

class GDEShop_AdvancedConditionData;
class GDEShop_AdvancedData;

// The tests that open an offer by itself; a row of the conditions names those that it asks for, with their
// values.
ENUM(ShopAdvancedCondition, QuestOpen = 1, QuestComplete, QuestCanComplete, EnergyOver, EnergyLess,
     LevelHigher, LevelLower, ShopVisitDaily, ShopVisitWeekly, SpendDollarDaily, SpendJewelDaily,
     SpendDollarWeekly, SpendJewelWeekly, ConnectedDaysOver, VIPLevelOver, VIPLevelLess, HeldItemList,
     UnheldItemList, ConnectedDaysLess, BeforeQuestOpen, PurchaseKeyList, LocalEventKey, LobbyEventKeyList,
     ShowAdvancedKeyList, LobbyObjectList, GroupsMaxPurchasedPriceDaily, StepProgress,
     NotShowAdvancedKeyList);

namespace ShopDataUtils {

using Condition = platform::Ref<GDEShop_AdvancedConditionData>;
Condition GetConditionData(std::string_view shopKey,
                           int index);  // empty when there is none, like the next two
Condition GetConditionData(const GDEShop_AdvancedData& data, int index);
Condition GetShowPopupConditionData(const GDEShop_AdvancedData& data);  // of showing the popup again

// For the live save. Outside the dates of the row nothing holds.
bool CheckCondition(const GDEShop_AdvancedConditionData& data, ShopAdvancedCondition condition);

}  // namespace ShopDataUtils

}  // namespace Vestra
