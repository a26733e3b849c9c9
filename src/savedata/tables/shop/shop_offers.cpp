#include "savedata/tables/shop/shop_offers.h"

#include <algorithm>
#include <map>

#include "core/collections/sequences.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "merge/shop/shop_currency.h"
#include "platform/object/errors.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/player/guide_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"

namespace Vestra {

using namespace platform;

namespace {

int PlayerLevel() { return TheSave().Level.Get(); }
std::string RunningEvent() { return TheSave().EventDataLocal->EventKey.Get(); }

bool ContainsAll(const std::vector<int>& wanted, const ReactiveList<int>& present) {
  return std::ranges::all_of(wanted, [&present](int one) { return present.Contains(one); });
}

// --- Passes

bool IsSeasonPassOnSale() {
  const SeasonPassLocal& pass = *TheSave().SeasonPass;
  const DateTime now = DateTime::Now();
  return !pass.IsVip.Get() && pass.StartTime.Get() <= now && now < pass.EndTime.Get();
}

bool IsEventPassOnSale(std::string_view event) {
  const auto record = TheSave().LobbyEventLocal->GetLobbyEventData(event);
  const bool isBought = record && record->IsVip.Get().value_or(false);
  return !isBought && LobbyEventController::GetRemainTime(event) > TimeSpan();
}

bool IsPassOnSale(const BaseShopData& entry) {
  if (entry.TabID == DataShop::SeasonPass) return IsSeasonPassOnSale();
  if (entry.TabID == DataShop::SpringPass22) return IsEventPassOnSale("Spring_0");
  if (entry.TabID == DataShop::EasterPass22) return IsEventPassOnSale("Easter_0");
  if (entry.TabID == DataShop::PeriodicalPass) {
    const auto periodical = PeriodicalEventController::Instance;
    return periodical && periodical->IsVipPurchasable(entry.Key);
  }
  return true;
}

bool IsInLevelWindow(const BaseShopData& entry) {
  const std::vector<int>& window = entry.RepeatInfo_LevelCondition;
  if (window.empty() || window[0] == 0) return true;
  return window[0] <= PlayerLevel() && PlayerLevel() <= window.at(1);
}

}  // namespace

bool DataShop::CheckCondition(const BaseShopData& data) {
  const QuestLocal& quests = *TheSave().Quest;
  return PlayerLevel() >= data.OpenedLevel && IsInLevelWindow(data) &&
         ContainsAll(data.OnlyQuestOpened, quests.Opened) &&
         ContainsAll(data.AfterClearQuest, quests.Completed) && IsPassOnSale(data) && data.IsAvailableDate();
}

// --- Tabs of events

namespace {

// The tab of an event, or of several, is open while one of them runs.
bool IsTabOpen(std::string_view tab) {
  const EventDataLocal& running = *TheSave().EventDataLocal;
  bool isOfEvents = false;
  for (const GDELocalEventData& event : GDEDataManager::GetAllItems<GDELocalEventData>()) {
    if (event.ShopTabKey != tab) continue;
    isOfEvents = true;
    if (running.CheckEventKey(event.Key) && running.Level.Get() >= event.OpenedLevel && running.IsProgress())
      return true;
  }
  return !isOfEvents;
}

bool IsForRunningEvent(const BaseShopData& entry) {
  return entry.LocalEvents.empty() || Contains(entry.LocalEvents, RunningEvent());
}

}  // namespace

void DataShop::ApplyTabOpenCondition(std::vector<BaseShopData>& datas) {
  std::map<std::string, bool> openTabs;
  for (const BaseShopData& entry : datas) {
    if (!openTabs.contains(entry.TabID)) openTabs[entry.TabID] = IsTabOpen(entry.TabID);
  }
  std::erase_if(
      datas, [&](const BaseShopData& entry) { return !openTabs[entry.TabID] || !IsForRunningEvent(entry); });

  const auto running =
      std::ranges::find_if(datas, [](const auto& entry) { return IsEventSaleTab(entry.TabID); });
  if (running == datas.end()) {
    std::erase_if(
        datas, [](const auto& entry) { return entry.TabID == EventSale || entry.TabID == EventSpecialSale; });
    return;
  }
  const std::string tab = running->TabID;
  for (BaseShopData& entry : datas) {
    if (entry.TabID == EventSale) entry.TabID = tab;
  }
}

std::vector<BaseShopData> DataShop::GetOpenedTabDatas() {
  std::vector<BaseShopData> datas = GetAllDatas();
  ApplyTabOpenCondition(datas);
  return datas;
}

// --- What appears

namespace {

// Where a limited-time tab stands in its sequence.
struct Sequence {
  Record<ShopItemRepeatCollection> offers;
  int index = -1;  // of the present offer; -1: there is none
};
using Sequences = std::map<std::string, Sequence>;

Sequences PresentOffers(const std::vector<BaseShopData>& entries) {
  Sequences sequences;
  for (const std::string& tab : DataShop::LimitedTimeTabKeys()) {
    Sequence sequence{TheSave().Shop->GetRepeatItems(tab)};
    if (const auto item = sequence.offers->Item) {
      const auto entry = std::ranges::find(entries, item->ShopKey, &BaseShopData::Key);
      if (entry == entries.end()) sequence.offers->Item = nullptr;  // it begins anew
      sequence.index = entry == entries.end() ? 0 : entry->Index;
    } else {
      const auto first = std::ranges::find(entries, tab, &BaseShopData::TabID);
      if (first != entries.end()) sequence.index = first->Index;
    }
    sequences.emplace(tab, sequence);
  }
  return sequences;
}

bool IsPresentOffer(const BaseShopData& entry, const Sequences& sequences) {
  const auto sequence = sequences.find(entry.TabID);
  if (sequence == sequences.end()) return true;  // an ordinary tab
  return !sequence->second.offers->CheckCooltime() && entry.Index == sequence->second.index;
}

bool IsOfferMeanwhile(const BaseShopData& entry, const Sequences& sequences) {
  const auto sequence = sequences.find(entry.TabID);
  if (sequence == sequences.end()) return false;
  const ShopItemRepeatCollection& offers = *sequence->second.offers;
  return offers.Item && offers.CoolTimeItem && offers.CheckCooltime() &&
         offers.CoolTimeItem->ShopKey == entry.Key && entry.Index != sequence->second.index;
}

bool IsSoldOut(const BaseShopData& entry) {
  return entry.Has(SaleType::LimitedPurchase) &&
         TheSave().Shop->CheckLimitedPurchase(entry.Key, entry.LimitedInfo_Cooltime);
}

bool IsAboveLevel(const BaseShopData& entry) {
  return entry.Has(SaleType::LevelOpen) && entry.OpenedLevel > 0 && entry.OpenedLevel > PlayerLevel();
}

}  // namespace

void DataShop::KeepAvailable(std::vector<BaseShopData>& datas) {
  const auto events = LobbyEventController::GetCurrentEvents();
  const std::string season = PeriodicalEventController::Instance
                                 ? PeriodicalEventController::Instance->GetEventKey()
                                 : std::string();
  const auto isRunning = [&events](const std::string& event) { return Contains(events, event); };
  std::erase_if(datas, [&](const BaseShopData& entry) {
    return IsSoldOut(entry) || IsAboveLevel(entry) ||
           !std::ranges::all_of(entry.LobbyEventKeyList, isRunning) ||
           (!entry.PeriodicalEventKeyList.empty() && !Contains(entry.PeriodicalEventKeyList, season));
  });
}

std::vector<BaseShopData> DataShop::GetAppearedDatas() {
  std::vector<BaseShopData> appeared, store;
  for (const BaseShopData& entry : GetAllDatas()) {
    if (CheckCondition(entry)) (entry.IsInStore ? store : appeared).push_back(entry);
  }
  const Sequences sequences = PresentOffers(store);
  for (const auto test : {&IsPresentOffer, &IsOfferMeanwhile}) {
    for (const BaseShopData& entry : store) {
      if (test(entry, sequences)) appeared.push_back(entry);
    }
  }
  KeepAvailable(appeared);
  ApplyTabOpenCondition(appeared);
  return appeared;
}

// --- What is sold now

std::vector<BaseShopData> DataShop::OffersOf(const std::string& tab) {
  std::vector<BaseShopData> offers = DataShop::GetOpenedTabDatas();
  std::erase_if(offers,
                [&tab](const auto& entry) { return entry.TabID != tab || !DataShop::CheckCondition(entry); });
  std::ranges::stable_sort(offers, {}, &BaseShopData::Index);
  return offers;
}

const BaseShopData& DataShop::OfferFrom(const std::vector<BaseShopData>& offers, int index) {
  const auto same = std::ranges::find(offers, index, &BaseShopData::Index);
  if (same != offers.end()) return *same;
  const auto later = std::ranges::find_if(offers, [index](const auto& entry) { return entry.Index > index; });
  return later == offers.end() ? offers.front() : *later;
}

namespace {

const ShopItemBoardLocal& DrawnSlotOf(const BaseShopData& entry) {
  const auto slot = TheSave().Shop->GetShopItem(DataShop::GetBoardType(entry.TabID), entry.Key);
  if (!slot) Raise("no good was drawn for {} yet", entry.Key);
  return *slot;
}

BaseShopData NextOffer(const BaseShopData& entry) {
  const std::vector<BaseShopData> offers = DataShop::OffersOf(entry.TabID);
  if (offers.empty()) return entry;
  const auto present = TheSave().Shop->GetRepeatItems(entry.TabID);
  if (!present->Item) return offers.front();
  const auto sold = DataShop::GetData(present->Item->ShopKey);
  if (present->GetProgressInfo() != ProgressInfo::Expire || !sold) return entry;
  return DataShop::OfferFrom(offers, sold->Index + 1);
}

}  // namespace

bool DataShop::IsDrawn(const BaseShopData& row) {
  return row.ItemKey.empty() || row.ItemKey.front() == "RandomItem";
}

void DataShop::TakeDrawnGood(BaseShopData& entry, const ShopItemBoardLocal& slot) {
  entry.ItemKey = {slot.ItemKey};
  entry.PurchaseType = GetPurchaseType(entry.Key, entry.PurchaseType, slot.Currencies);
  const auto sale = GDEDataManager::Get<GDEFlashSaleData>(slot.ItemKey);
  const auto currency = ShopCurrency::Of(entry.PurchaseType);
  if (sale && currency) entry.Cost = *sale.*currency->price;
}

std::optional<BaseShopData> DataShop::GetConvertedData(std::string_view shopKey) {
  const auto row = GetData(shopKey);
  if (!row) return {};
  BaseShopData entry = *row;
  if (row->Has(SaleType::FlashSale)) {
    if (IsDrawn(*row)) TakeDrawnGood(entry, DrawnSlotOf(*row));
  } else if (row->Has(SaleType::LimitedRepeat) && IsLimitedTimeTab(row->TabID)) {
    return NextOffer(*row);
  }
  return entry;
}

std::string DataShop::InappKeyToKey(std::string_view inappkey) {
  const auto& entries = GetAllDatas();
  const auto isProduct = [inappkey](const BaseShopData& entry) {
    return !entry.InAppKey.empty() && entry.InAppKey == inappkey;
  };
  if (inappkey == "sh_cityman_pack_1" || inappkey == "sh_cityman_pack_2") {  // each event has its own
    const std::string event = RunningEvent();
    for (const BaseShopData& entry : entries) {
      if (isProduct(entry) && !event.empty() && Contains(entry.LocalEvents, event)) return entry.Key;
    }
  }
  const auto entry = std::ranges::find_if(entries, isProduct);
  return entry == entries.end() ? "Error" : entry->Key;
}

PurchaseType DataShop::GetPurchaseType(std::string_view key, PurchaseType otherwise, Currencies currency) {
  const bool isFirstFlashSale = key == "FlashSale_0" && !TheSave().Shop->HasBought(key) &&
                                !TheSave().Tutorial->GetStep(TutorialStep::ShopPurchase).Get();
  return isFirstFlashSale ? PurchaseType::Free : GetPurchaseType(otherwise, currency);
}

// --- Items on the way to others

namespace {

std::vector<std::string> ItemsThatOrdersNeed() {
  std::vector<std::string> names;
  for (const int quest : TheSave().Quest->Opened) {
    for (const auto& [need, count] : QuestData::GetNeedItem(quest)) {
      if (need.item != ItemType::None) AddIfNotContained(names, DataItem::GetName(need.item));
    }
  }
  return names;
}

// Not found yet, and two of them become one of these.
std::vector<std::string> ItemsBefore(const std::vector<std::string>& names,
                                     const std::vector<std::string>& known) {
  std::vector<std::string> before;
  for (const GDEItemData& item : GDEDataManager::GetAllItems<GDEItemData>()) {
    if (!item.Merge.empty() && Contains(names, item.Merge) && !Contains(known, item.Name)) {
      before.push_back(item.Name);
    }
  }
  return before;
}

}  // namespace

std::vector<std::string> DataShop::GetQuestNeedSubItems() {
  std::vector<std::string> found;
  Fence([&found] {
    for (auto names = ItemsThatOrdersNeed(); !names.empty();) {
      names = ItemsBefore(names, found);
      found.insert(found.end(), names.begin(), names.end());
    }
  });
  return found;
}

}  // namespace Vestra
