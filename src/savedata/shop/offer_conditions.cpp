#include "savedata/shop/offer_conditions.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "lobby/events/lobby_events.h"
#include "merge/quests/quest_needs.h"
#include "merge/shop/shop_service.h"
#include "platform/object/errors.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/item_data_utils.h"
#include "savedata/tables/rows/shop.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;
using Row = GDEShop_AdvancedConditionData;

namespace {

// What a side list says for the key at this place; 0 when it is shorter.
int At(const std::vector<int>& list, std::size_t place) { return place < list.size() ? list[place] : 0; }

template <class T, class Test>
bool All(const std::vector<T>& list, Test test) {
  return std::ranges::all_of(list, test);
}

// Below 0 for what is no item: then it counts neither as held nor as not held.
int UsableCount(const std::string& item) {
  const ItemType type = DataItem::GetItemType(item);
  return type == ItemType::None ? -1 : ItemDataUtils::GetTotalUsableItemCount(type);
}

// --- Quests

bool AreOpened(const Row& row, UserData& save) {
  return All(row.QuestOpen, [&](int id) { return save.Quest->Opened.Contains(id); });
}
bool AreCompleted(const Row& row, UserData& save) {
  return All(row.QuestComplete, [&](int id) { return save.Quest->Completed.Contains(id); });
}
bool CanBeCompleted(const Row& row, UserData& save) {
  return All(row.QuestCanComplete, [&](int id) {
    return save.Quest->Opened.Contains(id) && IQuestNeeds::Instance &&
           IQuestNeeds::Instance->IsQuestComplete(id);
  });
}
bool AreStillAhead(const Row& row, UserData& save) {
  return All(row.QuestOpen,
             [&](int id) { return !save.Quest->Opened.Contains(id) && !save.Quest->Completed.Contains(id); });
}

// --- Purchases

bool HasBoughtSo(const Row& row, UserData& save) {
  enum Ask { Never, Once, MoreThanOnce };
  if (row.PurchaseKeyList.empty() || row.PurchaseKeyList.size() != row.PurchaseCountList.size()) return false;
  for (std::size_t i = 0; i < row.PurchaseKeyList.size(); ++i) {
    const auto item = save.Shop->GetShopItemLocal(row.PurchaseKeyList[i]);
    const int count = item ? item->PurchaseCount.Get() : 0;
    const int ask = row.PurchaseCountList[i];
    const bool isMet =
        (ask == Never && count == 0) || (ask == Once && count == 1) || (ask == MoreThanOnce && count > 1);
    if (!isMet) return false;
    if (i >= row.PurchaseDelayedList.size() || !item || item->LatestPurchase == 0) continue;
    if (GetGameTime() <= DateTime(item->LatestPurchase) + TimeSpan::Hours(row.PurchaseDelayedList[i]))
      return false;
  }
  return true;
}

bool WasShown(const Row& row, UserData& save) {
  for (std::size_t i = 0; i < row.ShowAdvancedKeyList.size(); ++i) {
    const DateTime shown = save.Shop->GetAdvancedShowDate(row.ShowAdvancedKeyList[i]);
    const int hours = At(row.ShowAdvancedKeyDelayedList, i);
    if (hours == 0 ? shown == DateTime() : shown + TimeSpan::Hours(hours) >= GetGameTime()) return false;
  }
  return true;
}

// A pack whose step has run out goes on to the next one here.
bool IsStepDue(const Row& row, UserData& save) {
  ShopLocal& shop = *save.Shop;
  int step = shop.GetStepProgress(row.ShopKey);
  const DateTime updated = shop.GetStepProgressUpdateTime(row.ShopKey);
  const DateTime expiry = shop.GetStepProgressExpiredTime(row.ShopKey);
  if (expiry != DateTime() && expiry < GetGameTime()) {
    if (IShopService::Instance) IShopService::Instance->StartGroupChanged(row.ShopKey, false);
    shop.AddStepProgress(row.ShopKey);
    ++step;
  }
  const auto found = std::ranges::find(row.StepProgressList, step);
  if (found == row.StepProgressList.end()) return false;
  const auto& delays = row.StepProgressDelayedList;
  if (updated == DateTime() || delays.empty()) return true;
  const std::size_t place = found - row.StepProgressList.begin();
  return GetGameTime() > updated + TimeSpan::Hours(place < delays.size() ? delays[place] : delays.front());
}

// --- Events

bool IsInLocalEvent(const Row& row, UserData& save) {
  return save.EventDataLocal->IsProgress() && save.EventDataLocal->CheckEventKey(row.LocalEventKey);
}

bool IsInLobbyEvents(const Row& row, UserData& save) {
  for (std::size_t i = 0; i < row.LobbyEventKeyList.size(); ++i) {
    const std::string& key = row.LobbyEventKeyList[i];
    if (!ILobbyEvents::Instance || !ILobbyEvents::Instance->CanEarnEventPoint(key)) return false;
    const int level = At(row.LobbyEventLevelList, i);
    if (level <= 0) continue;
    const auto event = save.LobbyEventLocal->GetLobbyEventData(key);
    if ((event ? event->GetRewardPassStep() : LobbyEventPassStepData::GetDataByExp(key, 0)->Step) < level)
      return false;
  }
  return true;
}

// --- All of them

using Test = bool (*)(const Row& row, UserData& save);

Test TestOf(ShopAdvancedCondition condition) {
  switch (condition) {
    case ShopAdvancedCondition::QuestOpen:
      return AreOpened;
    case ShopAdvancedCondition::QuestComplete:
      return AreCompleted;
    case ShopAdvancedCondition::QuestCanComplete:
      return CanBeCompleted;
    case ShopAdvancedCondition::EnergyOver:
      return [](const Row& row, UserData& save) { return save.GetEnergy() >= row.EnergyOver; };
    case ShopAdvancedCondition::EnergyLess:
      return [](const Row& row, UserData& save) { return save.GetEnergy() <= row.EnergyLess; };
    case ShopAdvancedCondition::LevelHigher:
      return [](const Row& row, UserData& save) { return save.Level.Get() >= row.LevelHigher; };
    case ShopAdvancedCondition::LevelLower:
      return [](const Row& row, UserData& save) { return save.Level.Get() <= row.LevelLower; };
    case ShopAdvancedCondition::ShopVisitDaily:
      return [](const Row& row, UserData& save) {
        return save.AppEventData->GetShopVisitDailyCount() >= row.ShopVisitDaily;
      };
    case ShopAdvancedCondition::ShopVisitWeekly:
      return [](const Row& row, UserData& save) {
        return save.AppEventData->GetShopVisitWeeklyCount() >= row.ShopVisitWeekly;
      };
    case ShopAdvancedCondition::SpendDollarDaily:
      return [](const Row& row, UserData& save) {
        return save.Shop->GetUSDSpentData().GetSpentDailyUSD() >= static_cast<float>(row.SpendDollarDaily);
      };
    case ShopAdvancedCondition::SpendJewelDaily:
      return [](const Row& row, UserData& save) {
        return save.Shop->GetJewelSpentData().GetSpentDailyJewel() >= static_cast<float>(row.SpendJewelDaily);
      };
    case ShopAdvancedCondition::SpendDollarWeekly:
      return [](const Row& row, UserData& save) {
        return save.Shop->GetUSDSpentData().GetSpentWeeklyUSD() >= static_cast<float>(row.SpendDollarWeekly);
      };
    case ShopAdvancedCondition::SpendJewelWeekly:
      return [](const Row& row, UserData& save) {
        return save.Shop->GetJewelSpentData().GetSpentWeeklyJewel() >=
               static_cast<float>(row.SpendJewelWeekly);
      };
    case ShopAdvancedCondition::ConnectedDaysOver:
      return [](const Row& row, UserData& save) { return save.GetConnectedDays() >= row.ConnectedDaysOver; };
    case ShopAdvancedCondition::ConnectedDaysLess:
      return [](const Row& row, UserData& save) { return save.GetConnectedDays() <= row.ConnectedDaysLess; };
    case ShopAdvancedCondition::VIPLevelOver:
      return [](const Row& row, UserData& save) {
        return static_cast<int>(save.PurchaseData->VIPTotalAmount()) >= row.VIPLevelOver;
      };
    case ShopAdvancedCondition::VIPLevelLess:
      return [](const Row& row, UserData& save) {
        return static_cast<int>(save.PurchaseData->VIPTotalAmount()) <= row.VIPLevelLess;
      };
    case ShopAdvancedCondition::HeldItemList:
      return [](const Row& row, UserData&) {
        return All(row.HeldItemList, [](const std::string& item) { return UsableCount(item) > 0; });
      };
    case ShopAdvancedCondition::UnheldItemList:
      return [](const Row& row, UserData&) {
        return All(row.UnheldItemList, [](const std::string& item) { return UsableCount(item) == 0; });
      };
    case ShopAdvancedCondition::BeforeQuestOpen:
      return AreStillAhead;
    case ShopAdvancedCondition::PurchaseKeyList:
      return HasBoughtSo;
    case ShopAdvancedCondition::LocalEventKey:
      return IsInLocalEvent;
    case ShopAdvancedCondition::LobbyEventKeyList:
      return IsInLobbyEvents;
    case ShopAdvancedCondition::ShowAdvancedKeyList:
      return WasShown;
    case ShopAdvancedCondition::NotShowAdvancedKeyList:
      return [](const Row& row, UserData& save) {
        return All(row.NotShowAdvancedKeyList,
                   [&](const std::string& key) { return !save.Shop->ContainsAdvanced(key); });
      };
    case ShopAdvancedCondition::LobbyObjectList:
      return [](const Row& row, UserData& save) {
        return All(row.LobbyObjectList,
                   [&](const std::string& key) { return save.LobbyObjectData->HaveObject(key); });
      };
    case ShopAdvancedCondition::GroupsMaxPurchasedPriceDaily:
      return [](const Row& row, UserData&) {
        const auto shop = IShopService::Instance;
        return shop && Contains(row.GroupsMaxPurchasedPriceDaily, shop->GetCurrentMaxPurchasedPriceDaily());
      };
    case ShopAdvancedCondition::StepProgress:
      return IsStepDue;
  }
  return nullptr;
}

}  // namespace

ShopDataUtils::Condition ShopDataUtils::GetConditionData(std::string_view shopKey, int index) {
  return GDEDataManager::Get<Row>(Format("{}_{}", shopKey, index));
}

ShopDataUtils::Condition ShopDataUtils::GetConditionData(const GDEShop_AdvancedData& data, int index) {
  return GetConditionData(data.ShopKey, index);
}

ShopDataUtils::Condition ShopDataUtils::GetShowPopupConditionData(const GDEShop_AdvancedData& data) {
  return data.ShowPopupCondition == 0 ? nullptr : GetConditionData(data, data.ShowPopupCondition);
}

bool ShopDataUtils::CheckCondition(const GDEShop_AdvancedConditionData& data,
                                   ShopAdvancedCondition condition) {
  const DateTime now = GetGameTime();
  const bool hasDates = data.StartDate != 0 && data.EndDate != 0;
  if (hasDates && (now < FirstMomentOf(data.StartDate) || now > LastSecondOf(data.EndDate))) return false;
  const Test test = TestOf(condition);
  return test && test(data, *UserData::Instance);
}

}  // namespace Vestra
