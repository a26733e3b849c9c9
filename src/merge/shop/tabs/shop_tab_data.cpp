#include "merge/shop/tabs/shop_tab_data.h"

#include <map>

#include "core/collections/sequences.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/shop/flash_sale.h"
#include "savedata/tables/shop/shop_offers.h"
#include "scene/chance.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

namespace {

DateTime EndOfStoryEvent() { return TheSave().EventDataLocal->EndTime.Get(); }
DateTime NextMidnight() { return AppUtils::GetFlooredGameTime_Day().AddDays(1); }

void MarkAsNew(ShopSection& tab, bool isNew) {
  for (BaseShopData* entry : tab.Entries()) entry->IsNewItem = isNew;
}

// --- Tabs whose counts start again

DateTime EndNoLaterThan(const std::string& tabID, DateTime latest) {
  DateTime& end = TheSave().Shop->GetDailyItems(tabID)->End;
  return end = std::min(end, latest);
}

// Without a sale type all entries start again.
DateTime RenewCounts(ShopSection& tab, DateTime nextEnd, std::optional<SaleType> ofType) {
  EndNoLaterThan(tab.First().TabID, nextEnd);  // the device's clock may have been ahead
  ShopItemDailyCollection& counts = *TheSave().Shop->GetDailyItems(tab.First().TabID);
  const bool isOver = counts.CheckExpire();
  MarkAsNew(tab, isOver);
  if (!isOver) return counts.End;
  for (const auto& [key, record] : counts.Items) {
    const auto entry = DataShop::GetData(key);
    if (!ofType || (entry && entry->Has(*ofType))) record->ResetPurchaseCount();
  }
  return counts.End = nextEnd;
}

// --- Sales, whose goods are drawn

DateTime NextRefreshTime(const std::string& tabID) {
  const DateTime now = AppUtils::GetGameTime();
  const std::vector<BaseShopData> onSale = DataShop::GetAppearedDatas();
  const auto first = std::ranges::find(onSale, tabID, &BaseShopData::TabID);
  if (first == onSale.end()) return now;
  if (!first->Has(SaleType::TimeRefresh)) return first->Has(SaleType::EventSale) ? EndOfStoryEvent() : now;
  for (const int hour : first->RefreshHours) {
    const DateTime time = AppUtils::GetFlooredGameTime_Day() + TimeSpan::Hours(hour);
    if (time > now) return time;
  }
  return NextMidnight();
}

// A sale ends with its event. True: its end lies so far ahead that the clock must have been set back.
bool BoundPeriod(const std::string& tabID, ShopItemBoardCollection& sale) {
  const DateTime now = AppUtils::GetGameTime();
  const SeasonPassLocal& season = *TheSave().SeasonPass;
  if (tabID.contains(DataShop::EventSale) && TheSave().EventDataLocal->IsProgress() &&
      sale.End > EndOfStoryEvent()) {
    sale.End = EndOfStoryEvent();
  } else if (tabID == DataShop::Winter21Flash && season.StartTime.Get() <= now &&
             now < season.EndTime.Get()) {
    sale.End = season.EndTime.Get();
  } else {
    return DataShop::GetBoardType(tabID) == MergeBoardIdent::Main && sale.End > NextRefreshTime(tabID);
  }
  return false;
}

void DrawGood(BaseShopData& entry, MergeBoardIdent board, const std::string& former,
              DataShop::DrawnGoods& drawn) {
  const auto pick = entry.FlashGrouping != 0
                        ? DataShop::GetNextGroupItemKey(entry.TabID, former, entry.FlashGrouping, drawn)
                        : DataShop::GetRandomItemKey(entry.TabID, drawn);
  drawn[pick.itemKey] = pick.currency;
  TheSave().Shop->AddShopItem(board, entry.Key, pick.itemKey, pick.currency);
  entry.ItemKey = {pick.itemKey};
  entry.PurchaseType = DataShop::GetPurchaseType(entry.Key, entry.PurchaseType, pick.currency);
  entry.Cost = pick.cost;
  entry.IsNewItem = true;
}

DateTime SetSaleDatas(ShopSection& tab) {
  const std::string tabID = tab.First().TabID;
  const MergeBoardIdent board = DataShop::GetBoardType(tabID);
  ShopItemBoardCollection& sale = *TheSave().Shop->GetBoard(board);

  const bool isFresh = BoundPeriod(tabID, sale) || sale.CheckExpire();
  std::map<std::string, std::string> formerGoods;
  if (sale.CheckExpire()) {
    for (const auto& [key, slot] : sale.Items) formerGoods[key] = slot->ItemKey;
  }
  if (isFresh) {
    sale.Clear();
    sale.RefreshCount = 0;
    sale.End = NextRefreshTime(tabID);
  }

  DataShop::DrawnGoods drawn;
  for (BaseShopData* entry : tab.Entries()) {
    const BaseShopData& row = DataShop::EntryOf(entry->Key);  // the entry may hold the good of the last draw
    // What all events sell has taken on the name of this one's tab, but is no good of its sale.
    if (row.TabID == DataShop::EventSale) continue;
    const auto slot = isFresh ? nullptr : TheSave().Shop->GetShopItem(board, entry->Key);
    if (!DataShop::IsDrawn(row)) {
      const Currencies currency = DataShop::GetCurrencies(Currencies::Coin, entry->PurchaseType);
      if (!slot) TheSave().Shop->AddShopItem(board, entry->Key, entry->ItemKey.front(), currency);
    } else if (slot && GDEDataManager::Get<GDEFlashSaleData>(slot->ItemKey)) {
      DataShop::TakeDrawnGood(*entry, *slot);
      entry->IsNewItem = false;
    } else {
      DrawGood(*entry, board, formerGoods[entry->Key], drawn);
    }
  }
  return sale.End;
}

// --- Offers that follow each other

DateTime StartOffer(ShopSection& tab, ShopItemRepeatCollection& rotation, BaseShopData offer,
                    const std::vector<BaseShopData>& meanwhile) {
  rotation.SetItem(offer.Key);
  rotation.End = AppUtils::GetGameTime() + TimeSpan::Minutes(offer.RepeatInfo_Duration);
  rotation.SetCoolTime(rotation.End + TimeSpan::Minutes(offer.RepeatInfo_Cooltime));
  if (!meanwhile.empty()) rotation.SetCoolTimeItem(AppUtils::RandomItem(meanwhile).Key);
  offer.IsNewItem = true;
  tab.rows.front()[0] = std::move(offer);
  return rotation.End;
}

std::optional<int> IndexOf(const Ptr<ShopItemDailyLocal>& record) {
  const auto entry = record ? DataShop::GetData(record->ShopKey) : nullptr;
  return entry ? std::optional(entry->Index) : std::nullopt;
}

DateTime SetLimitedDatas(ShopSection& tab) {
  ShopItemRepeatCollection& rotation = *TheSave().Shop->GetRepeatItems(tab.First().TabID);
  const std::vector<BaseShopData> offers = DataShop::OffersOf(tab.First().TabID);
  if (offers.empty()) return {};
  std::vector<BaseShopData> meanwhile = offers;
  std::erase_if(meanwhile, [](const BaseShopData& offer) { return !offer.RepeatInfo_OpenOnCooltime; });

  // Asking for a count notes an offer that has never begun.
  const std::optional<int> present = rotation.End == DateTime() ? std::nullopt : IndexOf(rotation.Item);
  if (!present) {
    const bool isBought = rotation.Item && rotation.Item->PurchaseCount.Get() > 0;
    return isBought ? DateTime() : StartOffer(tab, rotation, offers.front(), meanwhile);
  }
  if (rotation.GetProgressInfo() == ProgressInfo::Expire)
    return StartOffer(tab, rotation, DataShop::OfferFrom(offers, *present + 1), meanwhile);

  const bool hasOtherMeanwhile =
      !meanwhile.empty() && IndexOf(rotation.CoolTimeItem).value_or(*present) != *present;
  if (!rotation.CheckProgress() && !hasOtherMeanwhile) return {};
  MarkAsNew(tab, false);
  return rotation.CheckProgress() ? rotation.End : rotation.CoolTime;
}

}  // namespace

DateTime UpdateTabData(ShopSection& tab) {
  const std::string tabID = tab.First().TabID;
  if (Contains(DataShop::FlashSaleTabKeys(), tabID) || tabID.contains(DataShop::EventSale))
    return SetSaleDatas(tab);
  if (DataShop::IsLimitedTimeTab(tabID)) return SetLimitedDatas(tab);
  if (tabID == DataShop::DailyDeals) return RenewCounts(tab, NextMidnight(), std::nullopt);
  if (tabID == DataShop::Energy) return RenewCounts(tab, NextMidnight(), SaleType::IncreaseCost);
  if (tabID == DataShop::EventSpecialSale) return RenewCounts(tab, EndOfStoryEvent(), SaleType::TimeRefresh);
  if (tabID == DataShop::PeriodicalPass)
    return EndNoLaterThan(tabID, PeriodicalEventController::Instance->GetPassEndTime());
  return {};
}

}  // namespace Vestra
